#pragma once

#include <QList>
#include <QString>

#include <optional>

namespace Dravelin {

/// The rules of chair ids: the older designs are 0 to 74, the newer ones 75 to 114.
class RoomChairCatalog {
public:
    static constexpr int LegacyCount = 75;
    static constexpr int DefaultId = 75;
    static constexpr int NewCount = 40;

    static constexpr bool IsNew(int id) { return id >= DefaultId && id < DefaultId + NewCount; }
    static constexpr bool Known(int id, int legacyCount) { return IsNew(id) || (id >= 0 && id < legacyCount); }

    /// Only a new chair has one.
    static std::optional<QString> Key(int id);
    static QString Name(int id);
    /// Each id once: the new chairs first, then the others, both ascending.
    static QList<int> Order(QList<int> ids);
    /// Steps through the ordered chairs and stops at either end. An unknown id gives the default chair.
    static int Move(int id, int delta, int legacyCount);
    static int CreationCost(int id, int oldPrice) { return id == 0 || IsNew(id) ? 0 : oldPrice; }
};

} // namespace Dravelin
