#pragma once

#include "competitions/judging/CompetitionClient.h"
#include "competitions/judging/CompetitionRecords.h"
#include "core/Scope.h"
#include "core/Throttle.h"
#include "engine/scene/Component.h"
#include "ui/lists/RecordRows.h"

namespace Dravelin::Competitions {

/// A prize as the list shows it.
struct CompetitionAwardRow {
    int rank = 0;
    QString name;
    QString title;
    qint64 diamonds = 0;
    /// The key of the card's picture, if it has one.
    QString picture;
    bool isGranted = false;
    RECORD(rank, name, title, diamonds, picture, isGranted)

    CompetitionAwardRow() = default;
    CompetitionAwardRow(const AwardRow& award, const QString& recipient);
    bool operator==(const CompetitionAwardRow&) const = default;
};

/// The prizes of one game of a public competition, followed until they are paid and everybody's name is known. Whoever
/// opens it has its `Page` make it; it then shows itself.
class CompetitionResultPanel : public Component {
    Q_OBJECT
    SCENE_INSTANCE(CompetitionResultPanel, instance)
    Q_PROPERTY(QAbstractItemModel* rows READ Rows CONSTANT)

    SHOWN_VALUE(QString, status, {})
    /// `status` says that nothing could be read.
    SHOWN_VALUE(bool, failed, false)
    SHOWN_VALUE(bool, busy, false)
    SHOWN_VALUE(bool, isSettled, false)
    /// The user has not played, and may be one of the judges.
    SHOWN_VALUE(bool, mayJudge, false)

public:
    /// `openJudging` opens the judge's sheet.
    void Open(const CompetitionContext& account, QUuid game, QUuid competition, std::function<void()> openJudging);
    Q_INVOKABLE void Close() { hide(element()); }
    Q_INVOKABLE void Refresh();
    Q_INVOKABLE void Judge() const;

    QAbstractItemModel* Rows() { return &m_rows; }

protected:
    void OnFrame() override;
    void OnHidden() override { Reset(); }

private:
    void Reset();
    Task<> Load();
    void ShowResult(const AwardResult& result, const std::optional<Results::Scoreboard>& board);

    std::optional<CompetitionContext> m_account;
    QUuid m_game;
    QUuid m_competition;
    std::function<void()> m_openJudging;
    bool m_hasNames = false;
    bool m_isBalanceRead = false;
    Throttle m_nextLoad{3};
    RecordRows<CompetitionAwardRow, &CompetitionAwardRow::rank> m_rows;
    LoadScope m_load{this};
};

} // namespace Dravelin::Competitions
