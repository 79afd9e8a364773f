#include "protocol/rooms/GameRecords.h"

#include <array>

namespace Dravelin {

int Award::AwardFactor(MessageGameType action) {
    static constexpr std::array factors{1, 3, 3, 1, 1, 5, 2, 2, 3, 3, 0, 0, 3};
    const auto index = size_t(action);
    return index < factors.size() ? factors[index] : 0;
}

} // namespace Dravelin
