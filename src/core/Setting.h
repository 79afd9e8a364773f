#pragma once

#include <any>
#include <typeindex>

namespace Dravelin {

namespace Detail {
std::any& SettingSlot(std::type_index type);
}

/// The deployment's settings record of type T: its defaults, until the program (from its settings file) or a test
/// assigns to it before the scene is loaded. Main thread only.
template <class T>
T& Setting() {
    std::any& slot = Detail::SettingSlot(typeid(T));
    if (!slot.has_value())
        slot = T{};
    return std::any_cast<T&>(slot);
}

/// Returns every settings record to its defaults.
void ResetSettings();

} // namespace Dravelin
