#pragma once

#include "core/Task.h"

namespace Dravelin {

/// Runs `step` for every index below `count`, at most `width` at a time. After a failure no further step begins, and
/// the first error is thrown once those under way have ended: steps may therefore use the caller's locals.
Task<> Concurrently(qsizetype count, int width, std::function<Task<>(qsizetype)> step);

/// Waits until all have ended, and then throws the error of the first that failed.
Task<> WhenAll(std::vector<Task<>> tasks);

} // namespace Dravelin
