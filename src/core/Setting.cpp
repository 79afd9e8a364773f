#include "core/Setting.h"

#include <map>

namespace Dravelin {

namespace {
std::map<std::type_index, std::any> settings;
}

std::any& Detail::SettingSlot(std::type_index type) {
    return settings[type];
}

void ResetSettings() {
    settings.clear();
}

} // namespace Dravelin
