#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

/// Limits how long an ordinary account may keep its microphone open in a lobby: an open microphone drains the bar, and
/// a closed one stays locked until the bar has filled again.
class VoipLimiter : public Component {
    Q_OBJECT
    /// Its `share` shows the bar.
    ELEMENT(imgLimiter)
    /// False for an account without a quota.
    SHOWN_VALUE(bool, isLimited, false)

public:
    double timeLimitInSec = 30;
    /// How much faster the bar fills than it drains.
    double speedBackLimit = 2;
    bool EnableVoipLimit = true;
    /// From 0 to 1.
    double scale = 1;

protected:
    void OnShown() override;
    void OnFrame() override;
    void OnHidden() override;

private:
    bool IsLimited() const;
    void Fill(double share);
};

} // namespace Dravelin
