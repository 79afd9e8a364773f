#include "management/DirectoryPages.h"

namespace Dravelin::RoomManagementClient {

std::optional<RoomDirectory> DirectoryPages::Add(const RoomManagement::RoomManagementState& page) {
    constexpr int mostPages = 128;
    constexpr int mostRooms = 128;
    if (page.DirectoryId.isNull() || page.PageCount < 1 || page.PageCount > mostPages || page.PageIndex < 0 ||
        page.PageIndex >= page.PageCount || page.Rooms.size() > mostRooms)
        throw JsonError("Invalid directory page.");
    if (page.DirectoryId != m_id)
        *this = {};
    else if (page.PageCount != m_count)
        throw JsonError("Changed directory page count.");
    m_id = page.DirectoryId;
    m_count = page.PageCount;
    m_pages[page.PageIndex] = page.Rooms;
    if (m_pages.size() < m_count)
        return std::nullopt;

    RoomDirectory directory;
    for (const auto& rooms : std::as_const(m_pages)) {
        for (const RoomManagement::RoomDirectoryMetadata& room : rooms) {
            if (directory.contains(room.RoomId))
                throw JsonError("Duplicate room.");
            directory[room.RoomId] = room;
        }
    }
    return directory;
}

} // namespace Dravelin::RoomManagementClient
