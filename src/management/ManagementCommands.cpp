#include "management/RoomManagementClientBridge.h"
#include "net/NetworkManager.h"
#include "protocol/interaction/InteractionCodec.h"
#include "ui/Toast.h"

namespace Dravelin::RoomManagementClient {

namespace {

using NewScenariosClient::InteractionCodec;
using RoomManagement::MaximumCommandBytes;
using RoomManagement::RoomManagementReceipt;
using RoomManagement::RoomManagementRequest;

bool IsOnGame(const QString& action) {
    return action.startsWith("game.");
}

} // namespace

bool RoomManagementClientBridge::MayGive(const QString& action) const {
    if (IsOnGame(action))
        return Allowed(action);
    if (action == RoomAction::GetState)
        return true;
    if (action == RoomAction::LimitWatching || action == RoomAction::HideMessages)
        return CanManagePrivacy();
    if (action == RoomAction::TransferOwnership)
        return CanTransferOwnership();
    if (action == RoomAction::MoveSeat)
        return CanMoveSeats().value_or(false);
    if (action == RoomAction::SetChair || action == RoomAction::ShuffleSeats)
        return HasLobbyControls() && MayManageLobby();
    return MayManageLobby();
}

bool RoomManagementClientBridge::Send(const QString& action, const Arguments& arguments) {
    const RoomManagementState* state = Current();
    if (!state || IsBusy() || !MayGive(action))
        return false;
    if (action == RoomAction::TransferOwnership &&
        !LobbyRecipient(arguments.seat, arguments.username.value_or(QString())))
        return false;

    RoomManagementRequest request{.RequestId = QUuid::createUuid(),
                                  .RoomId = state->RoomId,
                                  .ExpectedRevision = state->Revision,
                                  .Action = action,
                                  .TargetSeat = arguments.seat,
                                  .TargetUsername = arguments.username,
                                  .BackgroundId = arguments.background,
                                  .Enabled = arguments.enabled,
                                  .Text = arguments.text,
                                  .Value = arguments.value};
    if (IsOnGame(action)) {
        request.GameId = state->Game->GameId;
        request.WindowId = state->Game->WindowId;
        request.ExpectedGameRevision = state->Game->Revision;
    }
    const QString wire =
        Message::CreateMessageRoomManagementRequest(InteractionCodec::Encode(request, MaximumCommandBytes));
    m_pending[request.RequestId] = {wire, action, Time::Real()};
    m_room->SendAsyncFrame(wire);
    emit published();
    return true;
}

void RoomManagementClientBridge::Resend() {
    bool isLost = false;
    for (auto command = m_pending.begin(); command != m_pending.end();) {
        const double waited = Time::Real() - command->sent;
        if (command->attempts < MostSends && waited >= ResendSeconds) {
            command->sent = Time::Real();
            ++command->attempts;
            m_room->SendAsyncFrame(command->wire);
        } else if (command->attempts >= MostSends && waited >= GiveUpSeconds) {
            isLost |= command->action != RoomAction::GetState;
            command = m_pending.erase(command);
            Toast::Show("پاسخ فرمان دریافت نشد؛ پیش از تکرار، وضعیت تازهٔ اتاق را بررسی کنید.", 4);
            emit published();
            continue;
        }
        ++command;
    }
    if (isLost)
        AskForState();
}

void RoomManagementClientBridge::AskForState() {
    Send(RoomAction::GetState, Arguments());
}

void RoomManagementClientBridge::ReceiveReceipt(RoomConnection& room, const QString& payload) {
    if (m_room != &room || Network().roomConnection != &room)
        return;
    try {
        const auto receipt = InteractionCodec::Decode<RoomManagementReceipt>(payload, MaximumCommandBytes);
        const auto command = m_pending.find(receipt.RequestId);
        if (command == m_pending.end())
            return;
        const QString action = command->action;
        m_pending.erase(command);
        emit published();
        if (receipt.Accepted)
            return;
        Toast::Show(
            QString("درخواست پذیرفته نشد؛ وضعیت و دسترسی اتاق را دوباره بررسی کنید. (%1)").arg(receipt.Code.left(64)),
            4);
        emit refused(action);
        if (action != RoomAction::GetState)
            AskForState();
    } catch (const JsonError& error) {
        Log::Warning("RoomManagement", QString("Invalid room management receipt. (%1)").arg(error.what()));
    }
}

bool RoomManagementClientBridge::ChangeLobbySeat(int source, int destination, const QString& username) {
    const RoomUser* member = Network().MemberAt(source);
    if (!CanMoveSeats().value_or(false) || IsBusy() || source == destination || !Seats::IsPlayer(source) ||
        !Seats::IsPlayer(destination) || !member || !member->IsNamed(username))
        return false;
    if (!Network().MemberAt(destination))
        return Send(RoomAction::MoveSeat, {.seat = source, .username = member->Username, .value = destination});
    m_room->SendAsyncFrame(Message::CreateMessageChangeSeat(source, destination));
    return true;
}

} // namespace Dravelin::RoomManagementClient
