#include "social/friends/SocialPanel.h"

#include "account/ShopCatalogPolicy.h"
#include "services/hub/ServiceHub.h"
#include "social/profile/PublicProfileNavigation.h"
#include "ui/Toast.h"
#include "ui/dialogs/UiConfirmation.h"

namespace Dravelin::Social {

QML_COMPONENT(SocialPanel)

namespace {

constexpr int SettingsTab = 4;
const QString SignedOut = "برای استفاده از سوشال وارد حساب شوید.";
const QString Unavailable = "سرویس سوشال در دسترس نیست.";

/// What can be done with a player of one's own list. A second label without an action opens the conversation.
struct RowActions {
    const char* primaryLabel;
    SocialAction primary;
    const char* secondaryLabel = "";
    std::optional<SocialAction> secondary = {};
};

const RowActions& ActionsOf(SocialList list) {
    static const std::array all{
        RowActions{"پذیرش", SocialAction::AcceptRequest, "رد", SocialAction::RejectRequest},
        RowActions{"حذف دوستی", SocialAction::RemoveFriend, "پیام"},
        RowActions{"حذف", SocialAction::RemoveFollower},
        RowActions{"لغو دنبال‌کردن", SocialAction::Unfollow},
    };
    return all.at(size_t(list));
}

const char* QuestionBefore(SocialAction action) {
    switch (action) {
    case SocialAction::RemoveFriend: return "دوستی با این کاربر حذف شود؟";
    case SocialAction::RemoveFollower:
        return "این کاربر از دنبال‌کنندگان شما حذف شود؟";
    case SocialAction::Unfollow: return "دنبال‌کردن این کاربر لغو شود؟";
    default: return nullptr;
    }
}

bool IsSignedOut(const ApiError& error) {
    return error.Kind == ApiErrorKind::Auth || error.HttpStatus == 401;
}

void Tell(const ApiError& error) {
    if (!error.IsCancelled())
        Toast::Show(SocialPanel::ErrorText(error));
}

/// A time that names its zone is shown in the player's own; any other stays as it was written.
QString DetailOf(const SocialUser& user) {
    const QDateTime sent = QDateTime::fromString(user.SentAt, Qt::ISODateWithMs);
    return sent.isValid() ? sent.toLocalTime().toString("yyyy/MM/dd  HH:mm") : '#' + QString::number(user.Id);
}

} // namespace

SocialRow SocialRow::Of(const SocialUser& user) {
    bool isNumber = false;
    const int avatar = user.Avatar.trimmed().toInt(&isNumber);
    return {QString::number(user.Key()), user.Id, user.DisplayName, DetailOf(user),
            isNumber ? ShopCatalogPolicy::Key(CustomizationGroup::Avatar, avatar) : QString()};
}

QString SocialPanel::ErrorText(const ApiError& error) {
    struct Text {
        SocialCode code;
        const char* text;
    };
    static constexpr Text refusals[] = {
        {SocialCode::Blocked, "ارتباط با این کاربر مسدود است."},
        {SocialCode::AlreadyFriends, "شما از قبل دوست هستید."},
        {SocialCode::AlreadyAsked, "این کاربر قبلاً درخواست دوستی فرستاده است."},
        {SocialCode::Busy, "عملیات دیگری در حال انجام است؛ دوباره تلاش کنید."},
        {SocialCode::Unavailable, "کاربر یا درخواست در دسترس نیست."},
    };
    const auto code = SocialCode(error.ServiceCode.value_or(0));
    if (code == SocialCode::Private)
        return "این فهرست خصوصی است.";
    if (IsSignedOut(error))
        return "نشست حساب معتبر نیست؛ دوباره وارد شوید.";
    if (const auto refusal = std::ranges::find(refusals, code, &Text::code); refusal != std::end(refusals))
        return refusal->text;
    return error.OperationMayHaveCompleted
               ? "پاسخ عملیات قطعی نیست؛ وضعیت دوباره دریافت می‌شود."
               : "دریافت اطلاعات سوشال انجام نشد؛ دوباره تلاش کنید.";
}

void SocialPanel::OnShown() {
    m_account = SocialContext::ReadCurrent();
    if (!m_account)
        return m_pages.Tell(ServiceHub::Instance->IsAvailable(EndpointId::Social) ? SignedOut : Unavailable);
    connect(PublicProfileNavigation::instance, &PublicProfileNavigation::relationsChanged, this,
            [this](QObject* panel) {
                if (panel != this)
                    Forget(LoadAsync(PagedLoad::First, Summary::Renewed));
            });
    m_target = target > 0 ? target : m_account->UserId;
    Publish(isOwn, m_target == m_account->UserId);
    ShowTab(0);
    Forget(LoadAsync(PagedLoad::First, Summary::Renewed));
}

void SocialPanel::OnHidden() {
    if (PublicProfileNavigation::instance)
        disconnect(PublicProfileNavigation::instance, nullptr, this, nullptr);
    ++m_view;
    m_account.reset();
    m_pages.Clear();
    m_users.Set({});
    m_hasCounts = false;
    m_relationship.reset();
    for (QString* count : {&friendsCount, &followersCount, &followingCount})
        Publish(*count, Unknown);
    for (bool* flag : {&busy, &summaryFailed, &privacyReady, &isOwn})
        Publish(*flag, false);
    ShowRelationship();
}

void SocialPanel::SelectTab(int index) {
    if (busy || !m_account)
        return;
    ShowTab(index);
    m_pages.Refresh();
}

void SocialPanel::ShowTab(int index) {
    Publish(tab, index);
    Publish(isSettings, !otherProfile && index == SettingsTab);
    if (isSettings)
        return;
    const RowActions& actions = ActionsOf(CurrentList());
    const bool hasSecond = actions.secondary || PublicProfileNavigation::instance->offersMessages;
    Publish(isRequests, CurrentList() == SocialList::Requests);
    Publish(primaryLabel, actions.primaryLabel);
    Publish(secondaryLabel, hasSecond ? actions.secondaryLabel : "");
}

Scope SocialPanel::Begin() {
    const Scope work = m_work.Begin(m_account->Ended());
    Publish(busy, true);
    return work;
}

Task<> SocialPanel::LoadWhenFreeAsync(PagedLoad::Part part) {
    if (!busy && m_account)
        co_await LoadAsync(part);
}

Task<> SocialPanel::LoadAsync(PagedLoad::Part part, Summary summary) {
    const Scope work = Begin();
    const auto end = work.AtEnd([this] { Publish(busy, false); });
    ++m_view;
    if (part == PagedLoad::First)
        m_users.Set({});
    std::optional<Completion<>> renewal;
    if (summary == Summary::Renewed)
        renewal = Share(SummaryAsync(work, false));
    co_await (isSettings ? LoadPrivacyAsync(work) : LoadPageAsync(part, work));
    if (renewal)
        co_await work(*renewal);
}

Task<> SocialPanel::LoadPageAsync(PagedLoad::Part part, Scope work) {
    const auto load = m_pages.Begin(part, work.Token());
    const SocialContext account = *m_account;
    const auto page =
        co_await load(account.Client.PageAsync(m_target, isOwn, CurrentList(), m_pages.NextCursor(), load.Token()));
    if (page.IsFailure() && page.Error().ServiceCode == int(SocialCode::Private)) {
        m_users.Set({});
        m_pages.Continue({});
        co_return m_pages.Tell(ErrorText(page.Error()));
    }
    if (page.IsFailure())
        co_return m_pages.Fail(ErrorText(page.Error()));
    QList<SocialRow> rows;
    for (const SocialUser& user : page.Value().Items)
        rows.append(SocialRow::Of(user));
    m_users.Append(rows);
    m_pages.Continue(page.Value().Next);
}

Task<> SocialPanel::LoadPrivacyAsync(Scope work) {
    const auto load = m_pages.Begin(PagedLoad::First, work.Token());
    ShowPrivacy({});
    const SocialContext account = *m_account;
    const auto privacy = co_await load(account.Client.PrivacyAsync(load.Token()));
    if (privacy.IsFailure())
        co_return m_pages.Fail(ErrorText(privacy.Error()));
    ShowPrivacy(privacy.Value());
    m_pages.Tell(
        "نمایش فهرست دوستان فقط برای دوستان پذیرفته‌شده است؛ تعدادها همیشه نمایش داده می‌شوند.");
}

void SocialPanel::ShowPrivacy(const std::optional<SocialPrivacy>& stored) {
    const SocialPrivacy shown = stored.value_or(SocialPrivacy{});
    Publish(showFriends, shown.Friends);
    Publish(showFollowers, shown.Followers);
    Publish(showFollowing, shown.Following);
    Publish(privacyReady, stored.has_value());
}

Task<> SocialPanel::SummaryAsync(Scope load, bool failedOnly) {
    QList<Completion<>> parts;
    if (!failedOnly || !m_hasCounts)
        parts.append(Share(CountAsync(load)));
    if (!isOwn && (!failedOnly || !m_relationship))
        parts.append(Share(RelateAsync(load)));
    Publish(summaryFailed, false);
    for (const Completion<>& part : parts)
        co_await load(part);
    Publish(summaryFailed, !m_hasCounts || (!isOwn && !m_relationship));
}

Task<> SocialPanel::CountAsync(Scope load) {
    m_hasCounts = false;
    for (QString* count : {&friendsCount, &followersCount, &followingCount})
        Publish(*count, Unknown);
    const SocialContext account = *m_account;
    const auto counts = co_await load(account.Client.CountsAsync(m_target, load.Token()));
    m_hasCounts = counts.IsSuccess();
    if (!m_hasCounts) {
        Tell(counts.Error());
        co_return;
    }
    Publish(friendsCount, QString::number(counts.Value().Friends));
    Publish(followersCount, QString::number(counts.Value().Followers));
    Publish(followingCount, QString::number(counts.Value().Following));
}

Task<> SocialPanel::RelateAsync(Scope load) {
    m_relationship.reset();
    ShowRelationship();
    const SocialContext account = *m_account;
    const auto answer = co_await load(account.Client.RelationshipAsync(m_target, load.Token()));
    if (answer.IsSuccess())
        m_relationship = answer.Value();
    else
        Tell(answer.Error());
    ShowRelationship();
}

void SocialPanel::RetrySummary() {
    const auto retry = [](SocialPanel* self) -> Task<> {
        const Scope load = self->Begin();
        const auto end = load.AtEnd([self] { self->Publish(self->busy, false); });
        co_await self->SummaryAsync(load, true);
    };
    if (!busy && m_account)
        Forget(retry(this));
}

void SocialPanel::ShowRelationship() {
    const SocialRelationship now = m_relationship.value_or(SocialRelationship{});
    const bool isApart = now.Blocked || now.BlockedBy;
    Publish(canRelate, m_relationship && !isApart);
    Publish(canReject, canRelate && now.ReceivedRequest);
    Publish(followLabel, now.Following ? "لغو دنبال‌کردن" : "دنبال‌کردن");
    Publish(endsFriendship, now.Friend || now.SentRequest);
    Publish(friendLabel, !m_relationship       ? "…"
                         : isApart             ? "ارتباط مسدود است"
                         : now.Friend          ? "حذف دوستی"
                         : now.SentRequest     ? "لغو درخواست"
                         : now.ReceivedRequest ? "پذیرش درخواست"
                                               : "درخواست دوستی");
}

void SocialPanel::FriendClicked() {
    if (!canRelate)
        return;
    const qint64 request = m_relationship->RequestId.value_or(0);
    if (m_relationship->Friend)
        Act(SocialAction::RemoveFriend, m_target, 0);
    else if (m_relationship->SentRequest)
        Act(SocialAction::CancelRequest, m_target, request);
    else if (m_relationship->ReceivedRequest)
        Act(SocialAction::AcceptRequest, m_target, request);
    else
        Act(SocialAction::SendFriendRequest, m_target, 0);
}

void SocialPanel::FollowClicked() {
    if (canRelate)
        Act(m_relationship->Following ? SocialAction::Unfollow : SocialAction::Follow, m_target, 0);
}

void SocialPanel::RejectClicked() {
    if (canReject)
        Act(SocialAction::RejectRequest, m_target, m_relationship->RequestId.value_or(0));
}

void SocialPanel::RowAction(const QString& key, bool isPrimary) {
    const int row = m_users.IndexOf(key);
    if (!isOwn || row < 0)
        return;
    const RowActions& actions = ActionsOf(CurrentList());
    const int player = m_users.Records()[row].id;
    if (isPrimary || actions.secondary)
        Act(isPrimary ? actions.primary : *actions.secondary, player, key.toLongLong());
    else
        emit PublicProfileNavigation::instance->messagesAsked(player);
}

void SocialPanel::Act(SocialAction action, int userId, qint64 requestId) {
    if (!busy && m_account)
        Forget(QuestionBefore(action) ? ConfirmAsync(action, userId, requestId) : ActAsync(action, userId, requestId));
}

Task<> SocialPanel::ConfirmAsync(SocialAction action, int userId, qint64 requestId) {
    const Scope asking(this, m_account->Ended());
    const auto isSame = [this, view = m_view] { return IsActive() && !busy && m_view == view; };
    if (co_await asking(UiConfirmation::Ask(this, "تأیید حذف", QuestionBefore(action), isSame, asking.Token())) &&
        isSame())
        co_await ActAsync(action, userId, requestId);
}

Task<> SocialPanel::ActAsync(SocialAction action, int userId, qint64 requestId) {
    const Scope work = Begin();
    const auto end = work.AtEnd([this] { Publish(busy, false); });
    const SocialContext account = *m_account;
    // The other lists must hear of it even if this panel is closed meanwhile.
    const Scope change(this, account.Ended());
    const auto result = co_await change(account.Client.ActAsync(action, userId, requestId, account.Ended()));
    const bool isSignedOut = result.IsFailure() && IsSignedOut(result.Error());
    if (!isSignedOut)
        emit PublicProfileNavigation::instance->relationsChanged(work.IsOver() ? nullptr : this);
    work.ThrowIfOver();
    if (isSignedOut)
        co_return m_pages.Fail(ErrorText(result.Error()));
    if (result.IsFailure())
        Tell(result.Error());
    else
        Toast::Show("عملیات انجام شد.", 2);

    if (result.IsFailure() || !RemovesRow(action)) {
        co_await LoadAsync(PagedLoad::First, Summary::Renewed);
        co_return;
    }
    m_users.Remove(QString::number(CurrentList() == SocialList::Requests ? requestId : userId));
    if (m_users.Records().isEmpty() && m_pages.HasMore())
        co_await LoadAsync(PagedLoad::Next, Summary::Renewed);
    else
        co_await SummaryAsync(work, false);
}

bool SocialPanel::RemovesRow(SocialAction action) const {
    const RowActions& actions = ActionsOf(CurrentList());
    return isOwn && (action == actions.primary || action == actions.secondary);
}

void SocialPanel::Save() {
    if (!busy && m_account && privacyReady)
        Forget(SaveAsync());
}

Task<> SocialPanel::SaveAsync() {
    const Scope change = Begin();
    const auto end = change.AtEnd([this] { Publish(busy, false); });
    const SocialContext account = *m_account;
    const SocialPrivacy wanted{showFriends, showFollowers, showFollowing};
    const auto stored = co_await change(account.Client.SavePrivacyAsync(wanted, account.Ended()));
    if (stored.IsSuccess()) {
        ShowPrivacy(stored.Value());
        co_return m_pages.Tell("تنظیمات ذخیره شد.");
    }
    ShowPrivacy({});
    if (IsSignedOut(stored.Error()))
        co_return m_pages.Fail(ErrorText(stored.Error()));
    Tell(stored.Error());
    co_await LoadAsync(PagedLoad::First);
}

void SocialPanel::ProfileClicked(int userId) {
    if (busy || !m_account)
        return;
    const auto isSame = [this, view = m_view] { return m_view == view; };
    PublicProfileNavigation::instance->Open(element(), userId, isSame);
}

} // namespace Dravelin::Social
