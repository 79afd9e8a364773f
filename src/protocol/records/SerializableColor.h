#pragma once

#include "core/Record.h"

namespace Dravelin {

/// A colour as servers write it, each part from 0 to 1.
struct SerializableColor {
    float r = 0;
    float g = 0;
    float b = 0;
    float a = 0;

    RECORD(r, g, b, a)
};

} // namespace Dravelin
