#pragma once

#include "engine/scene/Component.h"
#include "settings/UiPreferences.h"
#include "ui/floating/DragSurface.h"

namespace Dravelin {

/// The quick-access button: it floats wherever the player drags it, and a tap lets four menu items fly out of it. Until
/// the first drag it stays where the scene put it, or on the QuickAccessPlace of a page that has one.
/// It is declared in the button's element, which also holds `menuRoot` with the items at their open places.
class AiAgentController : public Component {
    Q_OBJECT
    ELEMENT(safeArea)
    ELEMENT(menuRoot)
    ELEMENT(mainGroup)
    ELEMENT(menuGroup)
    ELEMENT(mainImage)
    ELEMENTS(menuItems)
    ELEMENT(opacitySlider)
    SETTING(qreal, animationDuration, 0.2)

public:
    static constexpr float DefaultIdleOpacity = 150.f / 255;
    static constexpr auto OpacityKey = "Zentar.AiAgent.Opacity.v1";
    static constexpr auto PositionXKey = "Zentar.AiAgent.PositionX.v1";
    static constexpr auto PositionYKey = "Zentar.AiAgent.PositionY.v1";

    std::shared_ptr<IAiAgentPreferences> preferences = std::make_shared<AiAgentPreferences>();

    bool IsOpen() const { return open; }
    qreal IdleOpacity() const { return idleOpacity; }

    Q_INVOKABLE void SetOpen(bool value);
    Q_INVOKABLE void CloseImmediately();
    /// Tints towards red by 0..1 and swells by 1..1.1; (0, 1) removes both.
    Q_INVOKABLE void SetNotificationVisual(qreal red, qreal scale);
    void FlushPreferences();
    void SaveInterruptedGesture();

protected:
    void OnShown() override;
    void OnLateFrame() override;
    void OnHidden() override;
    void OnPaused(bool paused) override;
    void OnQuitting() override { SaveInterruptedGesture(); }
    void OnDestroyed() override { FlushPreferences(); }

private:
    struct MenuItem {
        QPointer<QQuickItem> element;
        QPointF openPosition;
        QPointF closedPosition;
    };

    bool Initialize();
    void MeasureMenu();
    void ReadPreferences();
    void ListenToGestures();
    void OnOpacityChanged();

    QPointF Centre() const { return element()->position() + element()->boundingRect().center(); }
    QPointF PreferredCentre() const;
    QRectF AllowedArea() const;
    /// Puts the button's centre as near to a place as its extent allows.
    void ClampPosition(QPointF centre);
    /// During a drag the button stays under the finger.
    void RestorePreferred() { ClampPosition(m_surface->IsDragging() ? Centre() : PreferredCentre()); }
    void ApplyVisuals();

    QPointer<DragSurface> m_surface;
    QList<MenuItem> m_items;
    /// The unscaled button with its open menu, around the button's centre.
    QRectF m_expandedExtent;
    QColor notificationBaseColor;
    qreal notificationScale = 1;
    qreal authoredScale = 1;
    /// The wanted centre as shares of `allowed`, from its left and from its bottom.
    QPointF preferred;
    /// Whether the player has dragged it there.
    bool m_isPlaced = false;
    QPointF m_authored;
    /// Where the button was wanted last. A page's place may have gone with its page since.
    QPointF m_wanted;
    QPointF dragOffset;
    QRectF allowed;
    bool initialized = false;
    bool m_complained = false;
    bool open = false;
    bool dirtyOpacity = false;
    bool dirtyPosition = false;
    qreal idleOpacity = DefaultIdleOpacity;
    qreal progress = 0;
    qreal saveDelay = 0;
};

} // namespace Dravelin
