#pragma once

#include <QColor>
#include <QImage>
#include <QQuickPaintedItem>

namespace Dravelin {

/// A tinted picture, or without one a disc, of which only a sector shows, beginning at the bottom.
class RadialFill : public QQuickPaintedItem {
    Q_OBJECT
    Q_PROPERTY(QImage image MEMBER m_image NOTIFY changed)
    Q_PROPERTY(QColor color MEMBER m_colour NOTIFY changed)
    Q_PROPERTY(qreal fillAmount MEMBER m_fillAmount NOTIFY changed)
    Q_PROPERTY(bool clockwise MEMBER m_clockwise NOTIFY changed)

public:
    explicit RadialFill(QQuickItem* parent = nullptr);
    void paint(QPainter* painter) override;

signals:
    void changed();

private:
    QImage m_image;
    QColor m_colour = Qt::white;
    qreal m_fillAmount = 1;
    bool m_clockwise = true;
};

} // namespace Dravelin
