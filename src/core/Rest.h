#pragma once

#include "core/MainThread.h"

namespace Dravelin {

/// While nothing goes on, frames need not come at their full rate. Main thread only.
namespace Rest {

/// Keeps the frames at their full rate for a while, by default longer than a countdown takes from one second to the
/// next. Touch, drawing, animations, routines and posts do so by themselves. What goes on by frames unseen, such as
/// talk, calls this in each of them.
void PutOff(double seconds = 2);
/// Nothing has put it off for long enough.
bool IsDue();
/// PutOff will call `wake`, once, so that what begins then finds the clock at the right time. An empty one takes that
/// back.
void Begin(Action wake);

} // namespace Rest

} // namespace Dravelin
