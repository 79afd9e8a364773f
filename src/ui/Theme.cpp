#include "ui/Theme.h"

#include "engine/scene/Component.h"

namespace Dravelin {

QML_SINGLETON_TYPE(Theme)

} // namespace Dravelin
