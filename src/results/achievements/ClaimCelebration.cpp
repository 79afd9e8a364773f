#include "results/achievements/ClaimCelebration.h"

#include "media/achievements/AchievementArtworkMap.h"

#include <QTextBoundaryFinder>

namespace Dravelin::Achievements {

QML_COMPONENT(ClaimCelebration)

namespace {

constexpr double TitleSeconds = 1.2;
constexpr double LandingSeconds = 2.75;

QList<qsizetype> LetterEndsOf(const QString& text) {
    QList<qsizetype> ends;
    QTextBoundaryFinder letters(QTextBoundaryFinder::Grapheme, text);
    while (letters.toNextBoundary() >= 0)
        ends.append(letters.position());
    return ends;
}

} // namespace

Task<> ClaimCelebration::PlayAsync(PersonalAchievement definition, AchievementReceipt receipt, Action settle) {
    Stop();
    const AchievementArtwork* art = AchievementArtworkMap::Own().Find(definition.Code);
    m_title = definition.Title;
    m_letterEnds = LetterEndsOf(m_title);
    m_settle = std::move(settle);
    m_elapsed = 0;
    Publish(caption, definition.Series == AchievementSeries::Vip ? "دستاورد ویژه دریافت شد" : "دستاورد جدید دریافت شد");
    Publish(artwork, art ? art->Key : QString());
    Publish(series, int(definition.Series));
    Publish(stage, definition.Stage);
    Publish(diamonds, receipt.Diamonds());
    Render(0);

    const Completion<> end = m_completion.emplace();
    show(element());
    co_await end;
}

void ClaimCelebration::Stop() {
    if (!IsPlaying())
        return;
    const Completion<> end = *std::exchange(m_completion, std::nullopt);
    Settle();
    hide(element());
    end.TrySet();
}

void ClaimCelebration::Advance(double seconds) {
    if (!IsPlaying())
        return;
    const double length = std::max(1.0, duration);
    m_elapsed += std::max(0.0, seconds);
    Render(m_elapsed * ScriptSeconds / length);
    if (time >= LandingSeconds)
        Settle();
    if (m_elapsed >= length)
        Stop();
}

void ClaimCelebration::Render(double scriptTime) {
    const auto letters = qsizetype(Smooth(scriptTime / TitleSeconds) * double(m_letterEnds.size()));
    Publish(displayedTitle, letters > 0 ? m_title.first(m_letterEnds[letters - 1]) : QString());
    Publish(time, scriptTime);
}

void ClaimCelebration::Settle() {
    if (const Action settle = std::exchange(m_settle, {}))
        settle();
}

double ClaimCelebration::Smooth(double value) {
    const double part = std::clamp(value, 0.0, 1.0);
    return part * part * (3 - 2 * part);
}

double ClaimCelebration::Pop(double value) {
    constexpr double overshoot = 1.70158;
    const double left = std::clamp(value, 0.0, 1.0) - 1;
    return 1 + (overshoot + 1) * left * left * left + overshoot * left * left;
}

} // namespace Dravelin::Achievements
