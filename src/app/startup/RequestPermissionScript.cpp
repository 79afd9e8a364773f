#include "app/startup/RequestPermissionScript.h"

#include "engine/platform/Platform.h"
#include "ui/Toast.h"

namespace Dravelin {

QML_COMPONENT(RequestPermissionScript)

namespace {

Action Notice(const QString& outcome, const QString& text) {
    return [outcome, text] {
        Log::Info("Permission", "Microphone " + outcome);
        Toast::Show(text);
    };
}

} // namespace

bool RequestPermissionScript::CheckMicPermision() {
    return Platform::Current().permissions->HasMicrophone();
}

void RequestPermissionScript::GetMicPermision() {
    GetMicPermision({
        .granted = Notice("granted", "دسترسی میکروفن فعال شد!"),
        .denied = Notice("denied", "دسترسی میکروفن داده نشد!"),
        .deniedAndDontAskAgain = Notice("denied for good", "شما دسترسی ندادید و درخواست را برای همیشه محدود کردید!"),
    });
}

void RequestPermissionScript::GetMicPermision(const PermissionCallbacks& callbacks) {
    if (CheckMicPermision()) {
        Toast::Show("دسترسی میکروفن فعال است!");
        return;
    }
    Platform::Current().permissions->RequestMicrophone([callbacks](PermissionAnswer answer) {
        const Action& callback = answer == PermissionAnswer::Granted  ? callbacks.granted
                                 : answer == PermissionAnswer::Denied ? callbacks.denied
                                                                      : callbacks.deniedAndDontAskAgain;
        if (callback)
            callback();
    });
}

void RequestPermissionScript::EnableMicPermission() {
    GetMicPermision({.granted = Notice("granted", "مجوز میکروفن داده شد.")});
}

} // namespace Dravelin
