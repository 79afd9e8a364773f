#include "ui/Browser.h"

#include "engine/platform/Platform.h"
#include "ui/Toast.h"

namespace Dravelin {

void OpenInBrowser(const QUrl& address) {
    if (!Platform::Current().outside->Open(address))
        Toast::Show("بازکردن پیوند انجام نشد.");
}

} // namespace Dravelin
