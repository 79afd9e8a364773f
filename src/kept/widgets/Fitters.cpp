#include "kept/widgets/Fitters.h"

#include "engine/scene/Stage.h"

namespace Dravelin {

QML_COMPONENT(SafeAreaFitter)
QML_COMPONENT(SetFullScreenSizeUI)
QML_COMPONENT(HeigthFitter)
QML_COMPONENT(ElementSizeSetByDumy)

void SafeAreaFitter::Fit() {
    const QQuickItem* parent = element()->parentItem();
    const QSizeF screen = Stage::Current().DesignArea()->size();
    if (!parent || screen.isEmpty())
        return;
    const QRectF place = QTransform::fromScale(parent->width() / screen.width(), parent->height() / screen.height())
                             .mapRect(boundsOf(Stage::Current().SafeArea()));
    element()->setPosition(place.topLeft());
    element()->setSize(place.size());
}

void SetFullScreenSizeUI::OnStarted() {
    if (Stage::Current().DesignArea()->isAncestorOf(element()))
        m_canvas = Stage::Current().DesignArea();
    else
        Log::Error("Ui", "Canvas not found! Make sure the panel is a child of a Canvas.");
}

void SetFullScreenSizeUI::OnFrame() {
    if (!m_canvas || m_canvas->size() == m_canvasSize)
        return;
    m_canvasSize = m_canvas->size();
    const QSizeF spare = element()->parentItem()->size() - m_canvasSize;
    element()->setSize(m_canvasSize);
    element()->setPosition({spare.width() / 2, spare.height() / 2});
    if (NeedToRefreshLayoutGroup)
        layOutNow(layoutGroupUpdate);
}

void HeigthFitter::OnShown() {
    After(EndOfFrame(), [this] {
        (rect ? rect.get() : element())->setHeight((layoutGroup ? layoutGroup.get() : element())->implicitHeight());
    });
}

void ElementSizeSetByDumy::OnShown() {
    After(EndOfFrame(), [this] {
        if (!dummyTop || !dummybottom || !target)
            return;
        constexpr qreal clearance = 50;
        const auto level = [&](const QQuickItem* marker) {
            return marker->mapToItem(target->parentItem(), marker->boundingRect().center()).y();
        };
        target->setHeight(std::max(std::abs(level(dummybottom) - level(dummyTop)) - clearance, 0.0));
    });
}

} // namespace Dravelin
