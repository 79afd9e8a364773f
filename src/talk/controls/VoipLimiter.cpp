#include "talk/controls/VoipLimiter.h"

#include "net/RoomPlayer.h"
#include "settings/GameState.h"
#include "talk/controller/SharedVoiceClientController.h"
#include "talk/room/MicrophoneRight.h"
#include "talk/room/ZVoip.h"

namespace Dravelin {

QML_COMPONENT(VoipLimiter)

namespace {
constexpr double Empty = 0.02;
constexpr double Full = 0.98;
} // namespace

void VoipLimiter::OnShown() {
    const GameState& settings = *GameState::instance;
    timeLimitInSec = settings.VoipLimitInSec;
    speedBackLimit = settings.VoipLimitBackSpeed;
    EnableVoipLimit = settings.VoipLimitEnable;
    Fill(scale);
}

void VoipLimiter::OnHidden() {
    if (MicrophoneRight::instance)
        MicrophoneRight::instance->SetQuotaLock(false);
}

bool VoipLimiter::IsLimited() const {
    return EnableVoipLimit && timeLimitInSec > 0 && !RoomPlayer::IsStaff();
}

void VoipLimiter::OnFrame() {
    MicrophoneRight& right = *MicrophoneRight::instance;
    Publish(isLimited, IsLimited());
    if (!isLimited) {
        Fill(1);
        right.SetQuotaLock(false);
    } else if (ZVoip::instance->Activated) {
        Fill(scale - Time::Delta() / timeLimitInSec);
        if (scale <= Empty) {
            Fill(0);
            right.SetQuotaLock(true);
        }
    } else if (scale < 1 && !ClientVoice::SharedVoiceClientController::IsMicrophoneWanted()) {
        const double refilled = scale + Time::Delta() * speedBackLimit / timeLimitInSec;
        Fill(refilled >= Full ? 1 : refilled);
        right.SetQuotaLock(scale < 1);
    }
}

void VoipLimiter::Fill(double share) {
    scale = share;
    setValue(imgLimiter, "share", scale);
}

} // namespace Dravelin
