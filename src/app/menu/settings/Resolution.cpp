#include "app/menu/settings/Resolution.h"

#include "engine/scene/Stage.h"
#include "settings/Dal.h"

#include <QDeadlineTimer>
#include <QGuiApplication>
#include <QQuickWindow>
#include <QScreen>
#include <QTimer>

namespace Dravelin {

namespace {
/// Below this the small texts cannot be read.
constexpr int LeastHeight = 720;

/// Under Wayland, a size that comes before the desktop has restored the window is lost, or ends the client.
constexpr std::chrono::milliseconds TimeToRestore{100};

/// Afterwards it is the player who moves the window to another display, and many desktops undo a resize meanwhile.
constexpr std::chrono::seconds TimeToOpen{5};

/// Room for a title bar. The true one is known only once the window is open, and the size must not change then.
/// Wayland does not tell what the desktop's panels take, nor does Qt where there are several displays.
int FrameHeight() {
    const bool isWayland = QGuiApplication::platformName().startsWith("wayland");
    return isWayland || QGuiApplication::screens().size() > 1 ? 80 : 48;
}
} // namespace

QSize ChosenResolution(QSize baseResolation, bool max) {
    const int height = baseResolation.height();
    const int chosen = max ? height : std::max(height * 70 / 100, std::min(height, LeastHeight));
    return QSize(baseResolation.width() * chosen / height, chosen).expandedTo({1, 1});
}

bool IsResolutionFull() {
    return Dal::GetResolationIndex() != 0 || !Dal::IsResolationChosen();
}

void ApplyStoredResolution() {
    QQuickWindow* window = Stage::Current().Window();
    const auto resize = [window] {
        const QSize room = window->screen()->availableSize() - QSize(0, FrameHeight());
        window->resize(ChosenResolution(Stage::DesignSize.scaled(room, Qt::KeepAspectRatio), IsResolutionFull()));
    };
    if (window->windowStates() == Qt::WindowNoState)
        return resize();
    window->showNormal();
    QTimer::singleShot(TimeToRestore, window, resize);
}

void ShrinkWhereItOpens() {
    QQuickWindow* window = Stage::Current().Window();
    const auto shrink = [window, opening = QDeadlineTimer(TimeToOpen)] {
        if (!opening.hasExpired() && window->height() > window->screen()->availableSize().height())
            ApplyStoredResolution();
    };
    QObject::connect(window, &QWindow::screenChanged, window, shrink, Qt::QueuedConnection);
}

} // namespace Dravelin
