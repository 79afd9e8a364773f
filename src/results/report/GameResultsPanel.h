#pragma once

#include "core/Scope.h"
#include "core/Throttle.h"
#include "engine/scene/Component.h"
#include "results/report/JudgingNeighbour.h"
#include "results/report/ResultRow.h"
#include "ui/lists/RecordRows.h"

namespace Dravelin::Results {

/// The window of one finished game, with its scoreboard, the player's own score and statistics, and the list of past
/// games. Whoever opens it first has its `Page` make it; it then shows itself.
class GameResultsPanel : public Component {
    Q_OBJECT
    SCENE_INSTANCE(GameResultsPanel, instance)
    Q_PROPERTY(QAbstractItemModel* rows READ Rows CONSTANT)

    SHOWN_VALUE(int, view, Board)
    /// What the list is of, what it comes to, and how things stand with it.
    SHOWN_VALUE(QString, subtitle, {})
    SHOWN_VALUE(QString, summary, {})
    SHOWN_VALUE(QString, status, {})
    /// `status` says why there is nothing to show.
    SHOWN_VALUE(bool, failed, false)
    SHOWN_VALUE(bool, busy, false)
    /// The player did not play, and so has no score and no statistics.
    SHOWN_VALUE(bool, isOutsider, false)
    SHOWN_VALUE(bool, canRate, false)
    /// There are games older than those in the list.
    SHOWN_VALUE(bool, hasOlder, false)

public:
    enum View { Board, Score, Statistics, History };
    Q_ENUM(View)

    /// Opens the vote on a game.
    std::function<void(QUuid game)> RequestRating;

    /// `ready` is its scoreboard, if that is there already. The window closes by itself once `valid` says no. `onClose`
    /// is called when the player closes the result of a game that he has played in.
    void OpenGame(ResultsContext account, QUuid id, std::optional<Scoreboard> ready = {},
                  std::function<bool()> valid = {}, std::function<void(QUuid game)> onClose = {});
    void OpenHistory(ResultsContext account) { OpenHistoryPage(std::move(account), NewestPage); }
    void CloseSilently();

    bool IsOpen() const { return IsActive() && m_account; }
    QAbstractItemModel* Rows() { return &m_rows; }

    /// A game that was chosen from the history gives way to that.
    Q_INVOKABLE void Close();
    Q_INVOKABLE void ShowTab(int tab);
    Q_INVOKABLE void ShowHistory();
    Q_INVOKABLE void ShowOlder();
    Q_INVOKABLE void Refresh();
    Q_INVOKABLE void Rate();
    Q_INVOKABLE void Select(const QString& row);

protected:
    void OnFrame() override;
    void OnHidden() override { Reset(); }

private:
    enum CompetitionRow { PublicCompetition = -1, OfficialCompetition = -2 };
    static constexpr qint64 NewestPage = -1;

    bool IsCurrent() const { return IsOpen() && m_account->IsCurrent() && (!m_valid || m_valid()); }
    void Reset();
    void Open(ResultsContext account, View first);
    void OpenHistoryPage(ResultsContext account, qint64 cursor);
    void Fail(const QString& reason);

    // Loading.
    Scope Begin();
    Task<> LoadGame(std::optional<Scoreboard> ready);
    Task<> LoadHistory(qint64 cursor);
    Task<> RefreshQuietly();
    /// Whether competitions have the game's result.
    bool TakeLocal();
    bool MayChange() const;

    // Showing.
    void Render();
    QList<ResultRow> BoardRows() const;
    QList<ResultRow> ScoreRows(const PlayerResult& player) const;
    static QList<ResultRow> StatisticRows(const PlayerResult& player);
    QList<ResultRow> PrivateRows();

    std::optional<ResultsContext> m_account;
    std::function<bool()> m_valid;
    std::function<void(QUuid)> m_closed;

    QUuid m_game;
    std::optional<Scoreboard> m_board;
    /// None until it was asked for, or when it contradicts the scoreboard.
    std::optional<ApiResult<PersonalResult>> m_mine;
    QList<HistoryEntry> m_history;
    /// The cursors of the page shown, or that the game was chosen from, and of the one after it.
    std::optional<qint64> m_page;
    std::optional<qint64> m_next;

    RecordRows<ResultRow, &ResultRow::id> m_rows;
    LoadScope m_load{this};
    LoadScope m_refresh{this};
    bool m_isRefreshing = false;
    Throttle m_nextRefresh{5};
};

} // namespace Dravelin::Results
