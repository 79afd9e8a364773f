#pragma once

#include <QSize>

namespace Dravelin {

/// The base size itself, or 70 percent of it, but never too small to be read.
QSize ChosenResolution(QSize baseResolation, bool max);

/// The stored choice. Until there is one the window is full, since a small one is only harder to read.
bool IsResolutionFull();

/// Gives the window that choice. On a desktop the base is the largest portrait window that fits the display.
void ApplyStoredResolution();

/// For a window that has just been shown: the desktop may open it on a display that is too low for that size.
void ShrinkWhereItOpens();

} // namespace Dravelin
