#pragma once

#include "engine/scene/Component.h"
#include "scenarios/client/InteractionClientController.h"

namespace Dravelin::NewScenariosClient {

/// Shows the state of the game on the classic board.
class InteractionGameView : public Component {
    Q_OBJECT

public:
    /// The microphone buttons during a game. A microphone that is no longer allowed closes.
    static void SetMicrophonePermission(bool allowed);

    void Initialize(InteractionClientController& source);
    /// Forgets all of the last game.
    void ResetScene();
    void Apply(const InteractionProjection& projection);
    /// Forgets whose turn was marked last.
    void ResetTransientSelection();
    /// Lets the classic buttons follow what is offered at present.
    void RefreshControls();
    void ShowRole(int seat, int role, bool visible);
    void Disconnected();
    void Clear();
};

} // namespace Dravelin::NewScenariosClient
