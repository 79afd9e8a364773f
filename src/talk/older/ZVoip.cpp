#include "talk/older/ZVoip.h"

namespace Dravelin {

QML_COMPONENT(ZVoip)

} // namespace Dravelin
