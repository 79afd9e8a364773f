#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

struct TalkTime;

/// Shows and edits, in whole seconds, the clocks that the next room is made with: NetworkManager::talkTime.
class PanelTalkTime : public Component {
    Q_OBJECT
    /// One input field for each clock, in the order of TalkTime.
    ELEMENTS(fields)

public:
    static constexpr int ShortestSeconds = 20;
    static constexpr int LongestSeconds = 300;

    /// Keeps what the fields hold on the device, without using it.
    Q_INVOKABLE void SaveTalkTime();
    Q_INVOKABLE void LoadTalkTime();
    /// Uses what the fields hold, and closes the panel.
    Q_INVOKABLE void SetTalkTime();
    Q_INVOKABLE void ResetTalkTime();

protected:
    void OnShown() override;

private:
    void Use(const TalkTime& clocks);
    /// Calls `visit(field, milliseconds)` for each clock.
    void ForEachClock(TalkTime& clocks, const std::function<void(QQuickItem*, int&)>& visit) const;
};

} // namespace Dravelin
