#include "table/chairs/RoomChairCatalog.h"

#include <algorithm>
#include <array>

namespace Dravelin {

namespace {
constexpr std::array<int, RoomChairCatalog::NewCount> numbers{1,  2,  3,  4,  5,  6,  7,  8,  9,  11, 12, 13, 14, 15,
                                                              16, 17, 18, 20, 21, 22, 23, 24, 25, 29, 30, 31, 32, 33,
                                                              35, 37, 38, 39, 40, 41, 42, 43, 44, 45, 46, 47};
}

std::optional<QString> RoomChairCatalog::Key(int id) {
    if (!IsNew(id))
        return std::nullopt;
    return "room-chair/" + QString::number(id);
}

QString RoomChairCatalog::Name(int id) {
    return IsNew(id) ? "A" + QString::number(numbers[id - DefaultId]) : "طرح " + QString::number(qint64{id} + 1);
}

QList<int> RoomChairCatalog::Order(QList<int> ids) {
    std::ranges::sort(ids, {}, [](int id) { return std::pair(!IsNew(id), id); });
    ids.erase(std::unique(ids.begin(), ids.end()), ids.end());
    return ids;
}

int RoomChairCatalog::Move(int id, int delta, int legacyCount) {
    QList<int> ids;
    for (int legacy = 0; legacy < legacyCount; ++legacy)
        ids << legacy;
    for (int offset = 0; offset < NewCount; ++offset)
        ids << DefaultId + offset;
    ids = Order(std::move(ids));

    const qsizetype index = ids.indexOf(id);
    return index < 0 ? DefaultId : ids[std::clamp<qsizetype>(index + delta, 0, ids.size() - 1)];
}

} // namespace Dravelin
