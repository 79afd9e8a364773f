#include "core/Rest.h"

#include "core/Time.h"

namespace Dravelin {

namespace {

double putOffUntil = 0;
Action wakeUp;

} // namespace

void Rest::PutOff(double seconds) {
    // First, since it sets the clock.
    if (const Action wake = std::exchange(wakeUp, {}))
        wake();
    putOffUntil = std::max(putOffUntil, Time::Real() + seconds);
}

bool Rest::IsDue() {
    return Time::Real() >= putOffUntil;
}

void Rest::Begin(Action wake) {
    wakeUp = std::move(wake);
}

} // namespace Dravelin
