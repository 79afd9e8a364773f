#pragma once

#include "engine/scene/Component.h"
#include "scenarios/client/InteractionClientController.h"

namespace Dravelin::NewScenariosClient {

/// Plays what comes with a state once: sounds, lines, notices and inquiries.
class InteractionPresentationPlayer : public Component {
    Q_OBJECT

public:
    void Initialize(InteractionClientController& state);
    /// `elapsedMs` is how long the state had to wait: so much of its timed sequences is over.
    void Apply(const InteractionProjection& state, int elapsedMs);
    /// Ends all that plays or waits, and hides the messages.
    void Clear();
    void ResetTransientPresentation();

    /// The time of `Time` until which the end of the game is played; the results wait for it.
    double endingUntil = 0;
};

} // namespace Dravelin::NewScenariosClient
