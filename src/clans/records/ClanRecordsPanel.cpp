#include "clans/records/ClanRecordsPanel.h"

#include "clans/client/ClanJson.h"
#include "clans/client/ClanRights.h"
#include "social/profile/PublicProfileNavigation.h"

namespace Dravelin::Clans {

QML_COMPONENT(ClanRecordsPanel)

static_assert(int(ClanSection::Overview) == ClanRecordsPanel::Overview);

namespace {

/// The service has refused to give the records.
struct Refusal : std::runtime_error {
    explicit Refusal(const ApiError& error) : std::runtime_error("The records were refused."), text(ErrorText(error)) {}
    QString text;
};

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
void Continue(ClanPageQuery& query, const ClanRow& last, ClanSection section) {
    switch (section) {
    case ClanSection::Daily: query.BeforeDate = last.Key; break;
    case ClanSection::Activity:
        query.AfterValue = last.Number("SortValue");
        query.AfterUserId = last.UserId;
        query.AsOfDate = ClanJson::BusinessDate(last.Data, "AsOfDate");
        break;
    default: query.LastId = last.Id;
    }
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
    BeginAgain();
    Publish(section, newSection);
    Publish(hasCards, HasCards(ClanSection(newSection)));
    Publish(title, TitleOf(newSection));
    show(element());
    Refresh();
}

void ClanRecordsPanel::RankBy(int newMetric, int newPeriod) {
    Publish(metric, newMetric);
    Publish(period, newPeriod);
    if (section == Activity)
        Refresh();
}

void ClanRecordsPanel::OnHidden() {
    BeginAgain();
    Publish(status, {});
    Publish(canRetry, false);
}

void ClanRecordsPanel::BeginAgain() {
    m_rows.Set({});
    m_query = {.Metric = metric, .Days = Periods[period]};
    m_hasMore = false;
}

Task<> ClanRecordsPanel::LoadRecords(bool reset) {
    if (!m_account || !m_account->IsCurrent() || !IsActive() || (!reset && (busy || !m_hasMore)))
        co_return;
    const Scope read = m_read.Begin(m_account->Ended());
    m_isReset = reset;
    if (reset)
        BeginAgain();
    Publish(busy, true);
    Publish(canRetry, false);
    Publish(canLoadMore, false);
    Publish(status, "در حال دریافت…");
    const auto end = read.AtEnd([this] {
        Publish(busy, false);
        Publish(canLoadMore, m_hasMore && !canRetry);
    });
    try {
        m_rows.Append(co_await read(ReadPage(read)));
        Publish(status, m_rows.Records().isEmpty() ? "موردی ثبت نشده است." : "");
    } catch (const Refusal& refusal) {
        Fail(refusal.text);
    } catch (const std::exception&) {
        read.ThrowIfOver();
        Fail("دریافت فهرست انجام نشد؛ دوباره تلاش کنید.");
    }
}

Task<QList<ClanRecordView>> ClanRecordsPanel::ReadPage(Scope read) {
    const ClanContext& account = *m_account;
    const auto shown = ClanSection(section);
    if (shown == ClanSection::Overview) {
        const auto stats = co_await read(account.Client.Stats(m_clan, read.Token()));
        if (stats.IsFailure())
            throw Refusal(stats.Error());
        co_return OverviewRows(stats.Value());
    }
    const auto page = co_await read(account.Client.Page(m_clan, shown, m_query, read.Token()));
    if (page.IsFailure())
        throw Refusal(page.Error());
    QList<ClanRecordView> views;
    for (const ClanRow& row : page.Value()) {
        Require(m_rows.IndexOf(row.Key) < 0, "A record came twice.");
        views.append(ClanRecordView::Of(row, shown));
    }
    if (!views.isEmpty())
        Continue(m_query, page.Value().last(), shown);
    m_hasMore = shown != ClanSection::Achievements && views.size() == ClanPageQuery::Size;
    co_return views;
}

void ClanRecordsPanel::Fail(const QString& text) {
    Publish(status, text);
    Publish(canRetry, true);
}

void ClanRecordsPanel::RowClicked(const QString& key) {
    const int row = m_rows.IndexOf(key);
    if (row < 0 || busy)
        return;
    const ClanRecordView& record = m_rows.Records()[row];
    const auto isStillShown = [this, key, shown = section] { return section == shown && m_rows.IndexOf(key) >= 0; };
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
    co_await claim(LoadRecords(true));
    const QString outcome = gems.IsSuccess() ? "دستاورد کلن دریافت شد."
                            : gems.Error().OperationMayHaveCompleted
                                ? "نتیجه دریافت مشخص نیست؛ وضعیت دستاورد را بروز کنید."
                                : ErrorText(gems.Error());
    Publish(status, canRetry ? outcome + '\n' + status : outcome);
}

} // namespace Dravelin::Clans
