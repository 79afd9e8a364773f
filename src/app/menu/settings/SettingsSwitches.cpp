#include "app/menu/settings/SettingsSwitches.h"

#include "app/menu/settings/Resolution.h"
#include "engine/scene/Stage.h"
#include "settings/Dal.h"
#include "settings/GameState.h"
#include "shell/UIManager.h"

namespace Dravelin {

QML_COMPONENT(SettingsSwitches)

void SettingsSwitches::OnCreated() {
    connect(UIManager::instance, &UIManager::autoGainChanged, this,
            [this](bool state) { setChecked(toggleAutoGainDefault, state); });
}

void SettingsSwitches::ShowStoredChoices() {
    setChecked(toggleResolationMax, IsResolutionFull());
    setChecked(toggleAutoMicOn, Dal::GetMicOpenIndex() == 1);
    setChecked(toggleAutoGainDefault, Dal::GetAutoGainIndex() == 1);
    setChecked(toggleAutoConfirmOn, Dal::GetAutoConfirm());
    setChecked(toggleLikeButtonOn, Dal::GetLikeButtonActive());
    setChecked(toggleBatterySaveOn, Dal::GetBatterySave());
    setChecked(toggleStreamModeOn, Dal::GetStreamMode());
    setChecked(toggleEnableMessageNotificationOn, Dal::GetEnableMessageNotification());
}

void SettingsSwitches::ChangeResolation() {
    Dal::SetResolationIndex(isChecked(toggleResolationMax) ? 1 : 0);
    ApplyStoredResolution();
}

void SettingsSwitches::SetAutoMic() {
    GameState::instance->autoMic = isChecked(toggleAutoMicOn);
    Dal::SetMicOpenIndex(GameState::instance->autoMic ? 1 : 0);
}

void SettingsSwitches::SetAutoGain() {
    UIManager::instance->SetAutoGain(isChecked(toggleAutoGainDefault));
}

void SettingsSwitches::SetAutoConfirm() {
    GameState::instance->AutoConfirmEnable = isChecked(toggleAutoConfirmOn);
    Dal::SetAutoConfirm(GameState::instance->AutoConfirmEnable);
}

void SettingsSwitches::SetLikeButton() {
    GameState::instance->ButtonLikeEnable = isChecked(toggleLikeButtonOn);
    Dal::SetLikeButtonActive(GameState::instance->ButtonLikeEnable);
}

void SettingsSwitches::SetBatterySave() {
    const bool saving = isChecked(toggleBatterySaveOn);
    GameState::instance->BatterySave = saving;
    Dal::SetBatterySave(saving);
    Stage::Current().SetTargetFrameRate(saving ? 30 : -1);
}

void SettingsSwitches::SetStreamMode() {
    GameState::instance->StreamMode = isChecked(toggleStreamModeOn);
    Dal::SetStreamMode(GameState::instance->StreamMode);
}

void SettingsSwitches::SetNotificationMode() {
    GameState::instance->EnableMessageNotification = isChecked(toggleEnableMessageNotificationOn);
    Dal::SetEnableMessageNotification(GameState::instance->EnableMessageNotification);
}

} // namespace Dravelin
