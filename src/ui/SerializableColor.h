#pragma once

#include "core/Record.h"

#include <QColor>

namespace Dravelin {

/// A colour as servers write it, each part from 0 to 1.
struct SerializableColor {
    float r = 0;
    float g = 0;
    float b = 0;
    float a = 0;

    SerializableColor() = default;
    explicit SerializableColor(const QColor& color)
        : r(color.redF()), g(color.greenF()), b(color.blueF()), a(color.alphaF()) {}

    QColor ToColor() const {
        const auto part = [](float value) { return std::clamp(value, 0.0f, 1.0f); };
        return QColor::fromRgbF(part(r), part(g), part(b), part(a));
    }

    RECORD(r, g, b, a)
};

} // namespace Dravelin
