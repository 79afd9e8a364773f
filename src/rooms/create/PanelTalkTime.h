#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

struct TalkTime;

/// Shows and edits the clocks that the next room is made with: what its scenario's server allows, or else, in whole
/// seconds, NetworkManager::talkTime.
class PanelTalkTime : public Component {
    Q_OBJECT
    /// One input field for each clock, in the order of TalkTime.
    ELEMENTS(fields)
    /// The clocks' names in that order.
    Q_PROPERTY(QStringList captions READ Captions CONSTANT)
    /// The server says what the clocks may be.
    SHOWN_VALUE(bool, isConfigured, false)
    /// Why there is nothing to edit; empty otherwise.
    SHOWN_VALUE(QString, obstacle, {})

public:
    static constexpr int ShortestSeconds = 20;
    static constexpr int LongestSeconds = 300;

    /// Keeps what the fields hold on the device. A classic room does not use it before it is loaded.
    Q_INVOKABLE void SaveTalkTime();
    Q_INVOKABLE void LoadTalkTime();
    /// Uses what the fields hold, and closes the panel.
    Q_INVOKABLE void SetTalkTime();
    Q_INVOKABLE void ResetTalkTime();

    static QStringList Captions();
    QStringList Texts() const;
    void PopulateTimes(const TalkTime& clocks);

protected:
    void OnCreated() override;
    void OnShown() override;

private:
    /// Whose clocks the fields show. Those of another lobby link are others.
    struct Source {
        int scenario = -1;
        int generation = -1;
        bool operator==(const Source&) const = default;
    };

    /// Leaves what the player has typed, unless it was meant for other clocks.
    void RefreshConfigured();
    void Use(const TalkTime& clocks);
    /// Calls `visit(field, milliseconds)` for each clock.
    void ForEachClock(TalkTime& clocks, const std::function<void(QQuickItem*, int&)>& visit) const;

    std::optional<Source> m_source;
    /// What the panel itself last put into the fields.
    QStringList m_written;
};

} // namespace Dravelin
