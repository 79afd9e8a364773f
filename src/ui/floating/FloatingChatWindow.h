#pragma once

#include "engine/scene/Component.h"
#include "settings/UiPreferences.h"
#include "ui/floating/ChatKeyboardProbe.h"

namespace Dravelin {

/// Makes a chat panel a window that floats inside the safe area: moved by its header (the element named "Connection"),
/// resized by a grip, kept above the keyboard, and remembered by its identity. Its own element is a point directly
/// under the safe area, around which the frame is centred.
class FloatingChatWindow : public Component {
    Q_OBJECT
    /// Holds the content, in window units; the element's first child when not set.
    ELEMENT(frame)

public:
    static constexpr qreal MinimumWidth = 760;
    static constexpr qreal MaximumWidth = 16384;
    static constexpr qreal MinimumHeight = 600;
    static constexpr qreal MaximumHeight = 16384;

    /// A store that keeps nothing, for previews.
    class MemoryPreferences : public IAiAgentPreferences {
    public:
        float Read(const QString&, float fallback) override { return fallback; }
        void Write(const QString&, float) override {}
        void Save() override {}
    };

    /// `width` and `height` are the shares of the safe area that a window of the design size takes. Without a store
    /// the device's is used.
    void Configure(QQuickItem* safeArea, const QString& identity, qreal width, qreal height,
                   std::shared_ptr<IAiAgentPreferences> store = {});
    void Apply();
    /// Gesture steps, in the safe area's units.
    void Move(QPointF localDelta);
    void ResizeBy(QPointF localDelta);
    /// A place of the window in the safe area's units.
    std::optional<QPointF> Point(QPointF scenePlace) const;
    void Save();

    QQuickItem* Frame() const { return frame; }
    QQuickItem* SafeArea() const { return safe; }
    bool KeyboardVisible() const { return keyboardVisible; }

protected:
    void OnFrame() override;
    void OnHidden() override { keyboard.Dispose(); }

private:
    bool IsReady() const { return safe && frame; }
    bool IsTyping() const;
    qreal Stored(const char* name, qreal fallback, qreal lowest, qreal highest) const;
    void AttachGrips();
    qreal LowestEdge(qreal top) const;

    QPointer<QQuickItem> safe;
    QPointer<QQuickItem> input;
    QPointer<QQuickItem> m_resizeHandle;
    std::shared_ptr<IAiAgentPreferences> preferences;
    QString key;
    /// The wanted centre as shares of the safe area, from its left and from its bottom.
    QPointF preferred{0.5, 0.5};
    QSizeF requested{1080, 1920};
    /// The size of the safe area on which `scale` is based.
    QSizeF normalSafe;
    QRectF lastSafe;
    qreal scale = 0;
    qreal widthRatio = 0.88;
    qreal heightRatio = 0.78;
    qreal lastKeyboard = -1;
    bool keyboardVisible = false;
    bool lastReportedKeyboard = false;
    ChatKeyboardProbe keyboard;
};

/// Feeds the drags on its element to a floating window, which saves its geometry when one ends.
class ChatWindowGrip : public Component {
    Q_OBJECT

public:
    QPointer<FloatingChatWindow> Owner;
    bool Resize = false;

protected:
    void OnCreated() override;
    void OnHidden() override { End(); }

private:
    void Begin(QPointF pressedAt);
    void Drag(QPointF place);
    void End();

    /// The pointer's last place, while dragging.
    std::optional<QPointF> previous;
};

} // namespace Dravelin
