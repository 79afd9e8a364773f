#include "clans/records/ClanRecordsPanel.h"

#include "clans/client/ClanJson.h"
#include "clans/client/ClanRights.h"
#include "social/profile/PublicProfileNavigation.h"

namespace Dravelin::Clans {

QML_COMPONENT(ClanRecordsPanel)

static_assert(int(ClanSection::Overview) == ClanRecordsPanel::Overview);

namespace {

QString TitleOf(int section) {
    static const QStringList titles{"دستاوردهای کلن",
                                    "دریافت‌شده‌های کلن",
                                    "اتفاقات کلن",
                                    "گردش خزانه",
                                    "سهمیه‌های کلن",
                                    "کاربران ویژه کلن",
                                    "فعالیت روزانه",
                                    "رتبه‌بندی اعضا",
                                    "آمار کلن"};
    return titles.value(section);
}

/// Where the page after this row begins.
ClanPageQuery NextQuery(ClanPageQuery query, const ClanRow& last, ClanSection section) {
    switch (section) {
    case ClanSection::Daily: query.BeforeDate = last.Key; break;
    case ClanSection::Activity:
        query.AfterValue = last.Number("SortValue");
        query.AfterUserId = last.UserId;
        query.AsOfDate = ClanJson::BusinessDate(last.Data, "AsOfDate");
        break;
    default: query.LastId = last.Id;
    }
    return query;
}

} // namespace

void ClanRecordsPanel::OnCreated() {
    connect(window->pages, &ClanMemberPages::changed, this, [this] {
        const auto& permissions = window->pages->Permissions();
        const auto account = ClanContext::ReadCurrent();
        if (permissions && account)
            SetClan(*account, window->ClanId(), permissions->CanTransfer);
        else if (!account || window->ClanId() != m_clan)
            LeaveClan();
    });
}

void ClanRecordsPanel::SetClan(const ClanContext& account, int clanId, bool playerMayClaim) {
    if (!m_account || m_account->Session != account.Session || m_clan != clanId)
        LeaveClan();
    m_account = account;
    m_clan = clanId;
    Publish(mayClaim, playerMayClaim);
}

void ClanRecordsPanel::LeaveClan() {
    Hide();
    m_account.reset();
    m_clan = 0;
    Publish(mayClaim, false);
}

void ClanRecordsPanel::OpenRecords(int newSection) {
    if (!m_account || !m_account->IsCurrent() || newSection < Achievements || newSection > Overview)
        return;
    // The rows of the section before must not be drawn as this one's.
    EmptyRows();
    Publish(section, newSection);
    Publish(hasCards, HasCards(ClanSection(newSection)));
    Publish(title, TitleOf(newSection));
    show(element());
    m_pages.Refresh();
}

void ClanRecordsPanel::RankBy(int newMetric, int newPeriod) {
    Publish(metric, newMetric);
    Publish(period, newPeriod);
    if (section == Activity)
        m_pages.Refresh();
}

void ClanRecordsPanel::OnHidden() {
    EmptyRows();
    m_pages.Clear();
}

Task<> ClanRecordsPanel::LoadRecords(PagedLoad::Part part) {
    if (!m_account || !m_account->IsCurrent() || !IsActive())
        co_return;
    const auto load = m_pages.Begin(part, m_account->Ended());
    if (part == PagedLoad::First)
        EmptyRows();
    m_pages.Tell("در حال دریافت…");
    try {
        const auto page = co_await load(ReadPage(load));
        if (page.IsFailure())
            co_return m_pages.Fail(ErrorText(page.Error()));
        m_rows.Append(page.Value());
        m_pages.Tell(m_rows.Records().isEmpty() ? "موردی ثبت نشده است." : "");
    } catch (const std::exception&) {
        load.ThrowIfOver();
        m_pages.Fail("دریافت فهرست انجام نشد؛ دوباره تلاش کنید.");
    }
}

Task<ApiResult<QList<ClanRecordView>>> ClanRecordsPanel::ReadPage(Scope load) {
    using Views = QList<ClanRecordView>;
    const ClanContext& account = *m_account;
    const auto shown = ClanSection(section);
    if (shown == ClanSection::Overview) {
        const auto stats = co_await load(account.Client.Stats(m_clan, load.Token()));
        co_return stats.IsSuccess() ? ApiResult<Views>::Ok(OverviewRows(stats.Value())) : stats.Error();
    }
    ClanPageQuery query = m_pages.NextCursor().value_or(ClanPageQuery());
    query.Metric = metric;
    query.Days = Periods[period];
    const auto page = co_await load(account.Client.Page(m_clan, shown, query, load.Token()));
    if (page.IsFailure())
        co_return page.Error();
    Views views;
    for (const ClanRow& row : page.Value()) {
        Require(m_rows.IndexOf(row.Key) < 0, "A record came twice.");
        views.append(ClanRecordView::Of(row, shown));
    }
    if (shown != ClanSection::Achievements && views.size() == ClanPageQuery::Size)
        m_pages.Continue(NextQuery(query, page.Value().last(), shown));
    else
        m_pages.Continue({});
    co_return ApiResult<Views>::Ok(views);
}

void ClanRecordsPanel::RowClicked(const QString& key) {
    const int row = m_rows.IndexOf(key);
    if (row < 0 || m_pages.IsLoading())
        return;
    const ClanRecordView& record = m_rows.Records()[row];
    const auto isStillShown = [this, view = m_view] { return m_view == view; };
    if (section == Achievements)
        Forget(Claim(record));
    else if (auto* profiles = Social::PublicProfileNavigation::instance.get(); profiles && record.userId > 0)
        profiles->Open(element(), record.userId, isStillShown);
}

Task<> ClanRecordsPanel::Claim(ClanRecordView achievement) {
    if (claiming || !m_account || !m_account->IsCurrent() || !mayClaim || !achievement.canClaim ||
        achievement.id > std::numeric_limits<int>::max())
        co_return;
    const ClanContext owner = *m_account;
    const int clan = m_clan;
    const Scope claim(this, owner.Ended());
    Publish(claiming, true);
    const auto end = claim.AtEnd([this] { Publish(claiming, false); });

    const auto gems = co_await claim(owner.Client.Claim(clan, int(achievement.id), owner.Ended()));
    if (m_clan != clan)
        co_return;
    Forget(window->RefreshStats());
    if (!IsOpen() || section != Achievements)
        co_return;
    // Whatever has become of it, the list says which achievements are claimed.
    co_await claim(LoadRecords(PagedLoad::First));
    const QString outcome = gems.IsSuccess() ? "دستاورد کلن دریافت شد."
                            : gems.Error().OperationMayHaveCompleted
                                ? "نتیجه دریافت مشخص نیست؛ وضعیت دستاورد را بروز کنید."
                                : ErrorText(gems.Error());
    if (m_pages.CanRetry())
        m_pages.Fail(outcome + '\n' + m_pages.Status());
    else
        m_pages.Tell(outcome);
}

} // namespace Dravelin::Clans
