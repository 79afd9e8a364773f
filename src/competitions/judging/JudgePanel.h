#pragma once

#include "competitions/judging/JudgeSheet.h"
#include "engine/scene/Component.h"
#include "ui/lists/RecordRows.h"

namespace Dravelin::Competitions {

/// A candidate of a judge's sheet.
struct JudgeRow {
    int userId = 0;
    /// Empty until it is known, and nothing can be rated before.
    QString name;
    QString picture;
    int gameScore = 0;
    /// 0 without one.
    int rating = 0;
    RECORD(userId, name, picture, gameScore, rating)

    bool operator==(const JudgeRow&) const = default;
};

/// The window in which a judge rates the players that are tied. Whoever opens it has its `Page` make it; it then shows
/// itself. The sheet can be made final once the game's scoreboard has confirmed every candidate.
class JudgePanel : public Component {
    Q_OBJECT
    SCENE_INSTANCE(JudgePanel, instance)
    Q_PROPERTY(QAbstractItemModel* rows READ Rows CONSTANT)

    SHOWN_VALUE(QString, status, {})
    /// Whole seconds until the round is over.
    SHOWN_VALUE(int, remaining, 0)
    SHOWN_VALUE(bool, canRate, false)
    SHOWN_VALUE(bool, canFinalize, false)
    SHOWN_VALUE(bool, isFinal, false)
    SHOWN_VALUE(bool, busy, false)

public:
    /// `onClose` is called when the window is closed, but not when it goes with the account.
    void Open(CompetitionContext account, const std::shared_ptr<JudgeSheet>& sheet, QUuid game,
              std::function<void()> onClose);
    Q_INVOKABLE void Close();
    Q_INVOKABLE void Rate(int user, int value);
    Q_INVOKABLE void Clear(int user);
    Q_INVOKABLE void Finalize();
    Q_INVOKABLE void Refresh();

    /// Null while the window is closed.
    QUuid Game() const { return m_game; }
    /// The judging was over before the window was opened.
    bool IsReview() const { return m_isReview; }
    QAbstractItemModel* Rows() { return &m_rows; }

protected:
    void OnFrame() override;
    void OnHidden() override { Reset(); }

private:
    void Reset();
    void ShowSheet();
    void ShowCandidates();
    void ShowRatings();
    Task<> RefreshAsync();
    Task<> LoadNamesAsync();
    void ShowNames(const Results::Scoreboard& board);

    std::optional<CompetitionContext> m_account;
    std::shared_ptr<JudgeSheet> m_sheet;
    QUuid m_game;
    std::function<void()> m_closed;
    bool m_isReview = false;
    /// The sheet's, as they are shown.
    QMap<int, int> m_candidates;
    /// The scoreboard has every candidate, with the score that the sheet names.
    bool m_hasNames = false;
    /// The highest score first.
    RecordRows<JudgeRow, &JudgeRow::userId> m_rows;
    LoadScope m_names{this};
};

} // namespace Dravelin::Competitions
