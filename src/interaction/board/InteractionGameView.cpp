#include "interaction/board/InteractionGameView.h"

#include "game/actions/Ability.h"
#include "game/actions/GamePlaySwipeManager.h"
#include "game/actions/ItemMoveSelect.h"
#include "game/board/GameLink.h"
#include "game/board/GamePlayManager.h"
#include "game/board/TableSight.h"
#include "interaction/board/InteractionTurnOrderView.h"
#include "interaction/bridge/FixedOffers.h"
#include "net/NetworkManager.h"
#include "protocol/management/RoomManagement.h"
#include "shell/UIManager.h"
#include "shell/audio/MusicPlayer.h"
#include "table/cards/GameItem.h"
#include "talk/controller/SharedVoiceClientController.h"
#include "talk/room/MicrophoneRight.h"
#include "talk/room/RoomMicrophoneStateSync.h"
#include "ui/text/InteractionText.h"

namespace Dravelin::NewScenariosClient {
namespace {

constexpr int DayCycle = 1;
constexpr int NightCycle = 2;
constexpr int ChaosSection = 6;

int ClassicPhase(const InteractionPublicState& state) {
    if (state.Cycle == NightCycle)
        return state.Section == 1 ? GameTime::DerazTeam : state.Section == 3 ? GameTime::CitizenTeam : GameTime::Night;
    return state.Section == ChaosSection ? GameTime::LastDay : GameTime::Day;
}

/// Who may hear whom. As long as it stays the same, so does the voice's session.
QString AudienceOf(const InteractionProjection& projection) {
    QString listeners = "public";
    if (projection.Private && projection.Private->HideSpeakerIdentities) {
        QList<int> audible = projection.Private->AudibleMicrophones;
        std::ranges::sort(audible);
        QStringList seats;
        for (const int seat : std::as_const(audible))
            seats << QString::number(seat);
        listeners = seats.join(',');
    }
    return QString("interaction:%1:%2:%3:%4")
        .arg(projection.GameInstanceId.toString(QUuid::WithoutBraces))
        .arg(projection.PublicState.Cycle)
        .arg(projection.PublicState.Section)
        .arg(listeners);
}

void AllowChallengeRequests(bool areAllowed) {
    if (auto* pad = componentOf<GamePlaySwipeManager>(GamePlayManager::instance->SwipeUI))
        pad->AllowSwipeRight(areAllowed);
}

std::optional<QPointF> SeatPosition(int seat) {
    const GameItem* card = GamePlayManager::instance->PlayerInstantiated.value(seat);
    return card ? std::optional(centreOf(card->element()->parentItem())) : std::nullopt;
}

void ShowSpeaking(GameItem& card, const InteractionPublicPlayer& player, const InteractionProjection& projection) {
    RoomConnection* room = NetworkManager::instance->roomConnection;
    const auto& own = projection.Private;
    if (room && projection.MicrophoneIndicators)
        ClientVoice::RoomMicrophoneStateSync::ApplyIndicatorCard(*room, player.Seat, card);
    else if (own && own->HideSpeakerIdentities && !own->AudibleMicrophones.contains(player.Seat))
        hide(card.imgSpeak);
    else if (player.IsDead)
        setShown(card.imgSpeak, card.isOpen && projection.PublicState.Microphones.contains(player.Seat));
}

} // namespace

QML_COMPONENT(InteractionGameView)

void InteractionGameView::TurnEvents::Add(const InteractionScenarioEvent& event) {
    if (event.Kind == u"ChallengeRequested" && event.Actor) {
        challengeRequesters.insert(*event.Actor);
    } else if (event.Kind == u"ChallengeGranted") {
        challengeRecipient = event.Target;
    } else if (event.Kind == u"ChallengePanel" && event.Value == -1) {
        challengeRequesters.clear();
        challengeRecipient.reset();
    } else if (event.Kind == u"VoteCast" && event.Actor) {
        voteHands.insert(*event.Actor);
    }
}

void InteractionGameView::Apply(const InteractionProjection& projection) {
    if (gameInstance != projection.GameInstanceId) {
        ResetScene();
        microphoneAllowed = false;
        gameInstance = projection.GameInstanceId;
    }
    const InteractionPublicState& shown = projection.PublicState;
    ClientVoice::SharedVoiceClientController::ObserveAudience(AudienceOf(projection));

    GamePlayManager& board = *GamePlayManager::instance;
    board.enableTimer = false;
    board.NumberDay = shown.Day;
    setText(board.txtNumberDayGame, QString::number(shown.Day));
    ShowPhase(shown);
    if (std::exchange(music, shown.SoundEffect) != shown.SoundEffect)
        MusicPlayer::instance->SetState(shown.SoundEffect);
    ShowTurn(projection);
    ShowPlayers(projection);
    ApplyMicrophone(projection);
    m_knownRoles.Apply(projection);
    if (turnOrder && controller)
        turnOrder->Apply(projection, *controller, SeatPosition);
}

void InteractionGameView::ShowPhase(const InteractionPublicState& shown) {
    const std::pair phase(shown.Cycle, shown.Section);
    if (std::exchange(currentPhase, phase) == phase)
        return;
    GamePlayManager::instance->SetTime(ClassicPhase(shown));
    UIManager::instance->SetBgGame(shown.Cycle == NightCycle ? GameTime::Night : GameTime::Day);
}

void InteractionGameView::ShowTurn(const InteractionProjection& projection) {
    const int turn = projection.PublicState.Turn;
    if (std::exchange(currentTurn, turn) != turn) {
        m_turnEvents = {};
        GamePlayManager& board = *GamePlayManager::instance;
        board.ApplyInteractionTurn(board.PlayerInstantiated.value(turn) ? turn : Seats::None);
    }
    if (projection.Event)
        m_turnEvents.Add(*projection.Event);
}

void InteractionGameView::ShowPlayers(const InteractionProjection& projection) {
    for (const InteractionPublicPlayer& player : projection.PublicState.Players)
        if (GameItem* card = GamePlayManager::instance->PlayerInstantiated.value(player.Seat))
            ShowPlayer(*card, player, projection);
}

void InteractionGameView::ShowPlayer(GameItem& card, const InteractionPublicPlayer& player,
                                     const InteractionProjection& projection) {
    const auto& [seat, isDead, isDisconnected] = player;
    if (card.dye != isDead)
        isDead ? card.Dye() : card.ReLive();
    QSet<int>& dead = GamePlayManager::instance->dyeList;
    isDead ? void(dead.insert(seat)) : void(dead.remove(seat));
    card.InternetState(isDisconnected);
    IndicatorsOf(seat, projection.PublicState).Apply(card);
    ShowSpeaking(card, player, projection);
    if (seat == GameLink::OwnSeat())
        ShowOwnLife(isDead, projection);
}

InteractionPlayerIndicators InteractionGameView::IndicatorsOf(int seat, const InteractionPublicState& shown) const {
    const bool isDay = shown.Cycle == DayCycle;
    const bool isDefender = isDay && shown.Defenders.contains(seat);
    const bool isVolunteer = shown.Volunteers.contains(seat);
    if (!shown.Ui) {
        const bool isGranted = m_turnEvents.challengeRecipient == seat;
        return {.challenge = isGranted || isVolunteer || m_turnEvents.challengeRequesters.contains(seat),
                .granted = isGranted,
                .hand = m_turnEvents.voteHands.contains(seat),
                .tally = isDay && !shown.Finished && (isDefender || shown.Votes.contains(seat)),
                .confirmed = isDefender,
                .count = shown.Votes.value(seat)};
    }
    const InteractionDayUi& day = *shown.Ui;
    const bool isGranted = day.ChallengeRecipient == seat;
    const bool isVotedOn = isDefender || day.Votes.contains(seat) || day.BallotCandidates.contains(seat);
    const VoteOutcome outcome = day.VoteStatus.value(seat);
    const bool hasChosen = day.DangActive && day.DangChoices.contains(seat);
    return {.challenge = isGranted || isVolunteer || day.ChallengeRequesters.contains(seat),
            .granted = isGranted,
            .hand = day.CurrentVoters.contains(seat),
            .tally = isDay && !shown.Finished && day.VoteDisplayActive.value_or(true) && isVotedOn,
            .exit = outcome == VoteOutcome::Exit,
            .confirmed = outcome != VoteOutcome::None || isDefender,
            .count = day.Votes.value(seat),
            .dang = hasChosen ? std::optional(day.DangChoices[seat]) : std::nullopt};
}

/// A game that ends without a result must not hold its players.
void InteractionGameView::ShowOwnLife(bool isDead, const InteractionProjection& projection) {
    GamePlayManager& board = *GamePlayManager::instance;
    if (board.isLocalPlayerDye != isDead)
        board.SetLocalPlayerDead(isDead);
    setShown(board.btnExitGame, projection.PublicState.Finished ? !projection.Result : isDead);
}

void InteractionGameView::ApplyMicrophone(const InteractionProjection& projection) {
    const bool isAllowed =
        projection.Private && projection.Private->MicrophoneAllowed && !projection.PublicState.Finished;
    const bool isNew = !std::exchange(microphoneAllowed, isAllowed) && isAllowed;
    SetMicrophonePermission(isAllowed);
    if (isNew && !projection.PublicState.Paused && MicrophoneRight::instance)
        MicrophoneRight::instance->BeginTurn();
}

void InteractionGameView::SetMicrophonePermission(bool allowed) {
    if (MicrophoneRight::instance)
        MicrophoneRight::instance->SetMicrophonePermission(allowed);
}

void InteractionGameView::RefreshControls() {
    const auto current = controller ? controller->Current() : nullptr;
    if (!current || gameInstance.isNull())
        return;
    const InteractionPublicState& shown = current->PublicState;
    const InteractionRecipientState own = current->Private.value_or(InteractionRecipientState());
    const bool live = controller->CanInteract() && !shown.Finished;
    const auto find = [&](auto&& isMeant) -> const InteractionOffer* {
        const auto offer = std::ranges::find_if(own.Domain.Offers, isMeant);
        return live && offer != own.Domain.Offers.end() ? &*offer : nullptr;
    };
    const auto offers = [&](const QString& ability) {
        return find([&](const InteractionOffer& offer) { return offer.AbilityId == ability; }) != nullptr;
    };
    const auto commands = [&](const QString& command) {
        return live && own.Domain.Controls && own.Domain.Controls->Commands.contains(command);
    };

    ShowVoteButton(find(IsOrdinaryVoteOffer));
    GamePlayManager& board = *GamePlayManager::instance;
    const auto manages = [&](const QString& action) {
        return live && NetworkManager::instance->neighbours.management->Allowed(action);
    };
    const bool canPause = commands(ControlCommand::Pause);
    board.SetRights(offers(FixedAbility::Skip) || commands(ControlCommand::Skip) || manages(RoomAction::SkipTurn),
                    !shown.Paused && (canPause || manages(RoomAction::Pause)),
                    shown.Paused && (canPause || manages(RoomAction::Resume)));

    const bool mayAsk = offers(FixedAbility::ChallengeRequest);
    const bool isAsleep = shown.Cycle == NightCycle && !own.Moderator;
    AllowChallengeRequests(mayAsk);
    setShown(board.SwipeUI, live && !isAsleep && !GameLink::IsWatching() && (mayAsk || shown.ReactionsAllowed));
    ShowReactionTools(live && !shown.Paused && shown.Cycle == DayCycle && shown.Step == u"Speech" &&
                      shown.Turn == GameLink::OwnSeat() && own.MicrophoneAllowed && !own.Moderator);
}

void InteractionGameView::ShowVoteButton(const InteractionOffer* offer) {
    if (!offer)
        return destroy(voteButton);
    if (std::exchange(m_vote, offer->Key()) != offer->Key())
        destroy(voteButton);
    if (!voteButton) {
        const bool isUsual = offer->AbilityId == u"day.vote" || offer->Header.isEmpty();
        const bool isInvitation = offer->AbilityId == u"day.guest.volunteer";
        QVariantMap values;
        if (!isUsual)
            values["text"] = InteractionText::PlainFromRight(offer->Header);
        // The button's own hint asks for a vote.
        if (!isUsual && (!offer->Text.isEmpty() || isInvitation))
            values["hint"] = InteractionText::PlainFromRight(offer->Text);
        const GamePlayManager& board = *GamePlayManager::instance;
        voteButton = instantiate(board.templateVote, board.parentAction, values);
        // No vote waits beyond the edge of a full tray.
        sendToBack(voteButton);
        if (!isInvitation)
            TableSight::instance->Call();
    }
    QString error;
    setInteractable(voteButton, controller->CanSubmitOffer(offer->Id, error));
}

void InteractionGameView::ShowReactionTools(bool areAllowed) {
    for (auto& [tool, type] : {std::pair(&supportTool, MessageGameType::Support), {&hateTool, MessageGameType::Hate}}) {
        if (!areAllowed)
            destroy(*tool ? (*tool)->element() : nullptr);
        else if (!*tool)
            *tool = GamePlayManager::instance->CreateToken(*Ability::Find(type));
    }
}

void InteractionGameView::ShowRole(int seat, int role, bool visible) {
    if (GameItem* card = GamePlayManager::instance->PlayerInstantiated.value(seat))
        card->ShowRole(visible, role, NetworkManager::instance->gameMode);
}

void InteractionGameView::OnFrame() {
    if (!controller || !controller->Current() || gameInstance.isNull())
        return;
    const GamePlayManager& board = *GamePlayManager::instance;
    if (!controller->CanInteract()) {
        setText(board.txtTimerGame, "—");
        setText(board.txtTimerDetailGame, "در حال اتصال…");
        return;
    }
    const InteractionPublicState& shown = controller->Current()->PublicState;
    const auto caption = [&] {
        if (shown.Paused)
            return "بازی متوقف است";
        if (shown.Cycle == NightCycle)
            return "زمان شب";
        if (shown.Section == ChaosSection)
            return "کیاس";
        if (shown.Ui && shown.Ui->InquiryActive)
            return "استعلام وضعیت";
        if ((shown.Ui && shown.Ui->VoteDisplayActive == true) || !shown.Votes.isEmpty())
            return "رأی‌گیری";
        return "زمان نوبت";
    };
    setText(board.txtTimerGame, QString::number((qint64(controller->PublicRemainingMs()) + 999) / 1000));
    setText(board.txtTimerDetailGame, caption());
}

void InteractionGameView::Disconnected() {
    m_knownRoles.Hide();
    microphoneAllowed = false;
    SetMicrophonePermission(false);
    if (turnOrder)
        turnOrder->Stop();
    RefreshControls();
}

void InteractionGameView::ResetScene() {
    m_knownRoles.Clear();
    m_turnEvents = {};
    currentPhase.reset();
    currentTurn.reset();
    music.reset();
    destroy(voteButton);
    ShowReactionTools(false);
    if (turnOrder)
        turnOrder->Clear();
}

void InteractionGameView::Clear() {
    if (!GamePlayManager::instance)
        return;
    for (GameItem* card : GamePlayManager::instance->Cards())
        InteractionPlayerIndicators::Release(*card);
    AllowChallengeRequests(true);
    ResetScene();
    microphoneAllowed = false;
    gameInstance = {};
}

} // namespace Dravelin::NewScenariosClient
