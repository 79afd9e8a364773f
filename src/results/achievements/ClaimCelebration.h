#pragma once

#include "core/Task.h"
#include "engine/scene/Component.h"
#include "protocol/records/PersonalAchievements.h"

namespace Dravelin::Achievements {

/// Shows that an achievement was claimed, with its gems on their way into the wallet. Its element is shown only while
/// it plays, and draws everything as a function of `time`, so that it can end at any moment.
class ClaimCelebration : public Component {
    Q_OBJECT
    /// Seconds of the whole.
    SETTING(double, duration, ScriptSeconds)

    /// In the script's seconds, whatever the duration.
    SHOWN_VALUE(double, time, 0)
    SHOWN_VALUE(QString, displayedTitle, {})
    SHOWN_VALUE(QString, caption, {})
    /// The picture's key; empty when there is none.
    SHOWN_VALUE(QString, artwork, {})
    /// An `AchievementSeries`.
    SHOWN_VALUE(int, series, 0)
    SHOWN_VALUE(int, stage, 1)
    SHOWN_VALUE(int, diamonds, 0)

public:
    static constexpr double ScriptSeconds = 3.1;

    /// Stops the one before. `settle` runs once, when the gems reach the wallet or, if that is cut short, at the end.
    /// The task ends with the celebration, whatever ended it.
    Task<> PlayAsync(PersonalAchievement definition, AchievementReceipt receipt, Action settle);
    Q_INVOKABLE void Stop();
    void Advance(double seconds);
    bool IsPlaying() const { return m_completion.has_value(); }

    /// From 0 to 1, slowly at both ends.
    Q_INVOKABLE static double Smooth(double value);
    /// From 0 to 1, and a little beyond it on the way.
    Q_INVOKABLE static double Pop(double value);

protected:
    void OnFrame() override { Advance(Time::UnscaledDelta()); }
    void OnHidden() override { Stop(); }
    void OnDestroyed() override { Stop(); }

private:
    void Render(double scriptTime);
    void Settle();

    QString m_title;
    /// Where each letter ends, with its marks.
    QList<qsizetype> m_letterEnds;
    Action m_settle;
    double m_elapsed = 0;
    std::optional<Completion<>> m_completion;
};

} // namespace Dravelin::Achievements
