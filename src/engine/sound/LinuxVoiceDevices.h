#pragma once

#include "engine/platform/Platform.h"
#include "voice/devices/VoiceDevices.h"

namespace Dravelin {

/// The voice devices of Linux.
class LinuxVoiceDevices : public IVoiceDevices {
public:
    explicit LinuxVoiceDevices(std::shared_ptr<IPermissions> permissions) : m_permissions(std::move(permissions)) {}

    bool MayRecord() const override { return m_permissions->HasMicrophone(); }
    void AskToRecord() override {
        m_permissions->RequestMicrophone([](PermissionAnswer) {});
    }
    bool IsCaptureReleased() const override { return true; }
    bool HasConnectedHeadset() const override { return false; }

    std::unique_ptr<ISharedVoiceCapture> MakeCapture() override;
    std::unique_ptr<ISharedVoiceOutputDevice> MakeOutput(SharedVoiceRoute route) override;
    std::unique_ptr<IVoicePlugin> MakePlugin(int sampleRate, int lengthInSeconds) override;

private:
    const std::shared_ptr<IPermissions> m_permissions;
};

} // namespace Dravelin
