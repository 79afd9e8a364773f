#include "social/profile/collections/ProfileCollectionsPanel.h"

#include "account/ShopCatalogPolicy.h"

namespace Dravelin::ProfileCollections {

QML_COMPONENT(ProfileCollectionsPanel)

namespace {

using enum ProfileCollectionKind;

const QStringList AchievementTitles{"بازی", "گردانندگی", "مهارتی"};
constexpr int PlayingSeries = 0;
constexpr int VipSeries = 3;

const QString SessionChanged = "نشست حساب تغییر کرده است.";
const QString ReadFailed = "دریافت اطلاعات انجام نشد؛ دوباره تلاش کنید.";
const QString OwnershipUnknown = "بروزرسانی مالکیت انجام نشد؛ دوباره تلاش کنید.";

QString ErrorText(const ApiError& error) {
    if (error.HttpStatus == 401 || error.Kind == ApiErrorKind::Auth)
        return "نشست معتبر نیست؛ دوباره وارد حساب شوید.";
    if (error.HttpStatus == 404)
        return "پروفایل یا سرویس این بخش در دسترس نیست.";
    if (error.Kind == ApiErrorKind::Parse)
        return "اطلاعات این بخش با نسخهٔ فعلی سازگار نیست.";
    return "ارتباط انجام نشد؛ دوباره تلاش کنید.";
}

} // namespace

void ProfileCollectionsPanel::Open(int kind, int userId) {
    Reset();
    m_kind = ProfileCollectionKind(kind);
    m_target = userId;
    Publish(filter, 0);
    Publish(filters, m_kind == Ownership ? GroupTitles() : m_kind == Achievements ? AchievementTitles : QStringList());
    Publish(heading, m_kind == Ownership      ? "شخصی‌سازی‌های دریافت‌شده"
                     : m_kind == Achievements ? "دستاوردهای دریافت‌شده"
                                              : "کارت‌های رقابت عمومی");
    OnShown();
}

void ProfileCollectionsPanel::OnShown() {
    if (m_target > 0)
        Reload();
}

void ProfileCollectionsPanel::SelectFilter(int index) {
    if (index < 0 || index >= filters.size() || changing || index == filter)
        return;
    m_load.End();
    Publish(loading, false);
    Publish(filter, index);
    BeginAgain();
    Reload();
}

bool ProfileCollectionsPanel::BindContext() {
    if (m_context && m_context->IsCurrent())
        return true;
    Reset();
    m_context = ProfileCollectionsContext::ReadCurrent();
    if (!m_context) {
        ShowStatus("برای دیدن این بخش وارد حساب شوید.", true);
        return false;
    }
    m_sessionEnd.Watch(m_context->Session, [this] {
        Reset();
        ShowStatus(SessionChanged, true);
    });
    return true;
}

Task<> ProfileCollectionsPanel::LoadAsync(bool more) {
    if (!IsActive() || loading || changing)
        co_return;
    if (!m_context || !m_context->IsCurrent()) {
        more = false;
        if (!BindContext())
            co_return;
    }
    if (more && !(m_isReady && m_hasMore))
        co_return;
    const Scope load = m_load.Begin(m_context->Ended());
    m_retriesMore = more;
    m_isOwnReady = false;
    Publish(loading, true);
    if (more)
        Render();
    else
        BeginAgain();
    ShowStatus("در حال دریافت…", false);
    const auto end = load.AtEnd([this] {
        Publish(loading, false);
        Render();
    });

    try {
        bool isOwnReady = true;
        if (IsOwn()) {
            const ProfileCollectionChange own = co_await load(m_context->EnsureOwnReady());
            isOwnReady = own.Ready;
            ShowAvatar(own.Avatar);
        }
        const ReadPage read = co_await load(ReadPageAsync(load, more));
        if (read.Page.IsFailure()) {
            ShowStatus(ErrorText(read.Page.Error()), true);
            co_return;
        }
        Add(read.Page.Value());
        m_isVipComplete = read.VipComplete;
        m_isOwnReady = isOwnReady && (!IsOwn() || m_context->ApplyOwnActive(m_items));
        ShowLoaded();
    } catch (const std::exception&) {
        load.ThrowIfOver();
        ShowStatus(ReadFailed, true);
    }
}

void ProfileCollectionsPanel::ShowLoaded() {
    if (!m_isOwnReady)
        ShowStatus("بروزرسانی وضعیت مالکیت انجام نشد؛ دوباره تلاش کنید.", true);
    else if (m_items.isEmpty())
        ShowStatus("موردی برای نمایش وجود ندارد.", false);
    else if (m_kind == Ownership && filter == CustomizationGroup::RoomBackground)
        ShowStatus(
            "انتخاب این زمینه‌ها در ساخت یا مدیریت اتاق انجام می‌شود.",
            false);
    else
        ShowStatus({}, false);
}

Task<ProfileCollectionsPanel::ReadPage> ProfileCollectionsPanel::ReadPageAsync(Scope load, bool more) {
    const auto read = [&](int group, std::optional<qint64> cursor) {
        return load(m_context->Client.ReadAsync(m_kind, m_target, group, cursor, load.Token()));
    };
    const std::optional<qint64> cursor = more ? m_cursor : std::nullopt;
    if (m_kind != Achievements || filter != PlayingSeries || m_isVipComplete)
        co_return {co_await read(filter, cursor), m_isVipComplete};

    const ApiResult<ProfileCollectionPage> vip = co_await read(VipSeries, cursor);
    if (vip.IsFailure() || vip.Value().HasMore)
        co_return {vip, false};
    const ApiResult<ProfileCollectionPage> playing = co_await read(PlayingSeries, std::nullopt);
    if (playing.IsFailure())
        co_return {playing, false};
    ProfileCollectionPage both = playing.Value();
    both.Items = vip.Value().Items + both.Items;
    co_return {ApiResult<ProfileCollectionPage>::Ok(both), true};
}

void ProfileCollectionsPanel::Add(const ProfileCollectionPage& page) {
    QSet<qint64> ids;
    QSet<int> itemIds;
    for (const ProfileCollectionItem& item : m_items + page.Items) {
        const bool isRepeated = ids.contains(item.Id) || (m_kind != CompetitionAwards && itemIds.contains(item.ItemId));
        if (isRepeated)
            throw JsonError("The collection changed between pages.");
        ids.insert(item.Id);
        itemIds.insert(item.ItemId);
    }
    m_items += page.Items;
    m_cursor = page.Next;
    m_hasMore = page.HasMore;
    m_isReady = true;
}

void ProfileCollectionsPanel::Activate(const QString& id) {
    const auto item = std::ranges::find(m_items, id.toLongLong(), &ProfileCollectionItem::Id);
    if (canAct && item != m_items.end() && IsOwn() && m_context->CanMutate() &&
        ProfileCollectionCard::Of(*item, m_kind, true).isEligible)
        Forget(ActivateAsync(*item));
}

Task<> ProfileCollectionsPanel::ActivateAsync(ProfileCollectionItem item) {
    const Scope load = m_load.Begin(m_context->Ended());
    m_retriesMore = false;
    m_isOwnReady = false;
    Publish(changing, true);
    Render();
    ShowStatus("در حال تغییر آیتم فعال…", false);
    const auto end = load.AtEnd([this] {
        Publish(changing, false);
        Render();
    });
    try {
        const ProfileCollectionChange change =
            co_await load(m_context->Activate(item.Group, item.ItemId, !item.Active));
        ShowAvatar(change.Avatar);
        m_isOwnReady = change.Ready && m_context->ApplyOwnActive(m_items);
        ShowStatus(!m_isOwnReady      ? OwnershipUnknown
                   : change.Succeeded ? "انتخاب شما بروز شد."
                                      : "عملیات تأیید نشد؛ وضعیت مالکیت دوباره بررسی شد.",
                   !m_isOwnReady);
    } catch (const std::exception&) {
        load.ThrowIfOver();
        ShowStatus(
            "نتیجه را با بروزرسانی بررسی کنید؛ درخواست خودکار تکرار نمی‌شود.",
            true);
    }
}

void ProfileCollectionsPanel::Render() {
    QList<ProfileCollectionCard> cards;
    for (const ProfileCollectionItem& item : std::as_const(m_items))
        cards.append(ProfileCollectionCard::Of(item, m_kind, IsOwn()));
    m_cards.Set(cards);
    Publish(canAct, m_isReady && m_isOwnReady && !loading && !changing && IsOwn() && m_context->CanMutate());
    Publish(canLoadMore, m_isReady && m_hasMore && !canRetry && !loading);
}

void ProfileCollectionsPanel::BeginAgain() {
    m_items.clear();
    m_cursor.reset();
    m_hasMore = m_isVipComplete = m_isReady = m_isOwnReady = false;
    Render();
}

void ProfileCollectionsPanel::Reset() {
    m_load.End();
    m_sessionEnd.Stop();
    m_context.reset();
    Publish(loading, false);
    Publish(changing, false);
    BeginAgain();
}

void ProfileCollectionsPanel::ShowStatus(const QString& text, bool retry) {
    Publish(status, text);
    Publish(canRetry, retry);
}

void ProfileCollectionsPanel::ShowAvatar(std::optional<int> avatar) {
    if (avatar)
        setValue(profileAvatar, "key", ShopCatalogPolicy::Key(CustomizationGroup::Avatar, *avatar));
}

} // namespace Dravelin::ProfileCollections
