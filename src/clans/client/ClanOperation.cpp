#include "clans/client/ClanOperation.h"

namespace Dravelin::Clans {

void ClanOperation::Validate(int actor) const {
    const bool fits = !OperationId.isNull() && ActorId >= 1 && ActorId == actor && ClanId >= 1 && UserId >= 1 &&
                      Value >= 1 && Contradiction().empty();
    if (!fits)
        throw std::invalid_argument("Invalid clan operation.");
}

} // namespace Dravelin::Clans
