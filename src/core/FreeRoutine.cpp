#include "core/FreeRoutine.h"

#include "core/Time.h"

namespace Dravelin {

void FreeRoutine::Start(Routine routine) {
    Stop();
    Detail::StartRoutine(std::move(routine), m_running);
}

void FreeRoutine::Stop() {
    for (const RoutineHandle& handle : std::exchange(m_running, {}))
        handle.Stop();
}

void FreeRoutine::AdvanceAll(double seconds) {
    Time::Advance(seconds);
    Detail::AdvanceRoutines();
    Detail::AdvanceEndOfFrameRoutines();
}

} // namespace Dravelin
