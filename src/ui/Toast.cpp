#include "ui/Toast.h"

#include "settings/UiPreferences.h"
#include "ui/text/TextChunks.h"

namespace Dravelin {

QML_COMPONENT(Toast)

void Toast::Show(const QString& message, float timeInSec) {
    if (Instance)
        Instance->ShowToast(message, timeInSec, false);
}

void Toast::ShowToast(const QString& message, float timeInSec, bool DisableClick) {
    Publish(blocksTaps, DisableClick);
    show(panel);
    setText(txt, TextChunks(message).first());
    // Whoever tells of a failure may yet show a button to try again.
    After(EndOfFrame(), [this] { MakeWay(); });
    After(Seconds(timeInSec), [this] {
        setText(txt, {});
        hide(panel);
    });
}

void Toast::MakeWay() {
    if (!bubble)
        return;
    const qreal halfHeight = bubble->height() / 2;
    const QPointF lowest(allowed.center().x(), allowed.bottom() - halfHeight);
    Publish(bottom, m_clearPlace.CentreFor(bubble, lowest, allowed).y() + halfHeight);
}

void Toast::OnCreated() {
    setText(txt, {});
    connect(&DeviceUiPreferences::Events(), &DeviceUiPreferences::saveFailed, this,
            [this] { ShowToast("ذخیرهٔ تنظیمات نمایش انجام نشد."); });
}

} // namespace Dravelin
