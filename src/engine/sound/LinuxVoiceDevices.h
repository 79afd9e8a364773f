#pragma once

#include "engine/platform/Platform.h"
#include "engine/sound/Microphone.h"

namespace Dravelin {

/// The voice devices of Linux: the default input and output, whatever the route.
class LinuxVoiceDevices : public IVoiceDevices {
public:
    explicit LinuxVoiceDevices(std::shared_ptr<IPermissions> permissions) : m_permissions(std::move(permissions)) {}

    bool MayRecord() const override { return m_permissions->HasMicrophone(); }
    void AskToRecord() override {
        m_permissions->RequestMicrophone([](PermissionAnswer) {});
    }
    bool IsCaptureReleased() const override { return m_microphone->IsReleased(); }
    bool HasConnectedHeadset() const override { return false; }

    std::unique_ptr<ISharedVoiceCapture> MakeCapture() override;
    std::unique_ptr<ISharedVoiceOutputDevice> MakeOutput(SharedVoiceRoute route) override;
    std::unique_ptr<IVoicePlugin> MakePlugin(int sampleRate, int lengthInSeconds) override;

private:
    const std::shared_ptr<IPermissions> m_permissions;
    const std::shared_ptr<Microphone> m_microphone = std::make_shared<Microphone>();
};

} // namespace Dravelin
