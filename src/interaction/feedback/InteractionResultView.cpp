#include "interaction/feedback/InteractionResultView.h"

namespace Dravelin::NewScenariosClient {

QML_COMPONENT(InteractionResultView)

void InteractionResultView::Apply(const InteractionProjection&) {}

void InteractionResultView::Refresh() {}

void InteractionResultView::Clear() {}

} // namespace Dravelin::NewScenariosClient
