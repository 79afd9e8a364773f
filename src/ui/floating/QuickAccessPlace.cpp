#include "ui/floating/QuickAccessPlace.h"

namespace Dravelin {

QML_COMPONENT(QuickAccessPlace)

const QQuickItem* QuickAccessPlace::Shown() {
    for (const QuickAccessPlace* place : Living<QuickAccessPlace>::All())
        if (isShown(place->element()))
            return place->element();
    return nullptr;
}

void QuickAccessPlace::SetTaken(bool isTaken) {
    s_isTaken = isTaken;
    for (QuickAccessPlace* place : Living<QuickAccessPlace>::All())
        place->Publish(place->isTaken, isTaken);
}

} // namespace Dravelin
