#include "kept/widgets/AutoHorizontalButtonSelector.h"

namespace Dravelin {

QML_COMPONENT(AutoHorizontalButtonSelector)

void AutoHorizontalButtonSelector::OnCreated() {
    Refresh();
    Select(defaultIndex, false);
    connect(element(), &QQuickItem::widthChanged, this, [this] { ShareWidth(1); });
}

void AutoHorizontalButtonSelector::Refresh() {
    m_tabs.clear();
    m_listener = std::make_unique<QObject>();
    for (QQuickItem* child : element()->childItems()) {
        if (!child->inherits("QQuickAbstractButton"))
            continue;
        onClick(child, m_listener.get(), [this, index = int(m_tabs.size())] { Select(index); });
        m_tabs.append({child, normalFlexibleWidth, normalFlexibleWidth});
    }
    ShareWidth(1);
}

void AutoHorizontalButtonSelector::Select(int index, bool animated) {
    if (index < 0 || index >= m_tabs.size())
        return;
    Publish(currentIndex, index);
    for (int i = 0; i < m_tabs.size(); ++i) {
        Tab& tab = m_tabs[i];
        tab.tweenStart = tab.flexibleWidth;
        setShown(findElement(tab.button, indicatorName), i == index);
        setColour(valueOf(tab.button, "background").value<QQuickItem*>(), i == index ? selectedColor : normalColor);
    }
    StopAllRoutines();
    if (animated && IsActive()) {
        StartRoutine(Tween());
    } else {
        ShareWidth(1);
        CentreSelected();
    }
}

Routine AutoHorizontalButtonSelector::Tween() {
    for (qreal elapsed = 0; elapsed < tweenDuration; elapsed += Time::UnscaledDelta()) {
        ShareWidth(tweenCurve.valueForProgress(elapsed / tweenDuration));
        co_await NextFrame();
        CentreSelected();
    }
    ShareWidth(1);
    CentreSelected();
}

void AutoHorizontalButtonSelector::ShareWidth(qreal progress) {
    if (!element())
        return;
    qreal spare = element()->width() - element()->property("spacing").toReal() * (m_tabs.size() - 1);
    qreal shares = 0;
    for (int i = 0; i < m_tabs.size(); ++i) {
        Tab& tab = m_tabs[i];
        const qreal target = i == currentIndex ? selectedFlexibleWidth : normalFlexibleWidth;
        tab.flexibleWidth = tab.button ? std::lerp(tab.tweenStart, target, progress) : 0;
        shares += tab.flexibleWidth;
        spare -= tab.button ? tab.button->implicitWidth() : 0;
    }
    const qreal share = shares > 0 ? std::max(spare, 0.0) / shares : 0;
    for (const Tab& tab : std::as_const(m_tabs)) {
        if (tab.button)
            tab.button->setWidth(tab.button->implicitWidth() + share * tab.flexibleWidth);
    }
    layOutNow(element());
}

void AutoHorizontalButtonSelector::CentreSelected() {
    const QQuickItem* button = m_tabs.value(currentIndex).button;
    const auto* content = valueOf(scrollRect, "contentItem").value<QQuickItem*>();
    if (!button || !content)
        return;
    const qreal centre = button->mapToItem(content, button->boundingRect().center()).x();
    const qreal range = std::max(content->width() - scrollRect->width(), 0.0);
    setValue(scrollRect, "contentX", std::clamp(centre - scrollRect->width() / 2, 0.0, range));
}

} // namespace Dravelin
