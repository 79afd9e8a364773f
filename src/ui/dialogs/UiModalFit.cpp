#include "ui/dialogs/UiModalFit.h"

namespace Dravelin {

QML_COMPONENT(UiModalFit)

void UiModalFit::Fit() {
    if (!Panel || Panel->size().isEmpty())
        return;
    const QSizeF room = element()->size().shrunkBy({12, 12, 12, 12}).expandedTo({1, 1});
    Panel->setScale(std::min({1.0, room.width() / Panel->width(), room.height() / Panel->height()}));
}

} // namespace Dravelin
