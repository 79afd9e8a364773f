#include "game/actions/PanelMessage.h"

#include "game/board/GameLink.h"
#include "ui/lists/NewestRows.h"

namespace Dravelin {

QML_COMPONENT(PanelMessage)

void PanelMessage::OnCreated() {
    rows->DrawRow = [this](QQuickItem* row, int index) { setRichText(row, bodies[index]); };
}

void PanelMessage::Bind(const QString& newHeader, const QString& newBody, double milliseconds) {
    if (!m_closing.IsRunning() || GameLink::IsOnSharedKernel()) {
        ResetText();
        Publish(header, newHeader);
        timeShow = milliseconds;
    }
    AppendNewest(bodies, newBody, MostMessages, *rows);
    emit published();
    Publish(hasHeader, !newHeader.isEmpty());
    show(element());
    if (milliseconds > 0)
        waitForCloseInUpdate();
}

void PanelMessage::waitForCloseInUpdate() {
    m_closing.Stop();
    m_closing = After(Seconds(timeShow / 1000), [this] { ResetTextAndHide(); });
}

void PanelMessage::ResetText() {
    m_closing.Stop();
    Publish(bodies, {});
    rows->Reset(0);
}

void PanelMessage::ResetTextAndHide() {
    ResetText();
    hide(element());
}

} // namespace Dravelin
