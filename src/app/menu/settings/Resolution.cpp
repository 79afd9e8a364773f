#include "app/menu/settings/Resolution.h"

#include "engine/scene/Stage.h"
#include "settings/Dal.h"

#include <QQuickWindow>
#include <QScreen>

namespace Dravelin {

QSize ChosenResolution(QSize baseResolation, bool max) {
    const int percent = max ? 100 : 70;
    return QSize(baseResolation.width() * percent / 100, baseResolation.height() * percent / 100).expandedTo({1, 1});
}

void ApplyStoredResolution() {
    QQuickWindow* window = Stage::Current().Window();
    const QSize room = window->screen()->availableSize().shrunkBy(window->frameMargins());
    window->resize(
        ChosenResolution(Stage::DesignSize.scaled(room, Qt::KeepAspectRatio), Dal::GetResolationIndex() != 0));
}

} // namespace Dravelin
