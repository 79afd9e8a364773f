#pragma once

#include <QColor>
#include <QQuickPaintedItem>

namespace Dravelin {

/// Small line drawings strewn over a chat window's ground.
class UlmarChatWallpaper : public QQuickPaintedItem {
    Q_OBJECT
    Q_PROPERTY(QColor color MEMBER m_colour NOTIFY colorChanged)

public:
    explicit UlmarChatWallpaper(QQuickItem* parent = nullptr);
    void paint(QPainter* painter) override;

signals:
    void colorChanged();

private:
    QColor m_colour = Qt::white;
};

} // namespace Dravelin
