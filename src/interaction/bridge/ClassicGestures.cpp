#include "interaction/bridge/FixedOffers.h"
#include "interaction/bridge/NewScenarioClientBridge.h"
#include "interaction/offers/GenericOfferPresenter.h"
#include "net/NetworkManager.h"
#include "protocol/management/RoomManagement.h"
#include "settings/GameState.h"

namespace Dravelin::NewScenariosClient {
namespace {

constexpr int NightCycle = 2;

/// What the room's management calls a moderator's command; empty for what it does not know.
QString ManagedAction(const QString& control, const std::optional<QString>& choice) {
    return control == ControlCommand::Skip      ? RoomAction::SkipTurn
           : control == ControlCommand::Remove  ? RoomAction::RemovePlayer
           : control == ControlCommand::Restore ? RoomAction::RestorePlayer
           : control != ControlCommand::Pause   ? ""
           : choice == u"yes"                   ? RoomAction::Pause
                                                : RoomAction::Resume;
}

const RoomManagement::RoomManagementGameState* ManagedGame() {
    const RoomManagement::RoomManagementState* room = NetworkManager::instance->neighbours.management->Current();
    return room && room->Game ? &*room->Game : nullptr;
}

} // namespace

bool NewScenarioClientBridge::IsNight() const {
    const auto current = m_controller.Current();
    return current && current->PublicState.Cycle == NightCycle;
}

bool NewScenarioClientBridge::IsPastReveal() const {
    if (!m_controller.CanInteract())
        return false;
    // A game may begin with a night; but what a night asks of the player does not wait.
    const auto current = m_controller.Current();
    const bool isAsked = current->Private && !current->Private->Domain.Offers.isEmpty();
    return current->PublicState.Day > 1 || (IsNight() && isAsked);
}

void NewScenarioClientBridge::SubmitOrdinaryVote() {
    const auto current = m_controller.Current();
    if (!current || !current->Private || !m_game.Offers())
        return ShowError("StaleOffer");
    const QList<InteractionOffer>& offers = current->Private->Domain.Offers;
    const auto offer = std::ranges::find_if(offers, IsOrdinaryVoteOffer);
    if (offer == offers.end())
        return ShowError("StaleOffer");
    const QSet<int> allowed(offer->AllowedTargets.begin(), offer->AllowedTargets.end());
    const int target = allowed.size() == 1 ? *allowed.begin() : current->PublicState.Turn;
    if (allowed.contains(target))
        m_game.Offers()->Activate(QString(offer->Id), target);
    else
        ShowError("StaleOffer");
}

void NewScenarioClientBridge::SubmitChallengeRequest() {
    ActivateAbility(FixedAbility::ChallengeRequest, std::nullopt, true);
}

const InteractionOffer* NewScenarioClientBridge::FindAbility(QStringView ability) const {
    const auto current = m_controller.Current();
    if (!current || !current->Private)
        return nullptr;
    const QList<InteractionOffer>& offers = current->Private->Domain.Offers;
    const auto offer = std::ranges::find(offers, ability, &InteractionOffer::AbilityId);
    return offer != offers.end() ? &*offer : nullptr;
}

bool NewScenarioClientBridge::ActivateAbility(const QString& ability, std::optional<int> target, bool showError) {
    const InteractionOffer* offer = FindAbility(ability);
    if (offer && m_game.Offers())
        return m_game.Offers()->Activate(QString(offer->Id), target);
    if (showError)
        ShowError("StaleOffer");
    return false;
}

void NewScenarioClientBridge::SubmitSkip() {
    const InteractionOffer* offer = FindAbility(FixedAbility::Skip);
    const bool isUnderWay = offer && m_controller.IsOfferPending(offer->Id);
    if (!isUnderWay && !ActivateAbility(FixedAbility::Skip, std::nullopt, false))
        SubmitControl(ControlCommand::Skip, std::nullopt, std::nullopt);
}

void NewScenarioClientBridge::SubmitControl(const QString& control, std::optional<int> target,
                                            const std::optional<QString>& choice) {
    RoomManagementNeighbour& management = *NetworkManager::instance->neighbours.management;
    const RoomManagement::RoomManagementGameState* managed = ManagedGame();
    const QString action = ManagedAction(control, choice);
    QString error;
    if (action.isEmpty() || !managed || !management.Allowed(action))
        m_controller.TrySubmitControl(control, target, choice, error);
    else if (control == ControlCommand::Skip && !MaySkipManaged(*managed))
        error = "AwaitingSnapshot";
    else if (!management.Send(action, target))
        error = "Busy";
    if (!error.isEmpty())
        ShowError(error);
}

/// In a game of scenario 18 both must speak of the same moment, or the skip would hit the next turn.
bool NewScenarioClientBridge::MaySkipManaged(const RoomManagement::RoomManagementGameState& managed) const {
    if (NetworkManager::instance->gameMode != GameMode::Zive)
        return true;
    const auto current = m_controller.Current();
    if (!m_controller.CanInteract() || current->Scenario.Id != GameMode::Zive || managed.IsFinished ||
        managed.GameId != current->GameInstanceId)
        return false;
    if (!current->Private || !current->Private->Moderator)
        return !Seats::IsModerator(NetworkManager::instance->MyIdInRoom());
    const InteractionControls* controls = m_controller.Controls();
    return controls && controls->Id == managed.WindowId && controls->Commands.contains(ControlCommand::Skip);
}

bool NewScenarioClientBridge::HideZiveIndicatorsForStream(const RoomConnection& room) const {
    const NetworkManager& network = *NetworkManager::instance;
    const bool isStreamed = network.roomConnection == &room && network.phase == Phase::Game &&
                            network.gameMode == GameMode::Zive && !Seats::IsPlayer(room.MyIDInRoom) &&
                            GameState::instance->StreamMode;
    if (!isStreamed)
        return false;
    const auto current = m_controller.Current();
    const bool isDay = IsRoom(room) && m_controller.CanInteract() && current->Scenario.Id == GameMode::Zive &&
                       current->PublicState.Cycle == 1;
    return !isDay;
}

bool NewScenarioClientBridge::MayDisplaySpeaker(int seat) const {
    const RoomConnection* room = NetworkManager::instance->roomConnection;
    if (Seats::IsPlayer(seat) && room && HideZiveIndicatorsForStream(*room))
        return false;
    const auto current = m_controller.Current();
    if (!NewProtocolRoom() || !current)
        return true;
    if (Seats::IsPlayer(seat) && current->MicrophoneIndicators)
        return current->MicrophoneIndicators->MayDisplay(seat);
    return !current->Private || !current->Private->HideSpeakerIdentities ||
           current->Private->AudibleMicrophones.contains(seat);
}

} // namespace Dravelin::NewScenariosClient
