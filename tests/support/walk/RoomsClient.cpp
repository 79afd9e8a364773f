/*
 * Leads the client to the room list and sets up rooms directly on the local server for it to find
 * there. The driver settles the links once the list is open, so that the rooms have arrived before
 * a test looks for them.
 */
#include "tests/support/walk/RoomsClient.h"

#include "localserver/backend/SampleData.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Room.h"

namespace Dravelin {

void RoomsClient::OpenRoomList() {
    Tap("rooms");
    Tap("enterServer:" + Local::SampleData::Servers(0, 0).first().ServerName);
    Reach("newRoom");
    driver.Settle();
}

void RoomsClient::LaunchToRoomList() {
    LaunchToMainPage();
    OpenRoomList();
}

// The creator is filled in before the room is made, and the simulated players sit down afterwards,
// ahead of the client.
Local::Room& RoomsClient::OpenRoom(Local::RoomPlan plan, int seated) {
    if (plan.record.CreatorUsername.isEmpty()) {
        plan.record.CreatorUsername = "host";
        plan.record.CreatorDisplayname = "میزبان";
    }
    Local::Room& room = Games().OpenRoom(plan);
    for (int count = 0; count < seated; ++count)
        room.SeatSimulated();
    return room;
}

// The room's id makes the name unique in the list: "connectRoom" and id 7 give "connectRoom7".
QString RoomsClient::Button(const char* name, const Local::Room& room) {
    return name + QString::number(room.Record().id);
}

void RoomsClient::ExpectText(const QString& text) {
    Expect(text, [&] { return Shows(text); });
}

void RoomsClient::PassNotice() {
    // The calls must end first, since one of them could still raise a notice after the wait had
    // begun.
    Expect("the end of the calls", [] { return !BackgroundWork::Any(); });
    Advance(4.1, 0.1);
}

} // namespace Dravelin
