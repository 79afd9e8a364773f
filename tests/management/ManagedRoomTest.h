#pragma once

#include "management/RoomManagementClientBridge.h"
#include "protocol/interaction/InteractionCodec.h"
#include "tests/support/walk/RoomsClient.h"

namespace Dravelin::RoomManagementClient {

/// The client in the lobby of its own room, with the room's first state.
class ManagedRoomTest : public RoomsClient {
public:
    ManagedRoomTest() {
        Local::RoomPlan plan{.record = {.name = "کافه نادری"}};
        plan.record.CreatorUsername = ServerAccount().profile.Username;
        room = &OpenRoom(plan, 4);
        driver.Use(*room);
        LaunchToRoomList();
        Tap(Button("connectRoom", *room));
        Expect("the room's state", [&] { return Bridge().Current(); });
    }

    static RoomManagementClientBridge& Bridge() { return *RoomManagementClientBridge::Active; }
    template <class Payload>
    static QString Packet(MessageType type, const Payload& payload) {
        return Message::Create(
            type, NewScenariosClient::InteractionCodec::Encode(payload, RoomManagement::MaximumStateBytes));
    }
    void Send(const RoomManagementState& state) {
        room->Broadcast(Packet(MessageType::RoomManagementState, state));
        driver.Settle();
    }

    Local::Room* room;
};

} // namespace Dravelin::RoomManagementClient
