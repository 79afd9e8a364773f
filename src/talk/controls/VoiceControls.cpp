#include "talk/controls/VoiceControls.h"

#include "net/NetworkManager.h"
#include "table/layout/RoomWidgets.h"
#include "talk/controller/SharedVoiceClientController.h"
#include "talk/controls/MicrophoneRight.h"
#include "talk/older/ZVoip.h"

namespace Dravelin {

QML_COMPONENT(VoiceControls)

void VoiceControls::OnShown() {
    NetworkManager& network = *NetworkManager::instance;
    network.SetBaseUI(network.CurentPhaseUI, btnMic, btnSpeaker, sliderLevel);
    MicrophoneRight::instance->Refresh();
}

void VoiceControls::OnFrame() {
    if (!ClientVoice::SharedVoiceClientController::TrySyncSpeakerButton(*speakerState))
        speakerState->SetState(ZVoip::instance->isSpeckerOn);
}

} // namespace Dravelin
