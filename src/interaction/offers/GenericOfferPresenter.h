#pragma once

#include "engine/scene/Component.h"
#include "scenarios/client/InteractionClientController.h"

namespace Dravelin::NewScenariosClient {

/// Shows what the room offers to the player, and takes the player's decision. The offers of the classic buttons
/// (`IsFixedOffer`) get no button of their own.
class GenericOfferPresenter : public Component {
    Q_OBJECT

public:
    void Initialize(InteractionClientController& state);
    void Refresh();
    /// Opens the decision about an offer. False when it cannot be made.
    bool Activate(const QString& offerId, std::optional<int> initialTarget);
    /// Closes what is open, and sends nothing.
    void ClearLocalInput();

signals:
    void SubmissionRejected(const QString& code);
};

} // namespace Dravelin::NewScenariosClient
