#pragma once

#include "engine/scene/Component.h"
#include "interaction/board/InteractionPlayerIndicators.h"
#include "interaction/board/KnownRoles.h"
#include "scenarios/client/InteractionClientController.h"

Q_MOC_INCLUDE("interaction/board/InteractionTurnOrderView.h")

namespace Dravelin {
class ItemMoveSelect;
}

namespace Dravelin::NewScenariosClient {

class InteractionTurnOrderView;

/// Shows the state of the game on the classic board.
class InteractionGameView : public Component {
    Q_OBJECT
    REFERENCE(Dravelin::NewScenariosClient::InteractionTurnOrderView, turnOrder)

public:
    /// The microphone buttons during a game. A microphone that is no longer allowed closes.
    static void SetMicrophonePermission(bool allowed);

    void Initialize(InteractionClientController& source) { controller = &source; }
    /// Forgets all of the last game.
    void ResetScene();
    void Apply(const InteractionProjection& projection);
    /// Forgets whose turn was marked last.
    void ResetTransientSelection() { currentTurn.reset(); }
    /// Lets the classic buttons follow what is offered at present.
    void RefreshControls();
    void ShowRole(int seat, int role, bool visible);
    void Disconnected();
    void Clear();

protected:
    void OnFrame() override;

private:
    /// What the events of one turn have told. A state that describes its day has all of it, and needs none of this.
    struct TurnEvents {
        QSet<int> challengeRequesters;
        QSet<int> voteHands;
        std::optional<int> challengeRecipient;

        void Add(const InteractionScenarioEvent& event);
    };

    void ShowPhase(const InteractionPublicState& shown);
    void ShowTurn(const InteractionProjection& projection);
    void ShowPlayers(const InteractionProjection& projection);
    void ShowPlayer(GameItem& card, const InteractionPublicPlayer& player, const InteractionProjection& projection);
    InteractionPlayerIndicators IndicatorsOf(int seat, const InteractionPublicState& shown) const;
    void ShowOwnLife(bool isDead, const InteractionProjection& projection);
    void ApplyMicrophone(const InteractionProjection& projection);
    void ShowVoteButton(const InteractionOffer* offer);
    void ShowReactionTools(bool areAllowed);

    QPointer<InteractionClientController> controller;
    /// None until a state is shown.
    QUuid gameInstance;
    std::optional<std::pair<int, int>> currentPhase;
    std::optional<int> currentTurn;
    std::optional<int> music;
    bool microphoneAllowed = false;
    TurnEvents m_turnEvents;
    KnownRoles m_knownRoles;

    QPointer<QQuickItem> voteButton;
    /// What the vote button stands for.
    InteractionOffer::DecisionKey m_vote;
    QPointer<ItemMoveSelect> supportTool;
    QPointer<ItemMoveSelect> hateTool;
};

} // namespace Dravelin::NewScenariosClient
