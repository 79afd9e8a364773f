#pragma once

#include "engine/scene/Component.h"

#include <QEasingCurve>

namespace Dravelin {

/// Makes a tab bar of the buttons in its Row: what the row's width leaves over is shared among them, and the selected
/// one gets more of it.
class AutoHorizontalButtonSelector : public Component {
    Q_OBJECT
    SETTING(qreal, normalFlexibleWidth, 1)
    SETTING(qreal, selectedFlexibleWidth, 2.5)
    SETTING(qreal, tweenDuration, 0.25)
    SETTING(QEasingCurve, tweenCurve, QEasingCurve::InOutSine)
    SETTING(int, defaultIndex, 0)
    SETTING(QColor, normalColor, Qt::white)
    SETTING(QColor, selectedColor, QColor::fromRgbF(0.2f, 0.6f, 1))
    SETTING(QString, indicatorName, "SelectedImage")
    ELEMENT(scrollRect)
    SHOWN_VALUE(int, currentIndex, -1)

public:
    /// Collects the buttons again, after some were added or removed.
    Q_INVOKABLE void Refresh();
    Q_INVOKABLE void Select(int index, bool animated = true);

protected:
    void OnCreated() override;
    void OnHidden() override { ShareWidth(1); }

private:
    struct Tab {
        QPointer<QQuickItem> button;
        qreal flexibleWidth;
        qreal tweenStart;
    };

    Routine Tween();
    void ShareWidth(qreal progress);
    void CentreSelected();

    QList<Tab> m_tabs;
    /// Owns the click handlers of the collected buttons.
    std::unique_ptr<QObject> m_listener;
};

} // namespace Dravelin
