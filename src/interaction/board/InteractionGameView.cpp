#include "interaction/board/InteractionGameView.h"

namespace Dravelin::NewScenariosClient {

QML_COMPONENT(InteractionGameView)

void InteractionGameView::SetMicrophonePermission(bool) {}

void InteractionGameView::Initialize(InteractionClientController&) {}

void InteractionGameView::ResetScene() {}

void InteractionGameView::Apply(const InteractionProjection&) {}

void InteractionGameView::ResetTransientSelection() {}

void InteractionGameView::RefreshControls() {}

void InteractionGameView::ShowRole(int, int, bool) {}

void InteractionGameView::Disconnected() {}

void InteractionGameView::Clear() {}

} // namespace Dravelin::NewScenariosClient
