#include "interaction/feedback/InteractionMessageView.h"

namespace Dravelin::NewScenariosClient {

QML_COMPONENT(InteractionMessageView)

void InteractionMessageView::Show(const QString& newHeader, const QString& newBody, int durationMs) {
    m_end.Stop();
    if (!isShown(element()->parentItem()))
        return;
    Publish(header, newHeader);
    Publish(body, newBody);
    if (const QQuickItem* front = element()->parentItem()->childItems().last(); front != element())
        element()->stackAfter(front);
    show(element());
    if (durationMs > 0)
        m_end = After(RealSeconds(durationMs / 1000.0), [this] { Hide(); });
}

} // namespace Dravelin::NewScenariosClient
