#include "net/NetworkManager.h"
#include "net/Notices.h"
#include "settings/Dal.h"
#include "settings/GameState.h"

namespace Dravelin {

bool RoomConnection::HandleSeating(const RoomMessage& message) {
    switch (message.type) {
        using enum MessageType;
    case joinToRoomAccepted: ReceiveJoinAccepted(message.Integer(0)); break;
    case joinToRoomFailed: ReceiveJoinFailed(message.Text(0)); break;
    case JoinAsViewerResault: ReceiveViewerId(message.Integer(0)); break;
    case YourNewIdInRoom: TakeSeat(message.Integer(0)); break;
    case YouBanLimit: ReceiveBan(message.Integer(0), message.Text(1)); break;
    case roomRemoved: {
        // The matchmaker's offer does not tell a room's identity; the link it came on does.
        const auto named =
            roomDetail.roomIdentity.isNull() ? std::nullopt : std::optional(QUuid::fromString(message.fields[0]));
        if (!named || *named == roomDetail.roomIdentity)
            ForgetGame();
        TerminateRoom(named, m_network.phase == Phase::lobby ? removalNotice : Notices::RoomRemoved);
        break;
    }
    default: return false;
    }
    return true;
}

bool RoomConnection::SendJoin(int roomId, const QString& password) {
    if (User self; !FillOwnMemberRecord(self))
        return false;
    Request(Place::Seat, roomId, password);
    return true;
}

void RoomConnection::SendWatch(int roomId, const QString& password) {
    Request(Place::Viewer, roomId, password);
}

void RoomConnection::Request(Place place, int roomId, const QString& password) {
    m_place = place;
    m_password = password;
    if (place == Place::Viewer)
        return SendAsyncFrame(Message::Create(MessageType::JoinAsViewer, roomId, password));
    User self;
    FillOwnMemberRecord(self);
    SendAsyncFrame(Message::Create(MessageType::joinToRoom, roomId, password, ToWireJson(self)));
}

bool RoomConnection::FillOwnMemberRecord(User& self) const {
    const GameState& state = *GameState::instance;
    self.Username = m_username;
    if (!state.CashUserData)
        return false;
    self.DisplayName = state.CashUserData->DisplayName;
    self.AccType = state.CashUserData->AccType;
    self.AvatarIndex = state.CashUserData->Avatar;

    if (const std::optional<ClientProfile>& profile = ClientProfiles.Self) {
        self.AvatarIndex = profile->AvatarId;
        self.AvatarFrameIndex = profile->FrameId;
        self.TombstoneIndex = profile->TombstoneId;
        return true;
    }
    return m_network.roomSelfAppearance(self);
}

void RoomConnection::ReceiveJoinAccepted(int seat) {
    // The stored room becomes this one, which has no game to come back to yet.
    if (m_network.phase == Phase::lobby)
        Dal::SetBackToGameActivated(false);
    RememberRoom();
    AwaitGame();
    if (!backToGameActivated && !std::exchange(m_entered, true))
        emit m_network.roomEvents->lobbyEntered(roomDetail);
    if (IsCurrent())
        TakeSeat(seat);
    // A seat that was kept is in the list that followed the login, which may be the only one.
    if (const User* sitter = m_network.MemberAt(seat); sitter && IsOwnName(sitter->Username))
        ResumeGameIfDue();
}

void RoomConnection::ReceiveJoinFailed(const QString& reason) {
    const QString notice = reason.isEmpty() ? QString("ورود به اتاق ممکن نشد؛ دوباره تلاش کنید.") : reason;
    const bool wasViewer = Seats::IsViewer(MyViewerId);
    const bool lostItsPlace = isJoinned || (wasViewer && m_place == Place::Viewer);
    m_network.EndWait();
    if (lostItsPlace || !m_entered) {
        ForgetGame();
        return TerminateRoom({}, notice);
    }
    m_place = wasViewer ? Place::Viewer : Place::None;
    emit m_network.told(notice);
}

void RoomConnection::ReceiveViewerId(int viewerId) {
    if (!Seats::IsViewer(viewerId))
        return ReceiveJoinFailed("تماشای این اتاق ممکن نیست؛ اتاق دیگری را انتخاب کنید.");
    Log::Info("Room", QString("At seat %1").arg(viewerId));
    MyViewerId = viewerId;
    m_place = Place::Viewer;
    m_network.ViewGameMode = true;
    AwaitGame();
    m_network.neighbours.voice->StartRoomAudio(*this, viewerId);
    emit m_network.roomEvents->viewerAdmitted(viewerId);
    // A viewer moves nobody, so the list that followed the login may be the only one.
    if (!m_network.users.isEmpty())
        ResumeGameIfDue();
}

void RoomConnection::ReceiveBan(int hours, const QString& reason) {
    const QString notice =
        QString("حساب شما به مدت %1 ساعت محدود شد.\n%2").arg(QString::number(hours), reason).trimmed();
    Expel(notice);
    // The results page says nothing of the end of its room, but the sign-out closes it.
    emit m_network.told(notice);
    GameState::instance->LogoutLocalOnly();
}

void RoomConnection::TakeSeat(int seat) {
    isJoinned = seat != Seats::None;
    Log::Info("Room", isJoinned ? QString("At seat %1").arg(seat) : "Without a seat");
    // That its chat is blocked was meant for somebody else.
    if (std::exchange(MyIDInRoom, seat) != seat)
        m_network.chatBlocked.remove(seat);
    MyViewerId = Seats::None;
    m_place = isJoinned ? Place::Seat : Place::None;
    m_network.ViewGameMode = !isJoinned && m_network.phase != Phase::lobby;
    if (isJoinned)
        m_network.neighbours.voice->StartRoomAudio(*this, seat);
    else
        m_network.neighbours.voice->StopRoomAudio(*this);
    emit m_network.roomEvents->ownSeatChanged(seat);
}

void RoomConnection::Expel(const QString& notice) {
    ForgetGame();
    TerminateRoom({}, notice);
}

} // namespace Dravelin
