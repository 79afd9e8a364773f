#include "clans/window/ClanFeaturesController.h"

#include "clans/client/ClanNames.h"

namespace Dravelin::Clans {

QML_COMPONENT(ClanFeaturesController)

namespace {

constexpr auto OutdatedStats = "آمار تازه دریافت نشد؛ پیش از تکرار پاداش، موجودی را دوباره بررسی کنید.";

} // namespace

void ClanFeaturesController::OnCreated() {
    connect(pages, &ClanMemberPages::told, this, &ClanFeaturesController::Tell);
    connect(pages, &ClanMemberPages::changed, this, [this] {
        // It stays known while the members are read anew.
        if (pages->Permissions() || !m_visit)
            Publish(canOpenRecords, pages->Permissions().has_value());
    });
    connect(actions, &ClanMemberActions::told, this, &ClanFeaturesController::Tell);
    connect(actions, &ClanMemberActions::rewarded, this, [this](int user) {
        Forget(RefreshStats());
        Forget(RefreshOwnAfterReward(user));
    });
    connect(actions, &ClanMemberActions::membershipChanged, this, [this] {
        Forget(RefreshSummary());
        // A special user who leaves gives a quota back.
        Forget(RefreshStats());
    });
}

Task<> ClanFeaturesController::OpenClanAsync(int id) {
    if (id < 1)
        co_return;
    m_wanted = id;
    Leave();
    emit opened();
    if (!BindContext())
        co_return;
    const ClanContext account = *m_account;
    if (m_isOwnRefreshPending)
        Forget(RefreshOwnAfterReward(account.UserId));
    const Scope view = m_view.Begin(account.Ended());
    m_visit = ClanVisit{account, id, view};
    Tell("در حال دریافت اطلاعات کلن…");
    Publish(busy, true);
    const auto end = view.AtEnd([this] { Publish(busy, false); });

    actions->Open(*m_visit);
    const ClanClient& client = account.Client;
    const auto summary = Share(client.Summary(id, view.Token()));
    const Scope reading = m_stats.Begin(view.Token());
    const auto stats = Share(client.Stats(id, reading.Token()));
    const auto members = Share(pages->Open(*m_visit));
    const auto badges = Share(client.Badges(id, view.Token()));
    co_await view(members);
    const ApiResult<Clan> read = co_await view(summary);
    const ApiResult<ClanStats> counted = co_await view(stats);
    if (read.IsFailure())
        co_return SetFailure(Reading::Clan, ErrorText(read.Error()));

    Clan clan = read.Value();
    clan.ClansMembers = pages->Rows();
    clan.ClansAchivements.clear();
    emit clanRead(clan);
    Tell(
        !pages->Error().isEmpty() ? pages->Error()
        : m_hasNoEconomy
            ? "اطلاعات پیگیری پاداش قابل خواندن نیست؛ بخش‌های نمایشی در دسترس‌اند."
            : "");
    // A change may have had the treasury read again meanwhile.
    if (!reading.IsOver())
        ShowStats(counted, counted.IsFailure() ? ErrorText(counted.Error()) : QString());
    if (const auto list = co_await view(badges); list.IsSuccess())
        emit badgesRead(list.Value());
}

bool ClanFeaturesController::BindContext() {
    const auto current = ClanContext::ReadCurrent();
    if (current && m_account && current->Session == m_account->Session)
        return true;
    ResetAccount();
    if (!current) {
        SetFailure(Reading::Clan, "سرویس کلن در دسترس نیست؛ دوباره وارد حساب شوید یا اتصال را بررسی کنید.");
        return false;
    }
    m_account = current;
    m_session.Watch(current->Session, [this] {
        ResetAccount();
        Tell("نشست حساب تغییر کرده است.");
    });
    m_hasNoEconomy = !actions->BindAccount(*current);
    return true;
}

void ClanFeaturesController::ResetAccount() {
    Leave();
    m_session.Stop();
    m_account.reset();
    actions->LeaveAccount();
    m_isOwnRefreshPending = false;
}

void ClanFeaturesController::Leave() {
    ++m_generation;
    m_view.End();
    m_visit.reset();
    actions->Leave();
    pages->Leave();
    SetCounts({});
    m_failures.clear();
    Tell({});
}

Task<> ClanFeaturesController::RefreshSummary() {
    if (!m_visit)
        co_return;
    const ClanVisit visit = *m_visit;
    const Scope reading = m_summary.Begin(visit.View.Token());
    const auto summary = co_await reading(visit.Account.Client.Summary(visit.ClanId, reading.Token()));
    if (summary.IsSuccess())
        emit countsRead(summary.Value());
}

Task<> ClanFeaturesController::RefreshStats() {
    if (!m_visit)
        co_return;
    const ClanVisit visit = *m_visit;
    const Scope reading = m_stats.Begin(visit.View.Token());
    const auto stats = co_await reading(visit.Account.Client.Stats(visit.ClanId, reading.Token()));
    ShowStats(stats, stats.IsFailure() ? OutdatedStats : "");
}

void ClanFeaturesController::ShowStats(const ApiResult<ClanStats>& stats, const QString& failure) {
    SetFailure(Reading::Stats, failure);
    if (stats.IsSuccess())
        SetCounts(stats.Value());
}

Task<> ClanFeaturesController::RefreshOwnAfterReward(int user) {
    if (!m_account || user != m_account->UserId)
        co_return;
    const ClanContext account = *m_account;
    const Scope refresh(this, account.Ended());
    m_isOwnRefreshPending = !co_await refresh(account.RefreshOwn(account.Ended()));
    SetFailure(Reading::Account, !m_isOwnRefreshPending ? ""
                                 : actions->hasPendingReward
                                     ? OutdatedStats
                                     : "پاداش ثبت شد؛ دریافت اطلاعات تازه حساب انجام نشد. دوباره دریافت کنید.");
}

void ClanFeaturesController::SetCounts(const std::optional<ClanStats>& stats) {
    const auto shown = [&](qint64 ClanStats::* count) { return stats ? GroupedNumber(*stats.*count) : Unknown; };
    Publish(gem, shown(&ClanStats::TreasuryDiamonds));
    Publish(quotaTotal, shown(&ClanStats::AchievementQuotaTotal));
    Publish(quotaAvailable, shown(&ClanStats::AvailableQuotaCount));
    Publish(extraStats, !stats ? QString()
                               : QString("سهمیه مانده: %1 • قفل شده: %2 • روز فعال: %3 • فعال ۷ روز: %4 • ۳۰ روز: %5")
                                     .arg(stats->AchievementQuotaRemaining)
                                     .arg(stats->LockedQuotaCount)
                                     .arg(stats->ActiveDays)
                                     .arg(stats->ActiveMembers7Days)
                                     .arg(stats->ActiveMembers30Days));
}

void ClanFeaturesController::Tell(const QString& text) {
    m_told = text;
    ShowStatus();
}

void ClanFeaturesController::SetFailure(Reading what, const QString& text) {
    m_failures.remove(what);
    if (!text.isEmpty()) {
        m_told.clear();
        m_failures[what] = text;
    }
    ShowStatus();
}

void ClanFeaturesController::ShowStatus() {
    QStringList lines = m_failures.values();
    if (!m_told.isEmpty())
        lines.prepend(m_told);
    lines.removeDuplicates();
    Publish(status, lines.join('\n'));
    Publish(canRetry, !m_failures.isEmpty());
}

} // namespace Dravelin::Clans
