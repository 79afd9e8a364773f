#pragma once

#include "core/Json.h"

namespace Dravelin {

/// Fills every folder's `Setting<T>()` from a deployment's settings, which docs/settings.md describes. Throws a
/// JsonError that names the setting when one is unknown or cannot be used.
void ApplySettings(const Json& settings);

/// Where a deployment's settings are when none are named: the player's own, or else those installed for all.
QString FindSettingsFile();

/// Applies the settings in a file. Gives one line for the user when it is missing or wrong.
std::optional<QString> LoadSettingsFile(const QString& path);

} // namespace Dravelin
