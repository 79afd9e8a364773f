#include "management/RoomSortModel.h"

#include <QtEndian>

namespace Dravelin::RoomManagementClient {

QList<int> RoomSortModel::Sort(const QList<RoomDefenation>& rooms, const RoomDirectory& directory) const {
    struct Place {
        bool isVerified;
        qint64 key;
        QUuid room;
        int index;

        /// The lowest key first, and rooms of one key by their identity.
        bool operator<(const Place& other) const {
            const auto parts = [](const Place& place) {
                return std::tuple(!place.isVerified, place.key, place.room.data1, place.room.data2, place.room.data3,
                                  std::to_array(place.room.data4), place.index);
            };
            return parts(*this) < parts(other);
        }
    };

    const auto keyOf = [&](const RoomDefenation& room) -> qint64 {
        const auto entry = directory.find(room.roomIdentity);
        const bool isListed = entry != directory.end();
        switch (mode) {
        case RoomSortMode::Recent: {
            const qsizetype place = isListed ? recent.indexOf(entry->RoomNameId) : -1;
            return place < 0 ? std::numeric_limits<int>::max() : place;
        }
        case RoomSortMode::Popular: return -qint64(room.userCount);
        case RoomSortMode::Score: return -qint64(room.score);
        case RoomSortMode::Random: return Rank(room.roomIdentity, randomSeed);
        case RoomSortMode::OwnAndClan: break;
        }
        const bool isOwn = room.CreatorUsername.compare(account, Qt::CaseInsensitive) == 0;
        const bool isOfClan = clanId > 0 && isListed && entry->IsClan && entry->ClanId == clanId;
        return (isOwn ? 0 : 2) + (isOfClan ? 0 : 1);
    };

    std::vector<Place> places;
    places.reserve(size_t(rooms.size()));
    for (int index = 0; index < rooms.size(); ++index) {
        const RoomDefenation& room = rooms[index];
        places.push_back(
            {room.BlueSign, room.BlueSign ? -qint64(room.totalGame) : keyOf(room), room.roomIdentity, index});
    }
    std::ranges::sort(places, std::less());

    QList<int> order;
    order.reserve(rooms.size());
    std::ranges::transform(places, std::back_inserter(order), &Place::index);
    return order;
}

quint32 RoomSortModel::Rank(const QUuid& room, quint32 seed) {
    quint32 hash = seed ^ 0x811C9DC5;
    const auto mix = [&hash](const void* bytes, size_t count) {
        for (size_t at = 0; at < count; ++at)
            hash = (hash ^ static_cast<const uchar*>(bytes)[at]) * 0x01000193;
    };
    const quint32 first = qToLittleEndian(quint32(room.data1));
    const quint16 second = qToLittleEndian(quint16(room.data2));
    const quint16 third = qToLittleEndian(quint16(room.data3));
    mix(&first, sizeof first);
    mix(&second, sizeof second);
    mix(&third, sizeof third);
    mix(room.data4, sizeof room.data4);
    return hash;
}

} // namespace Dravelin::RoomManagementClient
