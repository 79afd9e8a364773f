#include "ui/Toast.h"

#include "settings/UiPreferences.h"
#include "ui/text/InteractionText.h"

namespace Dravelin {

QML_COMPONENT(Toast)

void Toast::Show(const QString& message, float timeInSec) {
    if (Instance)
        Instance->ShowToast(message, timeInSec, false);
}

void Toast::ShowToast(const QString& message, float timeInSec, bool DisableClick) {
    Publish(blocksTaps, DisableClick);
    show(panel);
    setText(txt, message.left(InteractionText::MaximumInputLength));
    After(Seconds(timeInSec), [this] {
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
