#pragma once

#include "engine/scene/Component.h"
#include "scenarios/client/InteractionClientController.h"

namespace Dravelin::NewScenariosClient {

/// The button and panel of the game's details and journal.
class InteractionDetailsView : public Component {
    Q_OBJECT

public:
    void Initialize(InteractionClientController& state);
    void Clear();
};

} // namespace Dravelin::NewScenariosClient
