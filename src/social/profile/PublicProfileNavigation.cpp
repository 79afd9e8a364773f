#include "social/profile/PublicProfileNavigation.h"

#include "api/LoginRequestPaths.h"
#include "core/Contract.h"
#include "services/hub/AccountContext.h"
#include "ui/Toast.h"

namespace Dravelin::Social {

QML_COMPONENT(PublicProfileNavigation)

void PublicProfileNavigation::Open(QQuickItem* origin, qint64 userId, std::function<bool()> stillCurrent) {
    m_load.End();
    const auto isWanted = [page = QPointer(origin), hasOrigin = origin != nullptr, stillCurrent] {
        return (!hasOrigin || isShown(page)) && (!stillCurrent || stillCurrent());
    };
    if (isWanted() && userId > 0 && userId <= std::numeric_limits<int>::max())
        Forget(OpenAsync(int(userId), isWanted));
}

void PublicProfileNavigation::OpenOwn(QQuickItem* origin) {
    Open(origin, CachedAccount().ID);
}

Task<> PublicProfileNavigation::OpenAsync(int userId, std::function<bool()> stillCurrent) {
    const auto account = AccountContext::ReadFor(EndpointId::Main);
    if (!account)
        co_return;
    const Scope load = m_load.Begin(account->Ended());
    const QString path = QString("services/GetProfileAchivementByID?id=%1&TokenUser=").arg(userId) +
                         LoginRequestPaths::Encode(account->Token);
    const auto profile = co_await load(account->Backend().Read(path, load.Token(), [userId](const QString& answer) {
        const auto read = ParseRecord<UserProfileAchivement>(answer);
        Require(read && read->profileUser.RefralCode == userId, "The profile is another player's.");
        return *read;
    }));
    if (!stillCurrent())
        co_return;
    if (profile.IsSuccess())
        emit profileLoaded(profile.Value());
    else
        Toast::Show("دریافت پروفایل انجام نشد؛ دوباره تلاش کنید.");
}

} // namespace Dravelin::Social
