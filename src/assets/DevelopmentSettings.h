#pragma once

#include "core/Record.h"

namespace Dravelin {

/// What is allowed only on a developer's machine.
struct DevelopmentSettings {
    /// Accepts catalogues on loopback, and those marked `LocalEditorOnly`.
    bool editor = false;
    /// Opens the asset preview screen in place of the game.
    bool assetPreview = false;

    RECORD(editor, assetPreview)
};

} // namespace Dravelin
