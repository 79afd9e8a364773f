#include "kept/widgets/Markers.h"

namespace Dravelin {

QML_COMPONENT(TextBinder)
QML_COMPONENT(Rotator)
QML_COMPONENT(PanelNotEss)
QML_COMPONENT(UiScrolMovToAnotherScrole)

} // namespace Dravelin
