#pragma once

#include <algorithm>

namespace Dravelin {

/// Eases in and out as `progress` goes from 0 to 1.
constexpr double SmoothStep(double progress) {
    const double p = std::clamp(progress, 0.0, 1.0);
    return p * p * (3 - 2 * p);
}

} // namespace Dravelin
