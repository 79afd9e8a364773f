#pragma once

#include "results/votes/GameRatingPanel.h"
#include "shell/pages/Page.h"

namespace Dravelin::Results {

class GameResultsPanel;

/// Opens what finished games have left. After a game under the room's management it waits for the scoreboard, opens it
/// by itself, and offers the vote once that is closed; the history is there at any time.
class GameResultsBridge : public Component {
    Q_OBJECT
    SCENE_INSTANCE(GameResultsBridge, instance)
    REFERENCE(Dravelin::Page, resultsPage)
    REFERENCE(Dravelin::Page, ratingPage)
    /// The game on the results page has a scoreboard, or will have one.
    SHOWN_VALUE(bool, hasResult, false)

public:
    using Validity = GameRatingPanel::Validity;

    static constexpr qsizetype MostAttempts = 64;

    /// The scoreboard of the game on the results page.
    Q_INVOKABLE void OpenResult();
    Q_INVOKABLE void OpenHistory();
    /// Competitions have put together the game's result, before the backend has.
    void NotifyLocalResult(const QUuid& game);
    /// The vote on a game, for as long as `valid` holds.
    void OpenRating(const QUuid& game, const Validity& valid = {});

protected:
    void OnCreated() override;

private:
    struct KeptAttempt {
        QUuid game;
        GameRatingPanel::AttemptPtr attempt;
    };

    void OnResultShown();
    void ForgetRoom();
    bool IsResultShown() const { return m_isResultShown && m_isResultShown(); }
    Task<> ProbeAsync(ResultsContext account, QUuid game, Validity valid);
    void Show(const ResultsContext& account, std::optional<Scoreboard> ready, bool isAutomatic);
    GameResultsPanel& Panel();

    /// None, and a notice, when nobody is signed in.
    std::optional<ResultsContext> AccountOrNotice();
    std::optional<ResultsContext> Account();
    GameRatingPanel::AttemptPtr AttemptFor(const QUuid& game) const;
    /// The player has voted on it, as far as is known.
    bool IsRated(const QUuid& game) const;
    GameRatingPanel::AttemptPtr Remember(const QUuid& game, int value);

    /// The game on the results page.
    QUuid m_game;
    Validity m_isResultShown;
    /// Its scoreboard opens by itself once.
    bool m_wasOpened = false;
    LoadScope m_probe{this};

    std::optional<ResultsContext> m_account;
    /// The votes of this account, oldest first.
    QList<KeptAttempt> m_attempts;
};

} // namespace Dravelin::Results
