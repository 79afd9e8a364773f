#pragma once

#include <QColor>
#include <QImage>

namespace Dravelin {

/// Multiplied by `tint`, channel by channel; white changes nothing.
QColor Tinted(const QColor& colour, const QColor& tint);
QImage Tinted(const QImage& picture, const QColor& tint);

} // namespace Dravelin
