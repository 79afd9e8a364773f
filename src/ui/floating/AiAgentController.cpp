#include "ui/floating/AiAgentController.h"

#include "engine/scene/Stage.h"
#include "ui/floating/QuickAccessPlace.h"
#include "ui/layout/Easing.h"

#include <cmath>

namespace Dravelin {

QML_COMPONENT(AiAgentController)

namespace {

constexpr int MenuItemCount = 4;
constexpr qreal OpacitySaveSeconds = 0.25;

qreal Clamp01(qreal value) {
    return std::clamp(value, 0.0, 1.0);
}

} // namespace

bool AiAgentController::Initialize() {
    if (initialized)
        return true;
    if (!element()->parentItem() || !safeArea || !menuRoot || !mainGroup || !menuGroup || !mainImage ||
        !opacitySlider || menuItems.size() != MenuItemCount || menuItems.contains(nullptr)) {
        if (!std::exchange(m_complained, true))
            Log::Error("Ui", "AiAgent references are incomplete.");
        return false;
    }
    authoredScale = element()->scale();
    notificationBaseColor = valueOf(mainImage, "color").value<QColor>();
    notificationBaseColor.setAlpha(255);
    setColour(mainImage, notificationBaseColor);
    MeasureMenu();
    ReadPreferences();
    ListenToGestures();
    initialized = true;
    CloseImmediately();
    return true;
}

void AiAgentController::MeasureMenu() {
    const QPointF centre = element()->boundingRect().center();
    const QPointF centreInMenu = menuRoot->mapFromItem(element(), centre);
    QRectF extent = element()->boundingRect();
    for (QQuickItem* item : std::as_const(menuItems)) {
        const QPointF itemCentre = item->mapToItem(menuRoot, item->boundingRect().center());
        m_items.append({item, item->position(), item->position() + centreInMenu - itemCentre});
        extent |= item->mapRectToItem(element(), item->boundingRect());
    }
    m_expandedExtent = extent.translated(-centre);
    // Behind the button and its drag surface.
    menuRoot->setZ(-2);
}

void AiAgentController::ReadPreferences() {
    const float opacity = preferences->Read(OpacityKey, DefaultIdleOpacity);
    idleOpacity = std::isnan(opacity) ? DefaultIdleOpacity : Clamp01(opacity);
    setNumber(opacitySlider,
              std::lerp(valueOf(opacitySlider, "from").toReal(), valueOf(opacitySlider, "to").toReal(), idleOpacity));

    m_authored = Centre();
    const float x = preferences->Read(PositionXKey, NAN);
    const float y = preferences->Read(PositionYKey, NAN);
    m_isPlaced = !std::isnan(x) && !std::isnan(y);
    if (m_isPlaced)
        preferred = {Clamp01(x), Clamp01(y)};
}

void AiAgentController::ListenToGestures() {
    addHandler(opacitySlider, "moved", this, [this] { OnOpacityChanged(); });

    m_surface = new DragSurface(element());
    connect(m_surface, &DragSurface::tapped, this, [this] { SetOpen(!open); });
    connect(m_surface, &DragSurface::dragBegan, this, [this](QPointF pressedAt) {
        dragOffset = Centre() - element()->parentItem()->mapFromScene(pressedAt);
        m_isPlaced = true;
        QuickAccessPlace::SetTaken(false);
    });
    connect(m_surface, &DragSurface::dragged, this, [this](QPointF place) {
        allowed = AllowedArea();
        ClampPosition(element()->parentItem()->mapFromScene(place) + dragOffset);
        const QPointF fromCorner = Centre() - allowed.bottomLeft();
        preferred = {Clamp01(fromCorner.x() / allowed.width()), Clamp01(-fromCorner.y() / allowed.height())};
    });
    connect(m_surface, &DragSurface::dragEnded, this, [this] {
        dirtyPosition = true;
        RunGuarded("AiAgentController", [this] { FlushPreferences(); });
    });
}

void AiAgentController::OnOpacityChanged() {
    idleOpacity = valueOf(opacitySlider, "position").toReal();
    dirtyOpacity = true;
    saveDelay = OpacitySaveSeconds;
    ApplyVisuals();
}

void AiAgentController::OnShown() {
    if (Initialize())
        CloseImmediately();
}

void AiAgentController::OnHidden() {
    SaveInterruptedGesture();
    CloseImmediately();
}

void AiAgentController::OnPaused(bool paused) {
    if (paused)
        OnHidden();
}

void AiAgentController::OnLateFrame() {
    if (!Initialize())
        return;
    const QRectF before = std::exchange(allowed, AllowedArea());
    const QPointF wanted = PreferredCentre();
    if (std::exchange(m_wanted, wanted) != wanted || allowed != before)
        RestorePreferred();

    const qreal step = Time::UnscaledDelta() / std::max(animationDuration, 0.05);
    if (const qreal next = Clamp01(progress + (open ? step : -step)); next != progress) {
        progress = next;
        ApplyVisuals();
        if (progress == 0)
            RestorePreferred();
    }

    if (dirtyOpacity || dirtyPosition) {
        saveDelay -= Time::UnscaledDelta();
        if (saveDelay <= 0)
            FlushPreferences();
    }
}

void AiAgentController::SetOpen(bool value) {
    if (!Initialize() || open == value)
        return;
    open = value;
    if (open)
        RestorePreferred();
    ApplyVisuals();
}

void AiAgentController::CloseImmediately() {
    if (!m_surface || !element() || !element()->parentItem())
        return;
    open = false;
    progress = 0;
    m_surface->Abandon();
    allowed = AllowedArea();
    RestorePreferred();
    ApplyVisuals();
    QuickAccessPlace::SetTaken(IsActive() && !m_isPlaced);
}

void AiAgentController::SetNotificationVisual(qreal red, qreal scale) {
    if (!Initialize())
        return;
    const auto blend = [&](float from, float to) { return std::lerp(from, to, float(Clamp01(red))); };
    const QColor& base = notificationBaseColor;
    setColour(mainImage,
              QColor::fromRgbF(blend(base.redF(), 1), blend(base.greenF(), 0.16f), blend(base.blueF(), 0.2f)));

    scale = std::clamp(scale, 1.0, 1.1);
    if (!qFuzzyCompare(float(scale), float(notificationScale))) {
        notificationScale = scale;
        RestorePreferred();
    }
}

void AiAgentController::FlushPreferences() {
    const bool opacity = std::exchange(dirtyOpacity, false);
    const bool position = std::exchange(dirtyPosition, false);
    if (opacity)
        preferences->Write(OpacityKey, float(idleOpacity));
    if (position) {
        preferences->Write(PositionXKey, float(preferred.x()));
        preferences->Write(PositionYKey, float(preferred.y()));
    }
    if (opacity || position)
        preferences->Save();
}

void AiAgentController::SaveInterruptedGesture() {
    dirtyPosition |= m_surface && m_surface->IsDragging();
    FlushPreferences();
}

QRectF AiAgentController::AllowedArea() const {
    const auto boxOf = [&](const QQuickItem* area) {
        return area->mapRectToItem(element()->parentItem(), area->boundingRect());
    };
    QRectF area = boxOf(Stage::Current().SafeArea());
    if (safeArea)
        area &= boxOf(safeArea);
    return {area.topLeft(), area.size().expandedTo({1, 1})};
}

void AiAgentController::ClampPosition(QPointF centre) {
    const QRectF button = element()->boundingRect();
    const QRectF extent = open || progress > 0 ? m_expandedExtent : button.translated(-button.center());
    const qreal scale = std::min({notificationScale * authoredScale, allowed.width() / std::max(extent.width(), 1.0),
                                  allowed.height() / std::max(extent.height(), 1.0)});
    const QPointF lowest = allowed.topLeft() - scale * extent.topLeft();
    const QPointF highest = allowed.bottomRight() - scale * extent.bottomRight();
    centre = {std::max(lowest.x(), std::min(centre.x(), highest.x())),
              std::max(lowest.y(), std::min(centre.y(), highest.y()))};
    element()->setScale(scale);
    element()->setPosition(centre - button.center());
}

QPointF AiAgentController::PreferredCentre() const {
    if (m_isPlaced)
        return allowed.bottomLeft() + QPointF(preferred.x() * allowed.width(), -preferred.y() * allowed.height());
    const QQuickItem* place = QuickAccessPlace::Shown();
    return place ? place->mapToItem(element()->parentItem(), place->boundingRect().center()) : m_authored;
}

void AiAgentController::ApplyVisuals() {
    const qreal eased = SmoothStep(progress);
    setOpacity(mainGroup, std::lerp(idleOpacity, 1.0, eased));
    setOpacity(menuGroup, eased);
    setInteractable(menuGroup, open && progress == 1);
    setShown(menuRoot, open || progress > 0);
    for (const MenuItem& item : std::as_const(m_items)) {
        if (item.element)
            item.element->setPosition(item.closedPosition + (item.openPosition - item.closedPosition) * eased);
    }
}

} // namespace Dravelin
