#pragma once

namespace Dravelin {

/// Has Qt keep compiled scenes between starts, and forget those of other builds: it may take them for this one's own,
/// and crash.
void KeepCompiledScenes();

} // namespace Dravelin
