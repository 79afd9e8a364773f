#include "ui/Toast.h"

#include "settings/UiPreferences.h"
#include "ui/text/TextChunks.h"

namespace Dravelin {

QML_COMPONENT(Toast)

void Toast::Show(const QString& message, float timeInSec) {
    // At the end of the scene the panel goes first.
    if (Instance && Instance->panel)
        Instance->ShowToast(message, timeInSec, false);
}

void Toast::ShowToast(const QString& message, float timeInSec, bool DisableClick) {
    Publish(blocksTaps, DisableClick);
    show(panel);
    setText(txt, Shortened(message));
    StartRoutine(KeepClear());
    m_end.Stop();
    m_end = After(Seconds(timeInSec), [this] {
        setText(txt, {});
        hide(panel);
    });
}

/// The page that tells of a failure may take a moment longer to show its button for another try.
Routine Toast::KeepClear() {
    constexpr int looks = 10;
    co_await EndOfFrame();
    for (int look = 0; look < looks; ++look) {
        MakeWay();
        co_await Seconds(0.1);
    }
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
