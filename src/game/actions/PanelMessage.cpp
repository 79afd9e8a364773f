#include "game/actions/PanelMessage.h"

namespace Dravelin {
namespace {
/// More characters than the panel can show. A body that has grown so long gives way to the next message.
constexpr qsizetype FullBody = 2000;
} // namespace

QML_COMPONENT(PanelMessage)

void PanelMessage::Bind(const QString& newHeader, const QString& newBody, double milliseconds) {
    if (m_closing.IsRunning()) {
        Publish(body, body.size() < FullBody ? QString(body + '\n' + newBody) : newBody);
    } else {
        Publish(header, newHeader);
        Publish(body, newBody);
        timeShow = milliseconds;
    }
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
    Publish(body, {});
}

void PanelMessage::ResetTextAndHide() {
    ResetText();
    hide(element());
}

} // namespace Dravelin
