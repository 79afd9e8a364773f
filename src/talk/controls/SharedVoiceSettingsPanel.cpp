#include "talk/controls/SharedVoiceSettingsPanel.h"

#include "settings/GameState.h"
#include "shell/UIManager.h"
#include "talk/controller/SharedVoiceClientController.h"
#include "talk/controls/SharedVoiceUserSettings.h"

namespace Dravelin::ClientVoice {

QML_COMPONENT(SharedVoiceSettingsPanel)

void SharedVoiceSettingsPanel::OnCreated() {
    SharedVoiceUserSettings& settings = SharedVoiceUserSettings::Get();
    UIManager::instance->trySetSoftwareBoost = [&](bool enabled) { return settings.TrySetSoftwareBoost(enabled); };
    connect(&settings, &SharedVoiceUserSettings::Changed, this, &SharedVoiceSettingsPanel::Refresh);
}

void SharedVoiceSettingsPanel::OnFrame() {
    if (m_showingShared != SharedVoiceClientController::UsesSharedSettings())
        Refresh();
}

void SharedVoiceSettingsPanel::SetHardware() {
    SharedVoiceUserSettings::Get().TrySetHardwareAgc(isChecked(hardwareOn));
}

void SharedVoiceSettingsPanel::Refresh() {
    const SharedVoiceUserSettings& settings = SharedVoiceUserSettings::Get();
    m_showingShared = SharedVoiceClientController::UsesSharedSettings();
    setChecked(toggleAutoGainDefault,
               m_showingShared ? settings.SoftwareBoost() : GameState::instance->AutoGainDefault);
    setChecked(hardwareOn, settings.HardwareAgc());
}

} // namespace Dravelin::ClientVoice
