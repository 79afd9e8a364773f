#pragma once

#include <QColor>
#include <QImage>
#include <QQuickItem>

namespace Dravelin {

/// Shows a picture that is already in memory; `Picture` in QML. Without one it draws nothing.
class PictureItem : public QQuickItem {
    Q_OBJECT
    Q_PROPERTY(QImage image READ Image WRITE SetImage NOTIFY imageChanged)
    Q_PROPERTY(bool hasImage READ HasImage NOTIFY imageChanged)
    /// Multiplies the picture's colours; white leaves them as they are.
    Q_PROPERTY(QColor color MEMBER m_colour NOTIFY colorChanged)
    Q_PROPERTY(FillMode fillMode MEMBER m_fillMode NOTIFY fillModeChanged)
    /// Whether it stays clear when it is shown much smaller. That is too much work for each frame of a video.
    Q_PROPERTY(bool mipmap MEMBER m_mipmap)

public:
    enum FillMode { Fit, Crop, Stretch };
    Q_ENUM(FillMode)

    explicit PictureItem(QQuickItem* parent = nullptr);

    QImage Image() const { return m_image; }
    bool HasImage() const { return !m_image.isNull(); }
    void SetImage(const QImage& image);

signals:
    void imageChanged();
    void colorChanged();
    void fillModeChanged();

protected:
    QSGNode* updatePaintNode(QSGNode* old, UpdatePaintNodeData*) override;
    void geometryChange(const QRectF& next, const QRectF& previous) override;

private:
    void Redraw();

    QImage m_image;
    QColor m_colour = Qt::white;
    FillMode m_fillMode = Fit;
    bool m_mipmap = true;
    bool m_textureIsStale = true;
};

} // namespace Dravelin
