#include "app/menu/settings/Resolution.h"

#include "engine/scene/Stage.h"
#include "settings/Dal.h"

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

/// Room for a title bar. The true one is known only once the window is open, and the size must not change then.
/// Wayland does not tell what the desktop's panels take, either.
int FrameHeight() {
    return QGuiApplication::platformName().startsWith("wayland") ? 80 : 48;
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

} // namespace Dravelin
