#include "engine/scene/PictureItem.h"

#include "engine/scene/Tint.h"

#include <QQmlEngine>
#include <QQuickWindow>
#include <QSGImageNode>
#include <private/qsgplaintexture_p.h>

namespace Dravelin {

namespace {

const int registeredPicture = qmlRegisterType<PictureItem>(DRAVELIN_QML_MODULE, 1, 0, "Picture");

/// The largest rectangle of the given shape in the middle of `area`.
QRectF Fitted(QSizeF shape, QSizeF area) {
    const QSizeF size = shape.scaled(area, Qt::KeepAspectRatio);
    return {QPointF(area.width() - size.width(), area.height() - size.height()) / 2, size};
}

/// Puts the picture into the texture that the node has, if its renderer can. A new texture for every frame of a video
/// fragments the heap, which then grows for as long as the video plays.
bool Refill(QSGImageNode* node, const QImage& image, QColor tint) {
    auto* texture = node ? qobject_cast<QSGPlainTexture*>(node->texture()) : nullptr;
    if (!texture || texture->textureSize() != image.size())
        return false;
    const QImage tinted = Tinted(image, tint);
    if (texture->hasAlphaChannel() != tinted.hasAlphaChannel())
        return false;
    texture->setImage(tinted);
    node->markDirty(QSGNode::DirtyMaterial);
    return true;
}

} // namespace

PictureItem::PictureItem(QQuickItem* parent) : QQuickItem(parent) {
    setFlag(ItemHasContents);
    connect(this, &PictureItem::colorChanged, this, &PictureItem::Redraw);
    connect(this, &PictureItem::fillModeChanged, this, &QQuickItem::update);
}

void PictureItem::SetImage(const QImage& image) {
    if (image.cacheKey() == m_image.cacheKey())
        return;
    m_image = image;
    Redraw();
    emit imageChanged();
}

void PictureItem::Redraw() {
    m_textureIsStale = true;
    update();
}

void PictureItem::geometryChange(const QRectF& next, const QRectF& previous) {
    QQuickItem::geometryChange(next, previous);
    if (next.size() != previous.size())
        update();
}

QSGNode* PictureItem::updatePaintNode(QSGNode* old, UpdatePaintNodeData*) {
    auto* node = static_cast<QSGImageNode*>(old);
    const bool empty = m_image.isNull() || size().isEmpty();
    const bool isStale = std::exchange(m_textureIsStale, false);
    if (empty || (isStale && !Refill(node, m_image, m_colour)))
        delete std::exchange(node, nullptr);
    if (empty)
        return nullptr;
    if (!node) {
        node = window()->createImageNode();
        node->setTexture(window()->createTextureFromImage(Tinted(m_image, m_colour), QQuickWindow::TextureHasMipmaps));
        node->setOwnsTexture(true);
        node->setFiltering(QSGTexture::Linear);
        node->setMipmapFiltering(QSGTexture::Linear);
    }
    node->setRect(m_fillMode == Fit ? Fitted(m_image.size(), size()) : boundingRect());
    node->setSourceRect(m_fillMode == Crop ? Fitted(size(), m_image.size()) : QRectF(m_image.rect()));
    return node;
}

} // namespace Dravelin
