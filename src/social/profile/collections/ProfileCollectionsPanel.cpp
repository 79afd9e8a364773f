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
        m_pages.Refresh();
}

void ProfileCollectionsPanel::SelectFilter(int index) {
    if (index < 0 || index >= filters.size() || changing || index == filter)
        return;
    Publish(filter, index);
    m_pages.Refresh();
}

bool ProfileCollectionsPanel::BindContext() {
    if (m_context && m_context->IsCurrent())
        return true;
    Reset();
    m_context = ProfileCollectionsContext::ReadCurrent();
    if (!m_context) {
        m_pages.Fail("برای دیدن این بخش وارد حساب شوید.");
        return false;
    }
    m_sessionEnd.Watch(m_context->Session, [this] {
        Reset();
        m_pages.Fail(SessionChanged);
    });
    return true;
}

Task<> ProfileCollectionsPanel::LoadAsync(PagedLoad::Part part) {
    if (!IsActive() || changing)
        co_return;
    if (!m_context || !m_context->IsCurrent()) {
        part = PagedLoad::First;
        if (!BindContext())
            co_return;
    }
    const auto load = m_pages.Begin(part, m_context->Ended());
    m_isOwnReady = false;
    if (part == PagedLoad::First)
        BeginAgain();
    else
        Render();
    m_pages.Tell("در حال دریافت…");

    try {
        bool isOwnReady = true;
        if (IsOwn()) {
            const ProfileCollectionChange own = co_await load(m_context->EnsureOwnReady());
            isOwnReady = own.Ready;
            ShowAvatar(own.Avatar);
        }
        const ReadPage read = co_await load(ReadPageAsync(load));
        if (read.Page.IsFailure())
            co_return m_pages.Fail(ErrorText(read.Page.Error()));
        Add(read.Page.Value());
        m_isVipComplete = read.VipComplete;
        m_isOwnReady = isOwnReady && (!IsOwn() || m_context->ApplyOwnActive(m_items));
        Render();
        ShowLoaded();
    } catch (const std::exception&) {
        load.ThrowIfOver();
        m_pages.Fail(ReadFailed);
    }
}

void ProfileCollectionsPanel::ShowLoaded() {
    if (!m_isOwnReady)
        m_pages.Fail("بروزرسانی وضعیت مالکیت انجام نشد؛ دوباره تلاش کنید.");
    else if (m_items.isEmpty())
        m_pages.Tell("موردی برای نمایش وجود ندارد.");
    else if (m_kind == Ownership && filter == CustomizationGroup::RoomBackground)
        m_pages.Tell(
            "انتخاب این زمینه‌ها در ساخت یا مدیریت اتاق انجام می‌شود.");
    else
        m_pages.Tell({});
}

Task<ProfileCollectionsPanel::ReadPage> ProfileCollectionsPanel::ReadPageAsync(Scope load) {
    const auto read = [&](int group, std::optional<qint64> cursor) {
        return load(m_context->Client.ReadAsync(m_kind, m_target, group, cursor, load.Token()));
    };
    const std::optional<qint64> cursor = m_pages.NextCursor();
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
    m_pages.Continue(page.HasMore ? page.Next : std::nullopt);
}

void ProfileCollectionsPanel::Activate(const QString& id) {
    const auto item = std::ranges::find(m_items, id.toLongLong(), &ProfileCollectionItem::Id);
    if (canAct && item != m_items.end() && IsOwn() && m_context->CanMutate() &&
        ProfileCollectionCard::Of(*item, m_kind, true).isEligible)
        Forget(ActivateAsync(*item));
}

Task<> ProfileCollectionsPanel::ActivateAsync(ProfileCollectionItem item) {
    const Scope change = m_change.Begin(m_context->Ended());
    m_isOwnReady = false;
    Publish(changing, true);
    Render();
    m_pages.Tell("در حال تغییر آیتم فعال…");
    const auto end = change.AtEnd([this] {
        Publish(changing, false);
        Render();
    });
    try {
        // The player's picture follows, whichever tab is shown by then.
        const Scope outcome(this, m_context->Ended());
        const int player = m_target;
        const ProfileCollectionChange now =
            co_await outcome(m_context->Activate(item.Group, item.ItemId, !item.Active));
        if (m_target == player)
            ShowAvatar(now.Avatar);
        change.ThrowIfOver();
        m_isOwnReady = now.Ready && m_context->ApplyOwnActive(m_items);
        if (!m_isOwnReady)
            co_return m_pages.Fail(OwnershipUnknown);
        m_pages.Tell(now.Succeeded ? "انتخاب شما بروز شد." : "عملیات تأیید نشد؛ وضعیت مالکیت دوباره بررسی شد.");
    } catch (const std::exception&) {
        change.ThrowIfOver();
        m_pages.Fail(
            "نتیجه را با بروزرسانی بررسی کنید؛ درخواست خودکار تکرار نمی‌شود.");
    }
}

void ProfileCollectionsPanel::Render() {
    QList<ProfileCollectionCard> cards;
    for (const ProfileCollectionItem& item : std::as_const(m_items))
        cards.append(ProfileCollectionCard::Of(item, m_kind, IsOwn()));
    m_cards.Set(cards);
    Publish(canAct, m_isOwnReady && IsOwn() && m_context->CanMutate());
}

void ProfileCollectionsPanel::BeginAgain() {
    m_items.clear();
    m_isVipComplete = m_isOwnReady = false;
    Render();
}

void ProfileCollectionsPanel::Reset() {
    m_pages.Clear();
    m_change.End();
    m_sessionEnd.Stop();
    m_context.reset();
    Publish(changing, false);
    BeginAgain();
}

void ProfileCollectionsPanel::ShowAvatar(std::optional<int> avatar) {
    if (avatar)
        setPictureKey(profileAvatar, ShopCatalogPolicy::Key(CustomizationGroup::Avatar, *avatar));
}

} // namespace Dravelin::ProfileCollections
