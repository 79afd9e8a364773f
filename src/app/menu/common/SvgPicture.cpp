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
    const QString file = QQmlFile::urlToLocalFileOrQrc(qmlContext(this)->resolvedUrl(m_source));
    const QSize pixels = (size() * m_density).toSize();
    QImage picture;
    for (const SvgPicture* drawn : Living<SvgPicture>::All())
        if (drawn->m_file == file && drawn->Image().size() == pixels)
            picture = drawn->Image();
    if (picture.isNull() && !pixels.isEmpty()) {
        picture = QImage(pixels, QImage::Format_ARGB32_Premultiplied);
        picture.fill(Qt::transparent);
        QPainter painter(&picture);
        QSvgRenderer(file).render(&painter);
    }
    m_file = file;
    SetImage(picture);
}

} // namespace Dravelin
