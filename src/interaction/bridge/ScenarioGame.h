#pragma once

#include "interaction/offers/GenericOfferPresenter.h"
#include "protocol/rooms/GameRecords.h"

class QQuickItem;

namespace Dravelin::NewScenariosClient {

class InteractionDetailsView;
class InteractionGameView;
class InteractionPresentationPlayer;
class InteractionResultView;

/// Brings the states of one room's games to the screen. While the board is not shown yet, for the roles are being
/// dealt, it holds back what is presented only once. Main thread only.
class ScenarioGame {
public:
    static constexpr qsizetype MostDeferred = 128;
    static constexpr double RetrySeconds = 2;
    static constexpr int MostRetries = 3;

    explicit ScenarioGame(InteractionClientController& controller) : m_controller(controller) {}
    ~ScenarioGame() { Leave(); }

    /// Another board is being prepared.
    void BeginBoard() { m_isReady = false; }
    /// The board has come into sight.
    void ShowScene();
    /// The link is new, or gone. What was shown stays.
    void Disconnected();
    /// The link is back, and the game stands where it stood.
    void GoOn(const InteractionProjection& state);
    /// Frees the scene.
    void Leave();

    /// False when more has piled up than can be held: then only a new link helps.
    bool Apply(const InteractionProjection& state, bool gameChanged);
    void RefreshControls();
    void ShowRole(int seat, int role, bool visible);
    void SetAwards(const QList<Award>& awards);
    /// Each frame: shows the results once the end has been played, and sends again what got no answer. When that does
    /// not help, the player is told.
    void Advance();

    /// None before the scene exists.
    GenericOfferPresenter* Offers() const { return m_offers; }

private:
    struct Deferred {
        std::shared_ptr<const InteractionProjection> state;
        double receivedAt;
    };

    void MakeScene();
    bool MayShowScene() const;
    void ApplyResult(const InteractionProjection& state);
    void TryShowResult();
    void RetryPending();

    InteractionClientController& m_controller;
    QPointer<QQuickItem> m_scene;
    QPointer<InteractionGameView> m_view;
    QPointer<InteractionPresentationPlayer> m_presentation;
    QPointer<GenericOfferPresenter> m_offers;
    QPointer<InteractionDetailsView> m_details;
    QPointer<InteractionResultView> m_results;

    QList<Deferred> m_deferred;
    bool m_isReady = false;
    bool m_isResultShown = false;
    QMap<QUuid, int> m_retries;
    double m_lastRetry = 0;
};

} // namespace Dravelin::NewScenariosClient
