#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// The switches of the settings page. Each is a pair of toggles that keeps itself in step, so only the "on" toggle is
/// read and set. A handler sets the flag that the game reads, and stores the choice.
class SettingsSwitches : public Component {
    Q_OBJECT
    SCENE_INSTANCE(SettingsSwitches, instance)
    ELEMENT(toggleResolationMax)
    ELEMENT(toggleAutoMicOn)
    ELEMENT(toggleAutoGainDefault)
    ELEMENT(toggleAutoConfirmOn)
    ELEMENT(toggleLikeButtonOn)
    ELEMENT(toggleBatterySaveOn)
    ELEMENT(toggleStreamModeOn)
    ELEMENT(toggleEnableMessageNotificationOn)

public:
    /// Puts every toggle where the store has it.
    void ShowStoredChoices();

    Q_INVOKABLE void ChangeResolation();
    Q_INVOKABLE void SetAutoMic();
    Q_INVOKABLE void SetAutoGain();
    Q_INVOKABLE void SetAutoConfirm();
    Q_INVOKABLE void SetLikeButton();
    Q_INVOKABLE void SetBatterySave();
    Q_INVOKABLE void SetStreamMode();
    Q_INVOKABLE void SetNotificationMode();

protected:
    void OnCreated() override;
};

} // namespace Dravelin
