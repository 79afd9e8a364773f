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

/// Those in use, by picture and colour. There is one window, and it is drawn on the main thread.
QHash<std::pair<qint64, QRgb>, std::weak_ptr<QSGTexture>> textures;

/// Puts the picture into the texture, if its renderer can. A new texture for every frame of a video fragments the heap,
/// which then grows for as long as the video plays.
bool Refill(QSGTexture* texture, const QImage& picture) {
    auto* plain = qobject_cast<QSGPlainTexture*>(texture);
    if (!plain || plain->textureSize() != picture.size())
        return false;
    plain->setImage(picture);
    return true;
}

/// Shares its texture with all that show the same picture in the same colour. The scene graph frees the nodes before it
/// loses its graphics, and the last one takes the texture with it.
class PictureNode : public QSGNode {
public:
    explicit PictureNode(QQuickWindow* window) : image(window->createImageNode()) {
        image->setFiltering(QSGTexture::Linear);
        image->setMipmapFiltering(QSGTexture::Linear);
        appendChildNode(image);
    }

    void Show(QQuickWindow* window, const QImage& picture, const QColor& colour) {
        const std::pair look(picture.cacheKey(), colour.rgba());
        std::shared_ptr<QSGTexture> texture = textures.value(look).lock();
        if (!texture) {
            const QImage tinted = Tinted(picture, colour);
            if (m_texture.use_count() == 1 && Refill(m_texture.get(), tinted))
                texture = m_texture;
            else
                texture.reset(window->createTextureFromImage(tinted, QQuickWindow::TextureHasMipmaps));
            textures.removeIf([&](const auto& known) { return known->expired() || known->lock() == texture; });
            textures.insert(look, texture);
        }
        image->setTexture(texture.get());
        m_texture = std::move(texture);
    }

    QSGImageNode* const image;

private:
    std::shared_ptr<QSGTexture> m_texture;
};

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
    auto* node = static_cast<PictureNode*>(old);
    if (m_image.isNull() || size().isEmpty()) {
        delete node;
        return nullptr;
    }
    if (!node) {
        node = new PictureNode(window());
        m_textureIsStale = true;
    }
    if (std::exchange(m_textureIsStale, false))
        node->Show(window(), m_image, m_colour);
    node->image->setRect(m_fillMode == Fit ? Fitted(m_image.size(), size()) : boundingRect());
    node->image->setSourceRect(m_fillMode == Crop ? Fitted(size(), m_image.size()) : QRectF(m_image.rect()));
    return node;
}

} // namespace Dravelin
