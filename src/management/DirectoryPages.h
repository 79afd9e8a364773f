#pragma once

#include "management/RoomSortModel.h"

namespace Dravelin::RoomManagementClient {

/// Puts the room directory together from the pages in which the lobby sends it.
class DirectoryPages {
public:
    /// Gives the directory once all its pages are there; each further page gives it again. Throws a JsonError for a
    /// page that does not fit, and keeps the others.
    std::optional<RoomDirectory> Add(const RoomManagement::RoomManagementState& page);
    void Clear() { *this = {}; }

private:
    QUuid m_id;
    int m_count = 0;
    QMap<int, QList<RoomManagement::RoomDirectoryMetadata>> m_pages;
};

} // namespace Dravelin::RoomManagementClient
