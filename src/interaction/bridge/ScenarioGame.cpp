#include "interaction/bridge/ScenarioGame.h"

#include "core/Time.h"
#include "game/board/GamePlayManager.h"
#include "game/board/GameSession.h"
#include "interaction/board/InteractionGameView.h"
#include "interaction/bridge/NewScenarioClientBridge.h"
#include "interaction/details/InteractionDetailsView.h"
#include "interaction/feedback/InteractionPresentationPlayer.h"
#include "interaction/feedback/InteractionResultView.h"
#include "interaction/offers/GenericOfferPresenter.h"
#include "ui/Toast.h"

namespace Dravelin::NewScenariosClient {
namespace {

/// It carries something that is presented once, and is in no later state.
bool BearsPresentation(const InteractionProjection& state) {
    return state.Presentation || state.PresentationSequence || state.Notice || state.Inquiry || state.OneShot;
}

} // namespace

void ScenarioGame::MakeScene() {
    m_scene = instantiate("Interaction/GameScene", GameSession::instance->placeInteraction);
    m_view = componentInChildren<InteractionGameView>(m_scene);
    m_presentation = componentInChildren<InteractionPresentationPlayer>(m_scene);
    m_offers = componentInChildren<GenericOfferPresenter>(m_scene);
    m_details = componentInChildren<InteractionDetailsView>(m_scene);
    m_results = componentInChildren<InteractionResultView>(m_scene);
    m_view->Initialize(m_controller);
    m_offers->Initialize(m_controller);
    QObject::connect(m_offers, &GenericOfferPresenter::SubmissionRejected, &NewScenarioClientBridge::ShowError);
    m_details->Initialize(m_controller);
    m_presentation->Initialize(m_controller);
}

void ScenarioGame::ShowScene() {
    if (!m_scene)
        MakeScene();
    m_isReady = true;
    m_view->ResetScene();
    const auto current = m_controller.Current();
    if (current) {
        m_view->Apply(*current);
        m_offers->Refresh();
    }
    for (const Deferred& held : std::exchange(m_deferred, {}))
        m_presentation->Apply(*held.state, int((Time::Real() - held.receivedAt) * 1000));
    m_view->RefreshControls();
    if (current)
        ApplyResult(*current);
}

bool ScenarioGame::MayShowScene() const {
    const GameSession* session = GameSession::instance;
    return session && session->IsBoardShown();
}

void ScenarioGame::Disconnected() {
    m_deferred.clear();
    if (!m_scene)
        return;
    m_offers->ClearLocalInput();
    m_view->Disconnected();
    m_presentation->Clear();
    TryShowResult();
}

void ScenarioGame::GoOn(const InteractionProjection& state) {
    if (!m_isReady)
        return;
    m_view->Apply(state);
    ApplyResult(state);
}

void ScenarioGame::Leave() {
    m_deferred.clear();
    m_retries.clear();
    m_isReady = m_isResultShown = false;
    if (!m_scene)
        return;
    m_view->Clear();
    m_presentation->Clear();
    m_results->Clear();
    m_details->Clear();
    // What is destroyed lives on for a moment, and must hear nothing more.
    for (const Component* each : componentsInChildren<Component>(m_scene))
        QObject::disconnect(&m_controller, nullptr, each, nullptr);
    destroy(m_scene);
}

bool ScenarioGame::Apply(const InteractionProjection& state, bool gameChanged) {
    if (state.Event && state.Event->Kind == u"PresentationReset") {
        m_deferred.clear();
        if (GamePlayManager::instance)
            GamePlayManager::instance->ResetTransientPresentation();
        if (m_scene) {
            m_presentation->ResetTransientPresentation();
            m_view->ResetTransientSelection();
        }
    }
    if (gameChanged) {
        m_retries.clear();
        m_deferred.clear();
        m_isResultShown = false;
        if (m_scene) {
            m_presentation->Clear();
            m_results->Clear();
            m_offers->ClearLocalInput();
            m_view->ResetScene();
        }
    }
    if (m_isReady) {
        m_view->Apply(state);
        m_presentation->Apply(state, 0);
        m_view->RefreshControls();
        ApplyResult(state);
        return true;
    }
    if (BearsPresentation(state)) {
        if (m_deferred.size() >= MostDeferred) {
            m_deferred.clear();
            return false;
        }
        m_deferred += Deferred{m_controller.Current(), Time::Real()};
    }
    if (MayShowScene())
        ShowScene();
    return true;
}

void ScenarioGame::RefreshControls() {
    if (m_isReady)
        m_view->RefreshControls();
}

void ScenarioGame::ShowRole(int seat, int role, bool visible) {
    if (m_scene)
        m_view->ShowRole(seat, role, visible);
}

void ScenarioGame::SetAwards(const QList<Award>& awards) {
    GamePlayManager::instance->awards = awards;
    if (m_scene)
        m_results->Refresh();
    TryShowResult();
}

void ScenarioGame::ApplyResult(const InteractionProjection& state) {
    if (!state.Result)
        return;
    m_results->Apply(state);
    TryShowResult();
}

void ScenarioGame::TryShowResult() {
    const auto current = m_controller.Current();
    if (m_isResultShown || !m_isReady || !current || !current->Result || Time::Real() < m_presentation->endingUntil)
        return;
    m_isResultShown = true;
    GamePlayManager::instance->WinnerID = current->Result->WinnerId;
    GameSession::instance->ShowResault();
    m_results->Refresh();
}

void ScenarioGame::Advance() {
    TryShowResult();
    if (Time::Real() < m_lastRetry + RetrySeconds)
        return;
    m_lastRetry = Time::Real();
    RetryPending();
}

void ScenarioGame::RetryPending() {
    for (const InteractionPendingCommand& command : QList(m_controller.PendingCommands())) {
        int& retries = m_retries[command.Reply.CommandId];
        if (command.Accepted || retries > MostRetries || !m_controller.CanInteract())
            continue;
        if (retries == MostRetries) {
            ++retries;
            if (!InteractionClientController::AsksForPage(command.Reply))
                Toast::Show("پاسخی از بازی نرسید؛ در «وضعیت بازی» ببینید انتخابتان ثبت شده است یا نه.", 5);
        } else if (m_controller.Retry(command.Reply.CommandId)) {
            ++retries;
        }
    }
}

} // namespace Dravelin::NewScenariosClient
