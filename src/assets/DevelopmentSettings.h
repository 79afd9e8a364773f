#pragma once

namespace Dravelin {

/// What is allowed only on a developer's machine.
struct DevelopmentSettings {
    /// Accepts catalogues on loopback, and those marked `LocalEditorOnly`.
    bool editor = false;

    static void Fields(auto& self, auto&& field) { field("editor", self.editor); }
};

} // namespace Dravelin
