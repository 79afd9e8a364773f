#pragma once

#include "core/MainThread.h"

class QObject;

namespace Dravelin {

/// The one thread of all TCP links. It starts with the first action and ends with the application.
namespace IoThread {
/// From the main thread. The actions run in order.
void Post(Action action);
/// The parent of what lives on that thread; for use there.
QObject* Context();
} // namespace IoThread

} // namespace Dravelin
