#include "ui/Toast.h"

#include "settings/UiPreferences.h"
#include "ui/text/InteractionText.h"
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
    setText(txt, InteractionText::FromRight(Shortened(message)));
    m_end.Stop();
    m_end = After(Seconds(timeInSec), [this] {
        setText(txt, {});
        hide(panel);
    });
}

void Toast::OnCreated() {
    setText(txt, {});
    connect(&DeviceUiPreferences::Events(), &DeviceUiPreferences::saveFailed, this,
            [this] { ShowToast("ذخیرهٔ تنظیمات نمایش انجام نشد."); });
}

} // namespace Dravelin
