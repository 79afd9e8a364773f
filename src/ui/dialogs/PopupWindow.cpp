#include "ui/dialogs/PopupWindow.h"

namespace Dravelin {

QML_COMPONENT(PopupWindow)

} // namespace Dravelin
