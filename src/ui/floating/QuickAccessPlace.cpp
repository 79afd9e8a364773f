#include "ui/floating/QuickAccessPlace.h"

#include "engine/scene/Component.h"
#include "engine/scene/Elements.h"

namespace Dravelin {

QML_TYPE(QuickAccessPlace)

const QQuickItem* QuickAccessPlace::Shown() {
    const auto places = Living<QuickAccessPlace>::All();
    const auto shown = std::ranges::find_if(places, isShown);
    return shown == places.end() ? nullptr : *shown;
}

void QuickAccessPlace::SetTaken(bool isTaken) {
    s_isTaken = isTaken;
    for (QuickAccessPlace* place : Living<QuickAccessPlace>::All())
        emit place->taken();
}

} // namespace Dravelin
