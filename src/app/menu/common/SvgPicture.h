#pragma once

#include "engine/scene/Living.h"
#include "engine/scene/PictureItem.h"

#include <QUrl>

namespace Dravelin {

/// Shows one of the client's own SVG files, drawn once a frame at most with `density` pixels to a unit of its size.
/// Those that show the same share the pixels; while hidden it keeps none.
class SvgPicture : public PictureItem {
    Q_OBJECT
    Q_PROPERTY(QUrl source MEMBER m_source NOTIFY drawingChanged)
    Q_PROPERTY(qreal density MEMBER m_density NOTIFY drawingChanged)

public:
    explicit SvgPicture(QQuickItem* parent = nullptr);

signals:
    void drawingChanged();

protected:
    void updatePolish() override;

private:
    QUrl m_source;
    qreal m_density = 1;
    /// Which the image shows.
    QString m_file;
    Living<SvgPicture> m_living{this};
};

} // namespace Dravelin
