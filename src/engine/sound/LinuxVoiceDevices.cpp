#include "engine/sound/LinuxVoiceDevices.h"

namespace Dravelin {

std::unique_ptr<ISharedVoiceCapture> LinuxVoiceDevices::MakeCapture() {
    throw std::runtime_error("There is no microphone yet.");
}

std::unique_ptr<ISharedVoiceOutputDevice> LinuxVoiceDevices::MakeOutput(SharedVoiceRoute) {
    throw std::runtime_error("There is no voice output yet.");
}

std::unique_ptr<IVoicePlugin> LinuxVoiceDevices::MakePlugin(int, int) {
    throw std::runtime_error("There is no microphone yet.");
}

} // namespace Dravelin
