#include "localserver/management/RoomDesk.h"

#include "localserver/game/Steering.h"
#include "localserver/rooms/GameServers.h"
#include "protocol/AccessType.h"
#include "protocol/interaction/InteractionCodec.h"
#include "protocol/management/TextElements.h"

namespace Dravelin::Local {

namespace {

using NewScenariosClient::InteractionCodec;
using namespace RoomManagement;

constexpr int BackgroundCount = 12;
constexpr int FirstNewChair = 75;
constexpr int ChairsOfEachKind = 8;
constexpr qsizetype KeptReceipts = 32;
constexpr int NoticeMs = 3000;

QList<int> Chairs() {
    QList<int> chairs;
    for (const int first : {0, FirstNewChair}) {
        for (int chair = 0; chair < ChairsOfEachKind; ++chair)
            chairs.append(first + chair);
    }
    return chairs;
}

bool IsPin(const QString& text) {
    return CountTextElements(text) <= RoomManagementState::LongestPin &&
           std::ranges::none_of(text, [](QChar letter) { return letter.category() == QChar::Other_Control; });
}

} // namespace

RoomDesk::RoomDesk(Room& room) : QObject(&room), m_room(room) {
    room.AnswerHello(MessageType::RoomManagementCapabilities, [this](Peer& peer, const RoomMessage&) {
        m_sequences[&peer] = 0;
        connect(&peer, &QObject::destroyed, this, [this, gone = &peer] { m_sequences.remove(gone); });
        return true;
    });
    connect(&room, &Room::signedIn, this, &RoomDesk::Tell);
    connect(&room, &Room::phaseChanged, this, [this] {
        FollowGame();
        Change();
    });
    // Whoever takes a seat in a game has other rights from then on.
    connect(&room, &Room::membersChanged, this, [this] {
        if (m_room.CurrentPhase() == Phase::Game)
            TellAll();
    });
    room.Answer(MessageType::RoomManagementRequest, [this](Peer& peer, const RoomMessage& request) {
        Receive(peer, request.Text(0));
        return true;
    });
    room.Answer(MessageType::HandUp, [this](Peer& peer, const RoomMessage&) {
        const bool isBarred = m_areHandsLocked && peer.account->profile.AccType < AccessType::GameManager;
        if (isBarred)
            peer.Send(Message::Create(MessageType::AccessBlocked));
        return isBarred;
    });
}

void RoomDesk::Announce(const QString& text) {
    m_notice = {QUuid::createUuid(), text, NoticeMs};
    m_noticeEnd.Start(NoticeMs / 1000.0, [this] { m_notice.reset(); });
    Change();
}

void RoomDesk::FollowGame() {
    Steering* game = m_room.CurrentPhase() == Phase::Game ? m_room.Game()->Management() : nullptr;
    if (!game)
        return;
    connect(game, &Steering::changed, this, &RoomDesk::Change);
    connect(game, &Steering::clockStarted, this, &RoomDesk::TellAll);
}

RoomDesk::State RoomDesk::StateFor(Peer& peer) const {
    const Account& account = *peer.account;
    const RoomPlan& plan = m_room.Plan();
    const bool isOwner = m_room.IsOwnedBy(account);
    const bool isAdministrator = account.profile.AccType >= AccessType::GameManager;
    State state{.RoomId = plan.record.roomIdentity,
                .Revision = m_revision,
                .Phase = m_room.CurrentPhase() == Phase::lobby ? "lobby" : "game",
                .AccessType = account.profile.AccType,
                .Username = account.profile.Username,
                .SharedKernel = true,
                .CanManageLobby = isOwner,
                .LobbyControlsVersion = 1,
                .CanManagePrivacy = isOwner,
                .CanMoveSeats = isOwner,
                .HideMessages = plan.hidesMessages,
                .MinAccTypeViewrGame = plan.minViewerAccess,
                .RandomSeat = plan.randomSeats,
                .ChairIndex = plan.record.ChairIndex,
                .ChairIndices = Chairs(),
                .CanManageGame = Steering::IsManager(m_room, peer),
                .CanListenPublic = isAdministrator,
                .CanListenFull = isAdministrator,
                .BackgroundId = plan.record.RoomLocationIndex,
                .HandUpLocked = m_areHandsLocked,
                .PinnedMessage = m_pin,
                .CreatorUsername = plan.record.CreatorUsername,
                .CreatorDisplayName = plan.record.CreatorDisplayname,
                .RoomNameId = plan.record.id,
                .Notice = m_notice};
    for (int background = 0; background < BackgroundCount; ++background)
        state.Backgrounds.append({background, QString()});
    if (RoomGame* game = m_room.CurrentPhase() == Phase::lobby ? nullptr : m_room.Game(); game && game->Management())
        state.Game = game->Management()->StateFor(m_room.IdOf(peer), state.CanManageGame);
    return state;
}

void RoomDesk::Tell(Peer& peer) {
    if (!m_sequences.contains(&peer))
        return;
    State state = StateFor(peer);
    state.Sequence = ++m_sequences[&peer];
    peer.Send(Message::Create(MessageType::RoomManagementState, InteractionCodec::Encode(state, MaximumStateBytes)));
}

void RoomDesk::Change() {
    ++m_revision;
    TellAll();
}

void RoomDesk::TellAll() {
    if (m_isDeciding)
        return;
    for (Peer* peer : m_room.Peers()) {
        if (peer->account)
            Tell(*peer);
    }
}

void RoomDesk::Receive(Peer& peer, const QString& encoded) {
    Request request;
    try {
        request = InteractionCodec::Decode<Request>(encoded, MaximumCommandBytes);
    } catch (const JsonError&) {
        return;
    }
    auto receipt = std::ranges::find(m_receipts, request.RequestId, &RoomManagementReceipt::RequestId);
    const bool isNew = receipt == m_receipts.end();
    if (isNew) {
        m_isDeciding = true;
        const QString refusal = Refusal(peer, request);
        m_isDeciding = false;
        if (m_receipts.size() == KeptReceipts)
            m_receipts.removeFirst();
        m_receipts.append(
            {.RequestId = request.RequestId, .Accepted = refusal.isEmpty(), .Code = refusal, .Revision = m_revision});
        receipt = std::prev(m_receipts.end());
    }
    const RoomManagementReceipt answer = *receipt;
    peer.Send(
        Message::Create(MessageType::RoomManagementReceipt, InteractionCodec::Encode(answer, MaximumCommandBytes)));
    if (!isNew || !answer.Accepted)
        return;
    if (request.Action == RoomAction::GetState)
        return Tell(peer);
    TellAll();
    m_room.Servers().RoomsChanged();
}

QString RoomDesk::Refusal(Peer& sender, const Request& request) {
    if (request.RoomId != m_room.Plan().record.roomIdentity)
        return "WrongRoom";
    if (request.Action == RoomAction::GetState)
        return {};
    if (request.ExpectedRevision != m_revision)
        return "StaleRevision";
    if (request.Action.startsWith(u"game.")) {
        Steering* game = m_room.CurrentPhase() == Phase::Game ? m_room.Game()->Management() : nullptr;
        return !game ? "WrongPhase" : Steering::IsManager(m_room, sender) ? game->CarryOut(request) : "AccessDenied";
    }
    if (!m_room.IsOwnedBy(*sender.account))
        return "AccessDenied";
    if (m_room.CurrentPhase() != Phase::lobby)
        return "WrongPhase";
    const QString refusal = CarryOut(request);
    if (refusal.isEmpty())
        Change();
    return refusal;
}

QString RoomDesk::CarryOut(const Request& request) {
    RoomPlan& plan = m_room.EditPlan();
    const QString& action = request.Action;
    const QString invalid = "InvalidRequest";
    Room::Member* target = request.TargetSeat ? m_room.MemberAt(*request.TargetSeat) : nullptr;
    if (target && !target->user.IsNamed(request.TargetUsername.value_or(QString())))
        target = nullptr;

    if (action == RoomAction::LockHands && request.Enabled) {
        m_areHandsLocked = *request.Enabled;
    } else if (action == RoomAction::ShuffleSeats && request.Enabled) {
        plan.randomSeats = *request.Enabled;
    } else if (action == RoomAction::HideMessages && request.Enabled) {
        plan.hidesMessages = *request.Enabled;
    } else if (action == RoomAction::LimitWatching && request.Enabled) {
        plan.minViewerAccess = *request.Enabled ? AccessType::Special : AccessType::Ordinary;
    } else if (action == RoomAction::SetPin && request.Text && IsPin(*request.Text)) {
        m_pin = *request.Text;
    } else if (action == RoomAction::SetBackground && request.BackgroundId >= 0 &&
               request.BackgroundId < BackgroundCount) {
        plan.record.RoomLocationIndex = *request.BackgroundId;
    } else if (action == RoomAction::SetChair && request.Value && Chairs().contains(*request.Value)) {
        plan.record.ChairIndex = *request.Value;
    } else if (action == RoomAction::MoveSeat && target && request.Value && Seats::IsPlayer(*request.Value) &&
               !m_room.MemberAt(*request.Value)) {
        m_room.Move(*target, *request.Value);
    } else if (action == RoomAction::TransferOwnership && target) {
        plan.record.CreatorUsername = target->user.Username;
        plan.record.CreatorDisplayname = target->user.DisplayName;
    } else {
        return invalid;
    }
    return {};
}

} // namespace Dravelin::Local
