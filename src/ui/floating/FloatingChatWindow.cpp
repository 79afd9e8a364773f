#include "ui/floating/FloatingChatWindow.h"

#include "engine/scene/Stage.h"
#include "ui/floating/DragSurface.h"

#include <cmath>

namespace Dravelin {

QML_COMPONENT(FloatingChatWindow)

namespace {

constexpr qreal LargestShare = 0.96;
constexpr qreal EdgeMargin = 8;
/// The window shrinks until this many of its units fit above the keyboard.
constexpr qreal LeastShownHeight = 420;

QQuickItem* FirstTextInput(QQuickItem* element) {
    if (element->inherits("QQuickTextInput") || element->inherits("QQuickTextEdit"))
        return element;
    for (QQuickItem* child : element->childItems()) {
        if (QQuickItem* found = FirstTextInput(child))
            return found;
    }
    return nullptr;
}

} // namespace

void FloatingChatWindow::Configure(QQuickItem* safeArea, const QString& identity, qreal width, qreal height,
                                   std::shared_ptr<IAiAgentPreferences> store) {
    safe = safeArea;
    key = "window." + identity + '.';
    widthRatio = width;
    heightRatio = height;
    preferences = store ? std::move(store) : DeviceUiPreferences::Shared();
    if (!frame)
        frame = element()->childItems().value(0);
    if (!frame)
        return;

    input = FirstTextInput(frame);
    preferred = {Stored("x", 0.5, 0, 1), Stored("y", 0.5, 0, 1)};
    requested = {Stored("width", Stage::DesignSize.width(), MinimumWidth, MaximumWidth),
                 Stored("height", Stage::DesignSize.height(), MinimumHeight, MaximumHeight)};
    AttachGrips();
    Apply();
    // The window makes room in the same frame. Otherwise the stage would raise it, and most of it out of sight.
    connect(&Stage::Current(), &Stage::keyboardHeightChanged, this, [this] { keyboard.Reset(); });
}

qreal FloatingChatWindow::Stored(const char* name, qreal fallback, qreal lowest, qreal highest) const {
    const qreal value = preferences->Read(key + name, float(fallback));
    return std::isfinite(value) ? std::clamp(value, lowest, highest) : fallback;
}

void FloatingChatWindow::AttachGrips() {
    m_resizeHandle = findElement(frame, "Resize window");
    if (!m_resizeHandle)
        m_resizeHandle = instantiate("Ui/floating/ResizeHandle", frame);

    for (QQuickItem* handle : {findElement(frame, "Connection"), m_resizeHandle.get()}) {
        if (auto* grip = ensureComponent<ChatWindowGrip>(handle)) {
            grip->Owner = this;
            grip->Resize = handle == m_resizeHandle;
        }
    }
}

bool FloatingChatWindow::IsTyping() const {
    return (input && input->hasActiveFocus()) || Stage::Current().KeyboardHeight() > 0;
}

void FloatingChatWindow::OnFrame() {
    if (!IsReady())
        return;
    keyboard.Tick(IsTyping());
    if (boundsOf(safe) != lastSafe || std::abs(keyboard.Pixels - lastKeyboard) > 1 ||
        keyboard.Visible != lastReportedKeyboard)
        Apply();
}

/// How far down the window may reach: to the margin, or to just above the keyboard.
qreal FloatingChatWindow::LowestEdge(qreal top) const {
    qreal bottom = safe->height() - top;
    if (keyboardVisible && keyboard.Pixels > 0) {
        const QQuickItem* screen = Stage::Current().DesignArea();
        const QPointF keyboardTop =
            safe->mapFromItem(screen, {screen->width() / 2, screen->height() - keyboard.Pixels});
        bottom = std::min(bottom, keyboardTop.y() - EdgeMargin);
    }
    return std::max(bottom, top + std::min(0.1 * safe->height(), 1.0));
}

void FloatingChatWindow::Apply() {
    if (!IsReady() || safe->size().isEmpty())
        return;
    const QSizeF area = safe->size();
    const bool sameWidth = std::abs(area.width() - normalSafe.width()) <= 1;
    const bool shrunkForKeyboard = IsTyping() && sameWidth && area.height() < 0.85 * normalSafe.height();
    keyboardVisible = keyboard.Visible || shrunkForKeyboard;
    if (scale <= 0 || !keyboardVisible || !sameWidth) {
        scale = std::max(0.001, std::min(area.width() * widthRatio / Stage::DesignSize.width(),
                                         area.height() * heightRatio / Stage::DesignSize.height()));
        normalSafe = area;
    }
    lastSafe = boundsOf(safe);
    lastKeyboard = keyboard.Pixels;
    lastReportedKeyboard = keyboard.Visible;

    const qreal top = std::min(0.05 * area.height(), EdgeMargin);
    const qreal bottom = LowestEdge(top);
    const qreal room = std::max(bottom - top, 1.0);
    const qreal shownScale = std::min(scale, room / LeastShownHeight);
    const QSizeF size = requested.boundedTo(QSizeF(LargestShare * area.width(), room) / shownScale);
    const QSizeF half = size * shownScale / 2;
    const qreal x = std::max(half.width(), std::min(area.width() * preferred.x(), area.width() - half.width()));
    const qreal y =
        std::min(bottom - half.height(), std::max(area.height() * (1 - preferred.y()), top + half.height()));

    element()->setPosition({x, y});
    frame->setSize(size);
    frame->setPosition({-size.width() / 2, -size.height() / 2});
    frame->setScale(shownScale);
    setShown(m_resizeHandle, !keyboardVisible);
    layOutNow(frame);
}

void FloatingChatWindow::Move(QPointF localDelta) {
    if (!IsReady())
        return;
    const QPointF centre = element()->position() + localDelta;
    preferred = {std::clamp(centre.x() / std::max(safe->width(), 1.0), 0.0, 1.0),
                 std::clamp(1 - centre.y() / std::max(safe->height(), 1.0), 0.0, 1.0)};
    Apply();
}

void FloatingChatWindow::ResizeBy(QPointF localDelta) {
    if (!IsReady() || keyboardVisible || scale <= 0)
        return;
    const QSizeF shown = frame->size();
    const QSizeF largest = (LargestShare * safe->size() / scale).boundedTo({MaximumWidth, MaximumHeight});
    requested = (shown + QSizeF(localDelta.x(), localDelta.y()) / scale)
                    .boundedTo(largest)
                    .expandedTo({MinimumWidth, MinimumHeight});
    // The centre follows by half the growth, so that the top left corner stays.
    const QSizeF shift = (requested - shown) * scale / 2;
    Move({shift.width(), shift.height()});
}

std::optional<QPointF> FloatingChatWindow::Point(QPointF scenePlace) const {
    return safe ? std::optional(safe->mapFromScene(scenePlace)) : std::nullopt;
}

void FloatingChatWindow::Save() {
    if (!preferences)
        return;
    try {
        preferences->Write(key + "x", float(preferred.x()));
        preferences->Write(key + "y", float(preferred.y()));
        preferences->Write(key + "width", float(requested.width()));
        preferences->Write(key + "height", float(requested.height()));
        preferences->Save();
    } catch (const std::exception& error) {
        Log::Warning("FloatingChat", "Save failed: " + ErrorTypeName(error));
    }
}

void ChatWindowGrip::OnCreated() {
    auto* surface = new DragSurface(element());
    connect(surface, &DragSurface::dragBegan, this, &ChatWindowGrip::Begin);
    connect(surface, &DragSurface::dragged, this, &ChatWindowGrip::Drag);
    connect(surface, &DragSurface::dragEnded, this, &ChatWindowGrip::End);
}

void ChatWindowGrip::Begin(QPointF pressedAt) {
    if (IsActive() && Owner && !(Resize && Owner->KeyboardVisible()))
        previous = Owner->Point(pressedAt);
}

void ChatWindowGrip::Drag(QPointF place) {
    const auto point = previous && Owner ? Owner->Point(place) : std::nullopt;
    if (!point)
        return;
    const QPointF delta = *point - *std::exchange(previous, point);
    Resize ? Owner->ResizeBy(delta) : Owner->Move(delta);
}

void ChatWindowGrip::End() {
    if (std::exchange(previous, std::nullopt) && Owner)
        Owner->Save();
}

} // namespace Dravelin
