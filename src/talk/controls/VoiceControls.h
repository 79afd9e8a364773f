#pragma once

#include "engine/scene/Component.h"

Q_MOC_INCLUDE("table/layout/RoomWidgets.h")

namespace Dravelin {

class BtnStateUIBinder;

/// The microphone button, speaker button and level of one room page. While the page is shown they are the room's.
class VoiceControls : public Component {
    Q_OBJECT
    ELEMENT(btnMic)
    ELEMENT(btnSpeaker)
    ELEMENT(sliderLevel)
    /// On the speaker button: on for the loudspeaker.
    REFERENCE(Dravelin::BtnStateUIBinder, speakerState)

protected:
    void OnShown() override;
    /// The route may change by itself, as when a headset is plugged in.
    void OnFrame() override;
};

} // namespace Dravelin
