#include "media/pictures/Placeholders.h"

#include "engine/scene/Component.h"

#include <QPainter>
#include <QSvgRenderer>

namespace Dravelin {

QML_SINGLETON_TYPE(Placeholders)

QImage Placeholders::Named(const QString& name) {
    static QHash<QString, QImage> drawn;
    QImage& picture = drawn[name];
    if (picture.isNull()) {
        QSvgRenderer drawing(":/qml/Dravelin/Media/pictures/placeholders/" + name + ".svg");
        picture = QImage(drawing.defaultSize(), QImage::Format_ARGB32_Premultiplied);
        picture.fill(Qt::transparent);
        QPainter painter(&picture);
        drawing.render(&painter);
    }
    return picture;
}

} // namespace Dravelin
