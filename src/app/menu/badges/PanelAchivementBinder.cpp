#include "app/menu/badges/PanelAchivementBinder.h"

#include "api/ApiClient.h"
#include "app/menu/badges/LegacyBadgeClient.h"
#include "services/hub/ServiceHub.h"
#include "ui/Toast.h"

namespace Dravelin {

QML_COMPONENT(UserAchivementUIElement)
QML_COMPONENT(PanelAchivementBinder)

namespace {

Task<ApiResult<LegacyBadgePage>> ReadPage(int target, int cursor, CancellationToken cancellation) {
    ApiClient* api = ServiceHub::Instance ? ServiceHub::Instance->Api() : nullptr;
    if (!api) {
        const ApiError unavailable(ApiErrorKind::InvalidRequest, "Badge service is unavailable.");
        Log::Warning("[LegacyBadges] " + unavailable.Message);
        co_return ApiError(unavailable);
    }
    const LegacyBadgeClient client(std::bind_front(&ApiClient::GetForUserAsync<QString>, api));
    co_return co_await client.Read(target, cursor, CachedAccount().Token, cancellation);
}

} // namespace

void UserAchivementUIElement::BindData(const QString& text, int imgIndex) {
    setText(Txt, text);
    setValue(deliveredBadge, "key", "achievement-badge/" + QString::number(imgIndex));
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

void PanelAchivementBinder::BindProfileUserAchivement() {
    Forget(LoadFirstAsync(CachedAccount().ID));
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
