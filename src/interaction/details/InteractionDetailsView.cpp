#include "interaction/details/InteractionDetailsView.h"

namespace Dravelin::NewScenariosClient {

QML_COMPONENT(InteractionDetailsView)

void InteractionDetailsView::Initialize(InteractionClientController&) {}

void InteractionDetailsView::Clear() {}

} // namespace Dravelin::NewScenariosClient
