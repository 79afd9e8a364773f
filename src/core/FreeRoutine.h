#pragma once

#include "core/Routine.h"

namespace Dravelin {

/// Owns a routine that belongs to no component, and stops it when destroyed. Main thread only.
class FreeRoutine {
public:
    FreeRoutine() = default;
    FreeRoutine(const FreeRoutine&) = delete;
    FreeRoutine& operator=(const FreeRoutine&) = delete;
    ~FreeRoutine() { Stop(); }

    /// Stops the one before. The first step runs inside this call.
    void Start(Routine routine);
    void Stop();

    /// One frame of a program without a stage: advances the clock, and then the routines.
    static void AdvanceAll(double seconds);

private:
    std::vector<RoutineHandle> m_running;
};

} // namespace Dravelin
