#pragma once

#include <QColor>
#include <QQuickPaintedItem>

namespace Dravelin {

/// One of the chat windows' own icons, drawn in one colour and stretched over the item.
class UlmarChatIcon : public QQuickPaintedItem {
    Q_OBJECT
    Q_PROPERTY(UlmarChatIconKind kind MEMBER m_kind NOTIFY changed)
    Q_PROPERTY(QColor color MEMBER m_colour NOTIFY changed)

public:
    enum UlmarChatIconKind { Send, Moon, Sun, Check, DoubleCheck, Error, Menu, Close, Power, Face };
    Q_ENUM(UlmarChatIconKind)

    explicit UlmarChatIcon(QQuickItem* parent = nullptr);
    void paint(QPainter* painter) override;

signals:
    void changed();

private:
    UlmarChatIconKind m_kind = Send;
    QColor m_colour = Qt::white;
};

} // namespace Dravelin
