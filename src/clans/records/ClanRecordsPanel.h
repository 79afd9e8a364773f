#pragma once

#include "clans/records/ClanRecordView.h"
#include "clans/window/ClanFeaturesController.h"
#include "ui/lists/PagedLoad.h"
#include "ui/lists/RecordRows.h"

namespace Dravelin::Clans {

/// The records of the clan that the window shows, one section at a time, and the claims of its achievements.
class ClanRecordsPanel : public Component {
    Q_OBJECT
    Q_PROPERTY(QAbstractItemModel* rows READ Rows CONSTANT)
    Q_PROPERTY(Dravelin::PagedLoad* pages READ Pages CONSTANT)
    REFERENCE(Dravelin::Clans::ClanFeaturesController, window)

    /// A `Section`.
    SHOWN_VALUE(int, section, Achievements)
    SHOWN_VALUE(bool, hasCards, true)
    SHOWN_VALUE(QString, title, {})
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
    PagedLoad* Pages() { return &m_pages; }

    /// Shows the panel, once it is known what the player may do in the clan.
    Q_INVOKABLE void OpenRecords(int newSection);
    Q_INVOKABLE void Hide() { hide(element()); }
    Q_INVOKABLE void RankBy(int newMetric, int newPeriod);
    /// Claims the achievement of that row, or opens its player's card.
    Q_INVOKABLE void RowClicked(const QString& key);

    bool IsOpen() const { return IsActive(); }

protected:
    void OnCreated() override;
    void OnHidden() override;

private:
    /// Another clan or account closes the panel.
    void SetClan(const ClanContext& account, int clanId, bool playerMayClaim);
    /// Closes the panel, which then opens for no clan.
    void LeaveClan();
    void EmptyRows() { m_rows.Set({}), ++m_view; }
    Task<> LoadRecords(PagedLoad::Part part);
    Task<ApiResult<QList<ClanRecordView>>> ReadPage(Scope load);
    Task<> Claim(ClanRecordView achievement);

    RowList m_rows;
    /// Raised whenever the rows are emptied.
    quint64 m_view = 0;
    std::optional<ClanContext> m_account;
    int m_clan = 0;
    PagesAfter<ClanPageQuery> m_pages{this, [this](auto part) { return LoadRecords(part); }};
};

} // namespace Dravelin::Clans
