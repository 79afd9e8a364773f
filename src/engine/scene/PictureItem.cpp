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

/// Puts the picture into the texture, if its renderer can. A new texture for every frame of a video fragments the heap,
/// which then grows for as long as the video plays.
bool Refill(QSGTexture* texture, const QImage& picture) {
    auto* plain = qobject_cast<QSGPlainTexture*>(texture);
    if (!plain || plain->textureSize() != picture.size())
        return false;
    plain->setImage(picture);
    return true;
}

/// The window's textures, by picture and colour: equal pictures share one. It is freed when two frames in a row have
/// not shown it, since a new page shows much of what stood on the one before, though often a frame later.
class Textures : public QObject {
public:
    using Shared = std::shared_ptr<QSGTexture>;

    /// There is one window, and it is drawn on the main thread.
    static Textures& Of(QQuickWindow* window) {
        static QPointer<Textures> textures;
        if (!textures)
            textures = new Textures(window);
        return *textures;
    }

    /// What takes the place of a node's present one, which may be none.
    Shared For(const QImage& picture, const QColor& colour, bool mipmap, const Shared& present) {
        const std::pair look(picture.cacheKey(), colour.rgba());
        if (const auto known = m_known.constFind(look); known != m_known.cend())
            return known->texture;
        const QImage tinted = Tinted(picture, colour);
        Shared texture;
        // Held here and by the node alone.
        if (present.use_count() == 2 && Refill(present.get(), tinted)) {
            m_known.removeIf([&](const auto& known) { return known->texture == present; });
            texture = present;
        } else {
            const QQuickWindow::CreateTextureOptions plain;
            texture.reset(m_window->createTextureFromImage(tinted, mipmap ? QQuickWindow::TextureHasMipmaps : plain));
        }
        m_known.insert(look, {texture});
        return texture;
    }

private:
    struct Known {
        Shared texture;
        bool wasShown = true;
    };

    explicit Textures(QQuickWindow* window) : QObject(window), m_window(window) {
        connect(window, &QQuickWindow::afterSynchronizing, this, [this] {
            m_known.removeIf([](const auto& known) {
                const bool isShown = known->texture.use_count() > 1;
                return !std::exchange(known->wasShown, isShown) && !isShown;
            });
        });
        // They must not outlive the graphics.
        connect(window, &QQuickWindow::sceneGraphInvalidated, this, [this] { m_known.clear(); });
    }

    QQuickWindow* m_window;
    QHash<std::pair<qint64, QRgb>, Known> m_known;
};

class PictureNode : public QSGNode {
public:
    explicit PictureNode(QQuickWindow* window) : image(window->createImageNode()), m_textures(Textures::Of(window)) {
        image->setFiltering(QSGTexture::Linear);
        appendChildNode(image);
    }

    void Show(const QImage& picture, const QColor& colour, bool mipmap) {
        image->setMipmapFiltering(mipmap ? QSGTexture::Linear : QSGTexture::None);
        m_texture = m_textures.For(picture, colour, mipmap, m_texture);
        image->setTexture(m_texture.get());
    }

    QSGImageNode* const image;

private:
    Textures& m_textures;
    Textures::Shared m_texture;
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
        node->Show(m_image, m_colour, m_mipmap);
    node->image->setRect(m_fillMode == Fit ? Fitted(m_image.size(), size()) : boundingRect());
    node->image->setSourceRect(m_fillMode == Crop ? Fitted(size(), m_image.size()) : QRectF(m_image.rect()));
    return node;
}

} // namespace Dravelin
