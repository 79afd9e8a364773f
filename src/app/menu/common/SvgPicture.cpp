#include "app/menu/common/SvgPicture.h"

#include "engine/scene/Component.h"

#include <QPainter>
#include <QQmlContext>
#include <QQmlFile>
#include <QSvgRenderer>

namespace Dravelin {

QML_TYPE(SvgPicture)

SvgPicture::SvgPicture(QQuickItem* parent) : PictureItem(parent) {
    connect(this, &SvgPicture::drawingChanged, this, &QQuickItem::polish);
    connect(this, &QQuickItem::widthChanged, this, &QQuickItem::polish);
    connect(this, &QQuickItem::heightChanged, this, &QQuickItem::polish);
    connect(this, &QQuickItem::visibleChanged, this, &QQuickItem::polish);
}

void SvgPicture::updatePolish() {
    if (!isVisible())
        return SetImage({});
    QImage picture((size() * m_density).toSize(), QImage::Format_ARGB32_Premultiplied);
    if (!picture.isNull()) {
        picture.fill(Qt::transparent);
        QPainter painter(&picture);
        QSvgRenderer(QQmlFile::urlToLocalFileOrQrc(qmlContext(this)->resolvedUrl(m_source))).render(&painter);
    }
    SetImage(picture);
}

} // namespace Dravelin
