#pragma once

#include "core/Json.h"

namespace Dravelin {

/// Fills every folder's `Setting<T>()` from a deployment's settings, which docs/settings.md describes. Throws a
/// JsonError that names the setting when one is unknown or cannot be used.
void ApplySettings(const Json& settings);

/// The same from a file. Gives one line for the user when it is missing or wrong.
std::optional<QString> LoadSettingsFile(const QString& path);

} // namespace Dravelin
