#include "engine/BackHandler.h"

namespace Dravelin {

QML_COMPONENT(BackHandler)

namespace {
QList<BackHandler*> listening;
}

bool BackHandler::Press() {
    BackHandler* front = nullptr;
    for (BackHandler* handler : std::as_const(listening))
        if (!front || !isInFrontOf(front->element(), handler->element()))
            front = handler;
    if (front)
        RunGuarded("back", [front] { emit front->back(); });
    return front;
}

void BackHandler::OnShown() {
    listening += this;
}

void BackHandler::OnHidden() {
    listening.removeOne(this);
}

} // namespace Dravelin
