#include "api/GemTurn.h"
#include "app/startup/GameManager.h"
#include "net/NetworkManager.h"
#include "net/profile/ClientProfileBridge.h"
#include "protocol/ClientAccessPolicy.h"
#include "services/legacy/MorvaneService.h"
#include "settings/AccountMark.h"
#include "settings/Dal.h"
#include "shell/UIManager.h"
#include "shell/audio/MusicPlayer.h"
#include "shell/pages/Page.h"
#include "ui/Toast.h"

namespace Dravelin {

namespace {
const QString SignOutNotConfirmed = "خروج سراسری تأیید نشد؛ دوباره تلاش کنید.";
}

void GameManager::AskToSignOut() {
    show(panelSignOut);
}

void GameManager::Logout() {
    if (logoutPending)
        return;
    const QString username = Dal::GetUserName();
    const QString token = Dal::GetTokenDB();
    if (username.isEmpty() || token.isEmpty()) {
        LogoutLocalOnly();
        return;
    }
    if (!MorvaneService::instance) {
        Toast::Show(SignOutNotConfirmed);
        return;
    }

    logoutPending = true;
    MorvaneService::instance->LogoutEverywhere(
        username, token,
        [self = QPointer(this), username, token, version = accountEntryVersion](const ApiResult<bool>& result) {
            if (!self || !self->IsAccountEntryCurrent(version))
                return;
            self->logoutPending = false;
            if (!IsStoredSignIn(username, token))
                return;
            if (result.IsSuccess())
                self->LogoutLocalOnly();
            else if (result.Error().IsDenied())
                self->LogoutRevokedIdentity(username, token);
            else
                Toast::Show(SignOutNotConfirmed);
        });
}

void GameManager::LogoutLocalOnly() {
    logoutPending = false;
    EndCustomizationEntry();
    if (MorvaneService::instance)
        MorvaneService::instance->CancelRequestsForLogout();

    Dal::SetTokenDB({});
    Dal::SetLoginData({});
    // The next writing makes this one the backup, which would otherwise keep the sign-in.
    Preferences::Device().Save();
    Dal::SetUserName({});
    Dal::ClearUserIdentifire();
    EndAccount();

    Page::Tell(Page::SignOut);
    ShowLoginPanel();
    if (NetworkManager::instance)
        NetworkManager::instance->ShutDownNetworkManager(false, false);
    MusicPlayer::instance->SetState(MusicPlayer::Home);
}

void GameManager::LogoutRevokedIdentity(const QString& expectedUsername, const QString& expectedToken) {
    if (expectedUsername.isEmpty() || expectedToken.isEmpty() || !IsStoredSignIn(expectedUsername, expectedToken))
        return;
    Toast::Show("اعتبار ورود این حساب لغو شده است؛ دوباره وارد شوید.");
    LogoutLocalOnly();
}

void GameManager::ReloadMainDataAndRefreshMainPage(std::function<void(bool)> onFinish) {
    if (!onFinish)
        onFinish = [](bool) {};
    MainThread::Post([onFinish = std::move(onFinish)] {
        if (instance)
            Forget(instance->ReloadOnceReadyAsync(onFinish));
        else
            onFinish(false);
    });
}

Task<> GameManager::ReloadOnceReadyAsync(std::function<void(bool)> onFinish) {
    const QPointer self(this);
    // They may not have been read after a change, and nobody else would try again.
    if (accountEntryCoordinator && !accountEntryPending)
        co_await accountEntryCoordinator->EnsureReadyAsync(accountEntrySession);
    // Another call may be changing the gems, and this would bring back those of before.
    const GemTurn turn = co_await NextGemTurn();
    if (self && IsCustomizationReadyForCurrentAccount())
        ReloadMainData([onFinish, turn](bool isOk) { onFinish(isOk); });
    else
        onFinish(false);
}

void GameManager::ReloadMainData(std::function<void(bool)> onFinish) {
    const auto answered = [this, onFinish, version = accountEntryVersion,
                           owner = AccountMark()](const std::optional<LoginData>& data) {
        const auto account = owner.Find();
        if (!IsAccountEntryCurrent(version) || !account)
            return onFinish(false);
        if (data && owner.Renew(*data)) {
            if (!m_isClanKnown)
                LoadMyClan();
            return onFinish(true);
        }
        if (data && ClientAccessPolicy::IsAccessRejection(data->AccessFailureCode))
            Toast::Instance->ShowToast(ClientAccessPolicy::PersianMessage(data->AccessFailureCode), 3, true);
        else if (data && !data->LoginOk)
            LogoutRevokedIdentity(account->Username, account->Token);
        else
            Toast::Instance->ShowToast("ارتباط اینترنتی شما برقرار نیست؛ خطا در بروزرسانی اطلاعات بازی!", 3, true);
        onFinish(false);
    };
    MorvaneService::instance->LoginByToken(CashUserData->Token, CashUserData->Username, answered,
                                           [answered] { answered(std::nullopt); });
}

void GameManager::LoadMyClan(Action onFinish) {
    Log::Info("Clans", "LoadMyClan");
    if (!MorvaneService::instance)
        return;
    m_isClanKnown = false;
    MorvaneService::instance->GetUserClans2([this, onFinish, reading = ++m_clanReading, account = AccountMark()](
                                                bool isOk, const std::optional<QList<Clan>>& clans) {
        // Without an answer the player is still taken for a member of the clan that is known.
        if (isOk && reading == m_clanReading && account.Find()) {
            SetClan(isOk, clans);
            ClientProfileBridge::NotifyClanSnapshot(clan ? clan->id : -1);
        }
        if (onFinish)
            onFinish();
    });
}

void GameManager::GenerateNewID() {
    Dal::GetNewUserIdentifire();
}

} // namespace Dravelin
