#include "services/legacy/CallKind.h"

#include "ui/Toast.h"

namespace Dravelin {

void Notice::Show() const {
    if (text && Toast::Instance)
        Toast::Instance->ShowToast(text, seconds, blocksTaps);
}

void Notice::Show(int number) const {
    if (text && Toast::Instance)
        Toast::Instance->ShowToast(QString(text).arg(number), seconds, blocksTaps);
}

} // namespace Dravelin
