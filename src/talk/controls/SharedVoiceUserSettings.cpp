#include "talk/controls/SharedVoiceUserSettings.h"

#include "core/storage/Preferences.h"
#include "talk/controller/SharedVoiceClientController.h"

namespace Dravelin::ClientVoice {
namespace {

constexpr const char* SoftwareBoostKey = "SharedVoice.SoftwareBoost.v1";
constexpr const char* HardwareAgcKey = "SharedVoice.HardwareAGC.v1";

bool Read(const char* key, bool initial) {
    return Preferences::Device().Get<int>(key).value_or(initial) == 1;
}

void Write(const char* key, bool enabled) {
    Preferences::Device().Set(key, int(enabled), Preferences::Enciphered);
    Preferences::Device().Save();
}

} // namespace

SharedVoiceUserSettings& SharedVoiceUserSettings::Get() {
    static SharedVoiceUserSettings settings;
    return settings;
}

bool SharedVoiceUserSettings::SoftwareBoost() const {
    return Read(SoftwareBoostKey, false);
}

bool SharedVoiceUserSettings::HardwareAgc() const {
    return Read(HardwareAgcKey, true);
}

bool SharedVoiceUserSettings::TrySetSoftwareBoost(bool enabled) {
    if (!SharedVoiceClientController::UsesSharedSettings())
        return false;
    Write(SoftwareBoostKey, enabled);
    Apply();
    emit Changed();
    return true;
}

bool SharedVoiceUserSettings::TrySetHardwareAgc(bool enabled) {
    Write(HardwareAgcKey, enabled);
    Apply();
    emit Changed();
    return true;
}

void SharedVoiceUserSettings::Apply() const {
    SharedVoiceClientController::ApplyAppGainPreset(SoftwareBoost());
    SharedVoiceClientController::ApplyHardwareAgc(HardwareAgc());
}

} // namespace Dravelin::ClientVoice
