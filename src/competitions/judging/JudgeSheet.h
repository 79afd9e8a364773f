#pragma once

#include "competitions/judging/CompetitionClient.h"
#include "competitions/judging/CompetitionRecords.h"
#include "core/Scope.h"

#include <QObject>

namespace Dravelin::Competitions {

/// One judge's ratings of the players that are tied for a prize. A moment after each change it saves a draft, and on
/// request the final sheet. A submission whose answer was lost is asked after, and only sent again as it was. Whoever
/// keeps the sheet calls `Tick` each frame while the round is open.
class JudgeSheet : public QObject, public ScopeOwner {
    Q_OBJECT

public:
    JudgeSheet(CompetitionClient client, QUuid competition);
    ~JudgeSheet() override { EndScopes(); }

    const QUuid Competition;

    /// These do nothing unless the sheet is `Editable`.
    void Select(int user, int value);
    void Clear(int user);
    /// Those without a rating get no vote.
    void RequestFinal();

    /// The next step, if it is due.
    void Tick();
    /// One step at a time. With `forceRead` it need not be due, and follows the one under way.
    Task<> Pump(bool forceRead);

    /// What the backend has told last, if anything.
    const std::optional<JudgeState>& State() const { return m_state; }
    /// The judge's own ratings by user, saved or not.
    const QMap<int, int>& Choices() const { return m_choices; }
    /// How things stand, for the judge.
    const QString& Status() const { return m_status; }
    /// Seconds until the round is over. The backend's clock sets it; the device's can neither lengthen nor shorten it.
    double Remaining() const;
    bool Editable() const;
    bool Busy() const { return m_isBusy; }
    /// A submission is under way, or nobody knows yet whether it has arrived.
    bool HasPending() const { return m_pending.has_value(); }
    /// The backend has refused the account; only a forced step asks again.
    bool IsAccessDenied() const { return m_isAccessDenied; }

signals:
    void Changed();

private:
    struct Ballot {
        QUuid judgeRoundId;
        int expectedDraftRevision = 0;
        QList<JudgeRating> ratings;
        /// Kept whenever it is sent again, so that it counts once.
        QUuid requestId;
        RECORD(judgeRoundId, expectedDraftRevision, ratings, requestId)
    };
    struct Submission {
        Ballot Body;
        bool Final = false;
        /// `m_edits` at that moment.
        int EditVersion = 0;
    };

    struct Acknowledgement;

    bool IsDirty() const { return m_edits != m_savedEdits; }
    bool HasToSend() const { return IsDirty() || m_isFinalRequested; }
    QString Root() const { return "public-competitions/" + Competition.toString(QUuid::WithoutBraces); }
    void NoteEdit();
    /// The next step comes in so many seconds, unless one is under way.
    void Schedule(double seconds);
    void TakeSavedSheet();

    /// What is due now; gives the seconds until the next step.
    Task<double> Step(Scope step);
    Task<> Read(Scope step, bool replace);
    Task<> Submit(Scope step);
    Task<> Settle(Scope step);
    Task<> Acknowledge(Scope step, ApiResult<Acknowledgement> result);
    Submission Snapshot() const;
    double PauseAfterAnswer() const;
    void Refuse(const ApiError& refusal);

    CompetitionClient m_client;
    std::optional<JudgeState> m_state;
    QMap<int, int> m_choices;
    QString m_status = "در حال دریافت برگه…";
    bool m_isBusy = false;
    Completion<> m_stepEnd;
    bool m_isFinalRequested = false;
    bool m_isAccessDenied = false;
    /// What the backend has must replace the sheet before anything else.
    bool m_needsReload = false;
    std::optional<Submission> m_pending;
    /// How often the sheet was changed since it was loaded, and how many of these changes are saved.
    int m_edits = 0;
    int m_savedEdits = 0;
    /// The Time::Real() at which the round is over.
    double m_end = 0;
    /// The Time::Real() of the next step.
    double m_due = 0;
};

} // namespace Dravelin::Competitions
