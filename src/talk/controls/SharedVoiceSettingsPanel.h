#pragma once

#include "engine/scene/Component.h"

namespace Dravelin::ClientVoice {

/// Shows on the settings page how the microphone sounds, by the settings of the voice that is in use: the shared one,
/// or the older one in its rooms. Each element is the "on" toggle of a pair that keeps itself in step.
class SharedVoiceSettingsPanel : public Component {
    Q_OBJECT
    ELEMENT(toggleAutoGainDefault)
    ELEMENT(hardwareOn)

public:
    /// The player has switched the hardware pair.
    Q_INVOKABLE void SetHardware();
    void Refresh();

protected:
    void OnCreated() override;
    void OnShown() override { Refresh(); }
    void OnFrame() override;

private:
    bool m_showingShared = true;
};

} // namespace Dravelin::ClientVoice
