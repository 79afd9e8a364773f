#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Room.h"

namespace Dravelin::Local {
namespace {

constexpr qsizetype LongestChatLine = 500;
constexpr int LongestBanHours = 24 * 365;

/// The message as the client sent it.
QString Repeat(const RoomMessage& request) {
    return Message::Create(request.type, ToStringList(request.fields));
}

} // namespace

void Room::OnRequest(Peer& peer, const RoomMessage& request) {
    switch (request.type) {
        using enum MessageType;
    case joinToRoom: return Join(peer, request);
    case JoinAsViewer: return Watch(peer, request);
    case userDisconectFromServer: return Leave(peer);
    case GameCommand: return ReceiveCommand(peer, request.fields[0]);
    case GetAllUsersInRoom:
    case PeersConnected: return peer.Send(Message::Create(request.type, MemberList()));
    case AdminRequest: return peer.Send(Message::Create(Done));
    case Ping:
    case Unknown: return;
    default: break;
    }
    if (HandleTalk(peer, request))
        return;
    const bool standsUp = request.type == MessageType::Unjoin && request.Text(0) == peer.account->profile.Username;
    if (!standsUp && !MayModerate(peer))
        peer.Send(Message::Create(MessageType::AccessBlocked));
    else if (!Moderate(peer, request))
        peer.Send(Message::Create(MessageType::Failed));
}

void Room::PassOn(const QString& message, const Peer* except, bool toViewers) {
    for (Peer* peer : Peers()) {
        if (!peer->account || peer == except || (!toViewers && Seats::IsViewer(IdOf(*peer))))
            continue;
        if (m_plan.record.IsPublic || IdOf(*peer) != Seats::None || IsOwnedBy(*peer->account))
            peer->Send(message);
    }
}

void Room::PassOnLine(int id, const QString& line) {
    PassOn(Message::CreateMessageTextMessage(id, line.left(LongestChatLine)), nullptr, !m_plan.hidesMessages);
}

bool Room::HandleTalk(Peer& peer, const RoomMessage& request) {
    using enum MessageType;
    Member* member = MemberOf(peer);
    const int id = IdOf(peer);
    const bool isOwn = request.Integer(0) == id;
    const auto unless = [&](bool isBarred, const std::function<void()>& passOn) {
        if (isOwn && (!isBarred || MayModerate(peer)))
            passOn();
        else
            peer.Send(Message::Create(AccessBlocked));
    };

    switch (request.type) {
    case TextMessage:
        unless(member ? !member->mayWrite || IsSet(LockChat) : IsSet(LockViewerChat),
               [&] { PassOnLine(id, request.Text(1)); });
        return true;
    case Like:
    case DisLike:
    case HandUp: unless(!member, [&] { PassOn(Repeat(request)); }); return true;
    case Emoji: unless(!member || IsSet(LockEmoji), [&] { PassOn(Repeat(request)); }); return true;
    case MicOpen:
        if (isOwn && MaySpeak(id))
            OpenMicrophone(id, &peer);
        else
            peer.Send(Message::Create(AccessBlocked));
        return true;
    case MicClose:
        // Closing another's microphone is moderation.
        if (!member || !isOwn)
            return false;
        CloseMicrophone(id, &peer);
        if (request.Text(1) == "state")
            peer.Send(Message::Create(MicClose, id, "echo"));
        return true;
    default: return false;
    }
}

bool Room::MayModerate(const Peer& peer) {
    return IsOwnedBy(*peer.account) || Seats::IsModerator(IdOf(peer));
}

bool Room::Moderate(Peer& peer, const RoomMessage& request) {
    switch (request.type) {
        using enum MessageType;
    case StartGame: return Room::StartGame();
    case ChangeSenario: return ChangeScenario(request.Integer(0));
    case ChangeSeat: return ChangeSeats(request);
    case BannLimitPlayer: return BanAccount(peer, request);
    case UserBannedList: peer.Send(Message::CreateMessageUserBannedList(m_banned)); return true;
    case ModeratorMessage: PassOn(Repeat(request)); return true;
    case SetBoostMic: SendTo(request.Integer(1), Repeat(request)); [[fallthrough]];
    case SetAge: peer.Send(Message::Create(Done)); return true;
    case UserBanned:
        m_banned.removeIf(
            [&](const QString& name) { return name.compare(request.fields[0], Qt::CaseInsensitive) == 0; });
        if (request.Integer(1) == 1) {
            m_banned.append(request.Text(0));
            Remove(request.Text(0));
        }
        return true;
    case LockMic:
    case LockJoin:
    case LockEmoji:
    case LockChat:
    case LockViewerChat:
    case SetNight:
        m_switches[request.type] = request.Flag(0);
        Broadcast(Repeat(request));
        return true;
    case MicAllow:
    case MicDisallow: LetSpeak(request.Integer(0), request.type == MicAllow); return true;
    default: break;
    }
    if (!ChangeVoiceGroup(request))
        return ModerateMember(peer, request);
    Broadcast(Repeat(request));
    return true;
}

bool Room::ModerateMember(Peer& peer, const RoomMessage& request) {
    using enum MessageType;
    const bool namesSeat = request.type == MicClose || request.type == BlockSendTextMessage;
    Member* target = namesSeat ? MemberAt(request.Integer(0)) : MemberNamed(request.Text(0));
    if (!target)
        return false;
    const QString username = target->user.Username;

    switch (request.type) {
    case MicClose:
        // A person's own client closes it and says so, which the moderator hears, too.
        if (target->IsSimulated())
            CloseMicrophone(target->user.IdInRoom);
        else
            TellOfMicrophone(target->user.IdInRoom, Repeat(request), &peer);
        return true;
    case BlockSendTextMessage:
        target->mayWrite = !request.Flag(1);
        Broadcast(Repeat(request));
        return true;
    case RequestToRemoveUser: Remove(username); return true;
    case Unjoin:
        if (!m_game)
            Unseat(username);
        return !m_game;
    case SetAsGod: {
        const int seat = MemberAt(Seats::FirstModerator) ? Seats::FirstModerator + 1 : Seats::FirstModerator;
        const bool isPossible = !m_game && !MemberAt(seat) && !Seats::IsModerator(target->user.IdInRoom);
        peer.Send(Message::Create(SetGodResualt, int(isPossible), username));
        if (isPossible) {
            Broadcast(Repeat(request));
            Move(*target, seat);
        }
        return true;
    }
    case RemoveFromGod:
        if (m_game || !Seats::IsModerator(target->user.IdInRoom) || FreeSeatCount() <= 0)
            return false;
        Broadcast(Repeat(request));
        Move(*target, FreeSeat());
        return true;
    default: return false;
    }
}

bool Room::ChangeSeats(const RoomMessage& request) {
    Member* member = MemberAt(request.Integer(0));
    const int seat = request.Integer(1);
    if (m_game || !member || (Seats::IsPlayer(seat) && seat >= m_plan.record.MaxUser))
        return false;
    Move(*member, seat);
    return true;
}

bool Room::ChangeScenario(int scenario) {
    if (m_game || m_plan.IsCompetition() || !m_servers.scenarios.contains(scenario))
        return false;
    m_plan.record.SenarioIndex = scenario;
    m_changedScenario = true;
    Broadcast(Message::Create(MessageType::ChangeSenario, scenario));
    m_servers.RoomsChanged();
    return true;
}

bool Room::BanAccount(const Peer& asker, const RoomMessage& request) {
    const Member* target = MemberNamed(request.Text(0));
    if (!target || asker.account->profile.AccType <= std::max(1, target->user.AccType))
        return false;
    const int hours = std::min(request.Integer(1), LongestBanHours);
    if (target->account) {
        target->account->profile.LastState = WriteRecord(
            UserStateDB{.state = UserStateDB::State::Block, .BlockTill = Time::UtcNow().addSecs(hours * 3600)});
        m_servers.Accounts().Save();
    }
    SendTo(target->user.IdInRoom, Message::Create(MessageType::YouBanLimit, hours, request.Text(3)));
    Remove(request.Text(0));
    return true;
}

} // namespace Dravelin::Local
