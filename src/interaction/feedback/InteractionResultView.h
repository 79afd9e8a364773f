#pragma once

#include "engine/scene/Component.h"
#include "scenarios/client/InteractionClientController.h"

namespace Dravelin::NewScenariosClient {

/// Fills the classic results page after a game of a newer scenario.
class InteractionResultView : public Component {
    Q_OBJECT

public:
    /// Keeps the page of the result that the state carries.
    void Apply(const InteractionProjection& projection);
    void Refresh();
    void Clear();
};

} // namespace Dravelin::NewScenariosClient
