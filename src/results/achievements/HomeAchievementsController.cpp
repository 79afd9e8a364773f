#include "results/achievements/HomeAchievementsController.h"

namespace Dravelin::Achievements {

QML_COMPONENT(HomeAchievementsController)

namespace {

constexpr auto Registering = "در حال ثبت دریافت…";

bool IsRefusedSession(const ApiError& error) {
    return error.Kind == ApiErrorKind::Auth || error.HttpStatus == 401;
}

QString ErrorText(const ApiError& error) {
    if (IsRefusedSession(error))
        return "نشست معتبر نیست؛ دوباره وارد حساب شوید.";
    const QString code = AchievementJson::ErrorCode(error);
    if (code == "ACHIEVEMENT_THRESHOLD_NOT_REACHED")
        return "هنوز به حدنصاب این دستاورد نرسیده‌اید.";
    if (code == "DIAMOND_BALANCE_LIMIT")
        return "موجودی الماس به سقف مجاز رسیده است.";
    if (error.HttpStatus == 403 || error.HttpStatus == 409)
        return "شرایط دریافت این دستاورد در حال حاضر تأیید نشد.";
    return "ارتباط با سرویس دستاوردها انجام نشد؛ دوباره تلاش کنید.";
}

bool ChangesAccount(const AchievementReceipt& receipt) {
    return receipt.Diamonds() > 0 || std::ranges::any_of(receipt.Rewards, [](const AchievementReward& reward) {
               return reward.Type == AchievementReward::SpecialAccess;
           });
}

} // namespace

void HomeAchievementsController::SelectGroup(int value) {
    if (value < 0 || value >= GroupCount)
        return;
    // Another group begins at its beginning.
    if (value != group)
        m_cards.Set({});
    Publish(group, value);
    if (!IsActive())
        return;
    Render();
    if (!m_isFresh && !loading && !mutating)
        Refresh();
}

Task<> HomeAchievementsController::RefreshAsync() {
    if (!IsActive() || !BindContext())
        co_return;
    Render();
    if (mutating) {
        SetStatus(Registering);
        co_return;
    }
    const Scope read = m_read.Begin(m_context->Ended());
    Publish(loading, true);
    const auto end = read.AtEnd([this] {
        Publish(loading, false);
        Controls();
    });
    SetStatus("در حال دریافت دستاوردها…");

    if (const auto error = co_await read(ReadAsync(*m_context, read)))
        SetStatus(ErrorText(*error), true);
    else if (m_unsettled)
        SetUnsettledStatus("دستاورد ثبت شده؛ بروزرسانی موجودی را دوباره انجام دهید.");
    else
        SetStatus(m_catalog.isEmpty() ? "دستاوردی برای نمایش وجود ندارد." : "");
}

Task<> HomeAchievementsController::ClaimAsync(int id) {
    const PersonalAchievement* item = Find(id);
    if (!IsActive() || !ready || !item || !item->CanClaim)
        co_return;
    const PersonalAchievement definition = *item;
    const AchievementContext owner = *m_context;
    const Scope claim(this, owner.Ended());
    const Scope visit = m_visit.Begin(owner.Ended());
    Publish(mutating, true);
    Publish(holdsWallet, true);
    Controls();
    const auto end = claim.AtEnd([this] {
        Publish(mutating, false);
        Publish(holdsWallet, false);
        Controls();
    });
    SetStatus(Registering);

    const ApiResult<AchievementReceipt> receipt =
        co_await claim(owner.Client.ClaimAsync(owner.UserId, id, owner.Ended()));
    if (receipt.IsFailure() && IsRefusedSession(receipt.Error())) {
        m_isFresh = false;
        SetStatus(ErrorText(receipt.Error()), true);
        co_return;
    }
    const bool isNew = receipt.IsSuccess() && MarkClaimed(receipt.Value());
    if (receipt.IsSuccess() ? ChangesAccount(receipt.Value()) : receipt.Error().OperationMayHaveCompleted)
        m_unsettled = id;

    if (co_await claim(ReadAsync(owner, claim)))
        SetStatus("وضعیت دریافت نیاز به بروزرسانی دارد؛ دوباره بررسی کنید.", true);
    else if (m_unsettled)
        SetUnsettledStatus("دستاورد ثبت شده؛ بروزرسانی موجودی انجام نشد.");
    else if (receipt.IsSuccess())
        SetStatus({});
    else if (receipt.Error().OperationMayHaveCompleted)
        SetStatus("وضعیت دریافت دوباره بررسی شد.");
    else
        SetStatus(ErrorText(receipt.Error()));

    if (isNew && !visit.IsOver() && Celebration)
        co_await claim(Celebration->PlayAsync(definition, receipt.Value(), [self = QPointer(this)] {
            if (self)
                self->Publish(self->holdsWallet, false);
        }));
}

Task<std::optional<ApiError>> HomeAchievementsController::ReadAsync(AchievementContext owner, Scope scope) {
    m_isFresh = false;
    Controls();
    const auto list = co_await scope(owner.Client.MineAsync(scope.Token()));
    if (list.IsSuccess())
        SetCatalog(list.Value());
    if (m_unsettled && co_await scope(owner.RefreshProfile(scope.Token())))
        m_unsettled.reset();
    co_return list.IsSuccess() ? std::nullopt : std::optional(list.Error());
}

bool HomeAchievementsController::BindContext() {
    const auto current = AchievementContext::ReadCurrent();
    if (current && m_context && current->Session == m_context->Session)
        return true;
    ResetAccount();
    if (!current) {
        SetStatus("برای دیدن دستاوردها وارد حساب شوید.");
        return false;
    }
    m_context = current;
    m_session.Watch(current->Session, [this] {
        ResetAccount();
        SetStatus("نشست حساب تغییر کرده است.", true);
    });
    return true;
}

void HomeAchievementsController::ResetAccount() {
    m_read.End();
    m_session.Stop();
    m_context.reset();
    m_catalog.clear();
    m_observed.clear();
    m_unsettled.reset();
    m_isFresh = false;
    Render();
    Controls();
    if (Celebration)
        Celebration->Stop();
}

void HomeAchievementsController::SetCatalog(const QList<PersonalAchievement>& list) {
    m_catalog = list;
    m_isFresh = true;
    for (const PersonalAchievement& item : list)
        if (item.Claimed())
            m_observed.insert(*item.ClaimId);
    Render();
}

const PersonalAchievement* HomeAchievementsController::Find(int id) const {
    const auto found = std::ranges::find(m_catalog, id, &PersonalAchievement::Id);
    return found == m_catalog.end() ? nullptr : &*found;
}

bool HomeAchievementsController::MarkClaimed(const AchievementReceipt& receipt) {
    for (PersonalAchievement& item : m_catalog) {
        if (item.Id != receipt.AchievementId)
            continue;
        item.ClaimId = receipt.Id;
        item.ClaimedAt = receipt.ClaimedAt;
        item.CanClaim = false;
    }
    Render();
    const bool isNew = !m_observed.contains(receipt.Id);
    m_observed.insert(receipt.Id);
    return isNew;
}

void HomeAchievementsController::Render() {
    if (!IsActive())
        return;
    QList<HomeAchievementCard> cards;
    for (const PersonalAchievement& item : std::as_const(m_catalog))
        if (item.Group() == group)
            cards.append(HomeAchievementCard::Of(item));
    m_cards.Set(cards);
}

void HomeAchievementsController::SetStatus(const QString& text, bool retry) {
    Publish(status, text);
    Publish(canRetry, retry);
}

void HomeAchievementsController::SetUnsettledStatus(const QString& recorded) {
    const PersonalAchievement* item = Find(*m_unsettled);
    SetStatus(
        item && item->Claimed()
            ? recorded
            : "نتیجه را با بروزرسانی بررسی کنید؛ درخواست دریافت خودکار تکرار نمی‌شود.",
        true);
}

} // namespace Dravelin::Achievements
