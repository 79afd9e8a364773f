#pragma once

#include "core/Scope.h"
#include "engine/scene/Component.h"
#include "results/report/Rating.h"
#include "services/hub/ResultsClient.h"

namespace Dravelin::Results {

/// The vote on how satisfying a game was. A vote whose answer was lost can only be sent again as it was.
class GameRatingPanel : public Component {
    Q_OBJECT
    SHOWN_VALUE(QString, status, {})
    SHOWN_VALUE(QString, countdown, {})
    /// 1 to 5, or 0.
    SHOWN_VALUE(int, chosen, 0)
    SHOWN_VALUE(bool, canChoose, false)
    SHOWN_VALUE(bool, canSubmit, false)
    /// The button sends an earlier vote again.
    SHOWN_VALUE(bool, isRetry, false)
    SHOWN_VALUE(bool, isStored, false)
    SHOWN_VALUE(bool, busy, false)

public:
    using AttemptPtr = std::shared_ptr<RatingAttempt>;
    /// Gives the game's one attempt, made with `value` if there was none; null when it cannot be kept.
    using Remember = std::function<AttemptPtr(int value)>;
    using Validity = std::function<bool()>;

    /// Without `pending` the player has not decided yet. The panel closes once `valid` no longer holds.
    void Open(const ResultsContext& account, const QUuid& game, AttemptPtr pending, Remember remember,
              Validity valid = {});
    Q_INVOKABLE void Close() { hide(element()); }
    Q_INVOKABLE void Choose(int value);
    Q_INVOKABLE void Submit();
    /// Asks for the state of the vote again.
    Q_INVOKABLE void Refresh();

protected:
    void OnCreated() override;
    void OnFrame() override;
    void OnHidden() override;

private:
    bool IsCurrent() const { return IsActive() && m_account && m_account->IsCurrent() && (!m_valid || m_valid()); }
    /// The vote is not known to be stored.
    bool IsOpenVote() const { return !(m_vote && m_vote->HasVoted) && !(m_attempt && m_attempt->Confirmed); }
    /// The vote can be given now.
    bool IsLive() { return m_vote && m_clock && IsOpenVote() && m_clock->Remaining(Time::Real()) > 0; }
    void ShowControls();

    Scope BeginRequest(const QString& news);
    Task<> ReadAsync();
    Task<> SendAsync(AttemptPtr attempt);

    std::optional<ResultsContext> m_account;
    QUuid m_game;
    Validity m_valid;
    Remember m_remember;
    AttemptPtr m_attempt;
    std::optional<RatingStatus> m_vote;
    std::optional<RatingClock> m_clock;
    int m_selected = 0;
    LoadScope m_request{this};
};

} // namespace Dravelin::Results
