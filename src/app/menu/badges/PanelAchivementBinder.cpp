#include "app/menu/badges/PanelAchivementBinder.h"

#include "app/menu/badges/LegacyBadgeClient.h"
#include "services/hub/AccountContext.h"
#include "ui/Toast.h"

namespace Dravelin {

QML_COMPONENT(UserAchivementUIElement)
QML_COMPONENT(PanelAchivementBinder)

namespace {

Task<ApiResult<LegacyBadgePage>> ReadPage(int target, int cursor, CancellationToken cancellation) {
    const auto account = AccountContext::ReadFor(EndpointId::Main);
    if (!account) {
        Log::Warning("LegacyBadges", "Badge service is unavailable.");
        return RefuseCall<LegacyBadgePage>("Badge service is unavailable.");
    }
    return LegacyBadgeClient(account->Backend()).Read(target, cursor, cancellation);
}

} // namespace

void UserAchivementUIElement::BindData(const QString& text, int imgIndex) {
    setText(Txt, text);
    setPictureKey(deliveredBadge, "achievement-badge/" + QString::number(imgIndex));
}

void PanelAchivementBinder::Draw(const QList<UserAchivement>& values, int targetUserId) {
    BeginRead(targetUserId);
    request.Cancel();
    hasMore = loadNextPaging(values) && target >= 1;
    cursor = LastKey();
}

void PanelAchivementBinder::drawConversation(const QList<UserAchivement>& values, bool ownProfile) {
    Draw(values, ownProfile ? CachedAccount().ID : 0);
}

Task<> PanelAchivementBinder::LoadFirstAsync(int targetUserId) {
    Draw({}, targetUserId);
    return LoadPage();
}

void PanelAchivementBinder::DrawRow(QQuickItem* row, int index) {
    const UserAchivement& badge = Data()[index];
    componentOf<UserAchivementUIElement>(row)->BindData(badge.Title, badge.Img.toInt());
}

void PanelAchivementBinder::OnHidden() {
    PagedRecords::OnHidden();
    request.Cancel();
}

Task<> PanelAchivementBinder::LoadPage() {
    if (target < 1 || !IsReadCurrent(CurrentRead()))
        co_return;
    const auto use = Continuing([this](const ApiResult<LegacyBadgePage>& page) {
        // After a failure the next pull asks for the same page.
        hasMore = page.IsFailure() || page.Value().HasMore;
        if (page.IsSuccess()) {
            loadNextPaging(page.Value().Items);
            cursor = page.Value().Next.value_or(-1);
        } else if (!page.Error().IsCancelled()) {
            Toast::Show("دریافت نشان‌ها انجام نشد؛ دوباره تلاش کنید.");
        }
        return page.IsSuccess();
    });
    request = {};
    use(co_await ReadPage(target, cursor, request.Token()));
}

} // namespace Dravelin
