#include "interaction/feedback/InteractionPresentationPlayer.h"

namespace Dravelin::NewScenariosClient {

QML_COMPONENT(InteractionPresentationPlayer)

void InteractionPresentationPlayer::Initialize(InteractionClientController&) {}

void InteractionPresentationPlayer::Apply(const InteractionProjection&, int) {}

void InteractionPresentationPlayer::Clear() {}

void InteractionPresentationPlayer::ResetTransientPresentation() {}

} // namespace Dravelin::NewScenariosClient
