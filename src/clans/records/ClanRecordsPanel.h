#pragma once

#include "clans/client/ClanContext.h"
#include "clans/records/ClanRecordView.h"
#include "core/Scope.h"
#include "engine/scene/Component.h"
#include "ui/lists/RecordRows.h"

namespace Dravelin::Clans {

/// A clan's records, one section at a time, and the claims of its achievements. The clan's window says whose records
/// they are, and answers the signals.
class ClanRecordsPanel : public Component {
    Q_OBJECT
    Q_PROPERTY(QAbstractItemModel* rows READ Rows CONSTANT)

    /// A `Section`.
    SHOWN_VALUE(int, section, Achievements)
    SHOWN_VALUE(bool, hasCards, true)
    SHOWN_VALUE(QString, title, {})
    SHOWN_VALUE(QString, status, {})
    SHOWN_VALUE(bool, busy, false)
    SHOWN_VALUE(bool, canRetry, false)
    SHOWN_VALUE(bool, canLoadMore, false)
    SHOWN_VALUE(bool, mayClaim, false)
    SHOWN_VALUE(bool, claiming, false)

    // What the members are ranked by: a metric of the service, and one of `Periods`.
    SHOWN_VALUE(int, metric, 0)
    SHOWN_VALUE(int, period, 0)

public:
    /// `ClanSection`, for scenes.
    enum Section { Achievements, Received, Events, Treasury, Quotas, Assignments, Daily, Activity, Overview };
    Q_ENUM(Section)
    /// In days; 0 is all time.
    static constexpr int Periods[] = {0, 7, 30};

    using RowList = RecordRows<ClanRecordView, &ClanRecordView::key>;
    RowList* Rows() { return &m_rows; }

    /// Tells whose records to show, as soon as it is known whether the player may claim that clan's achievements.
    /// Another clan or account closes the panel.
    void SetClan(const ClanContext& account, int clanId, bool playerMayClaim);
    /// Closes the panel, which then opens for no clan.
    void LeaveClan();

    /// Shows the panel, unless there is no clan.
    Q_INVOKABLE void OpenRecords(int newSection);
    Q_INVOKABLE void Hide() { hide(element()); }
    Q_INVOKABLE void Refresh() { Forget(LoadRecords(true)); }
    Q_INVOKABLE void LoadMore() { Forget(LoadRecords(false)); }
    /// Reads again what could not be read.
    Q_INVOKABLE void Retry() { Forget(LoadRecords(m_isReset)); }
    Q_INVOKABLE void RankBy(int newMetric, int newPeriod);
    /// Claims the achievement of that row, or tells whose profile is wanted.
    Q_INVOKABLE void RowClicked(const QString& key);

    bool IsOpen() const { return IsActive(); }
    /// Changes when the shown rows are read anew and when the panel closes. Whoever answers a signal after a wait asks
    /// whether it is still the same.
    qint64 Generation() const { return m_generation; }
    /// For what came of a signal.
    void SetStatus(const QString& text) { Publish(status, text); }

signals:
    void playerChosen(int userId);
    /// A claim may have brought gems or quotas.
    void treasuryChanged();

protected:
    void OnHidden() override;

private:
    Task<> LoadRecords(bool reset);
    Task<QList<ClanRecordView>> ReadPage(Scope read);
    Task<> Claim(ClanRecordView achievement);
    void BeginAgain();
    void Fail(const QString& text);

    RowList m_rows;
    std::optional<ClanContext> m_account;
    int m_clan = 0;
    ClanPageQuery m_query;
    bool m_hasMore = false;
    /// The last read began from the first page.
    bool m_isReset = true;
    qint64 m_generation = 0;
    LoadScope m_read{this};
};

} // namespace Dravelin::Clans
