#include "api/RegistrationRequest.h"
#include "app/menu/board/MessageBoardManager.h"
#include "app/startup/GameManager.h"
#include "net/NetworkManager.h"
#include "protocol/ClientAccessPolicy.h"
#include "services/legacy/MorvaneService.h"
#include "settings/AccountMark.h"
#include "settings/Dal.h"
#include "shell/UIManager.h"
#include "shell/audio/Narator.h"
#include "ui/Toast.h"

namespace Dravelin {

namespace {
constexpr int YoungestAge = 7;
constexpr int OldestAge = 80;
} // namespace

void GameManager::StartLoad() {
    UIManager& ui = *UIManager::instance;
    hide(ui.panelNewVersion);
    Publish(versionChecked, true);
    if (TryResumeCustomizationEntry())
        return;
    const qint64 version = BeginAccountEntry();
    ui.SetPanelInternetVisble(false);
    show(ui.panelStartLoader);
    ShowLoaderStep("Checking your account...", 0.75);

    const QString token = Dal::GetTokenDB();
    const QString username = Dal::GetUserName();
    if (token.isEmpty() || username.isEmpty()) {
        ShowLoginPanel();
        if (std::exchange(FirstRunCalled, false))
            Narator::instance->playSequently(QStringList{"18"});
        return;
    }

    ShowLoaderStep("Loading your account...", 0.85);
    MorvaneService::instance->LoginByToken(
        token, username,
        [this, token, version](std::optional<LoginData> data) {
            OnSavedSignInAnswered(std::move(data), token, version);
        },
        [this, version] {
            if (!IsAccountEntryCurrent(version))
                return;
            HideStartLoader();
            UIManager::instance->SetPanelInternetVisble(true);
        });
}

void GameManager::OnSavedSignInAnswered(std::optional<LoginData> data, const QString& token, qint64 version) {
    if (!IsAccountEntryCurrent(version))
        return;
    if (data && ClientAccessPolicy::IsAccessRejection(data->AccessFailureCode)) {
        ShowLoginPanel();
        UIManager::instance->ShowMessageOnLoginPanel(ClientAccessPolicy::PersianMessage(data->AccessFailureCode));
    } else if (data && data->LoginOk) {
        AcceptAuthenticatedAccount(std::move(data), token, version);
    } else {
        Dal::SetTokenDB({});
        Dal::SetUserName({});
        EndAccount();
        ShowLoginPanel();
    }
}

void GameManager::ShowLoginPanel() {
    show(UIManager::instance->panelLogin);
    HideStartLoader();
}

bool GameManager::IsStoredSignIn(const QString& username, const QString& token) {
    return Dal::GetTokenDB() == token && Dal::GetUserName().compare(username, Qt::CaseInsensitive) == 0;
}

bool GameManager::TryResumeCustomizationEntry() {
    if (!accountEntryPending || !CashUserData || !CashUserData->LoginOk)
        return false;
    if (!IsStoredSignIn(CashUserData->Username, CashUserData->Token)) {
        EndCustomizationEntry();
        return false;
    }
    LoadCustomizationManagerList();
    return true;
}

qint64 GameManager::BeginAccountEntry() {
    EndCustomizationEntry();
    logoutPending = false;
    if (UIManager::instance)
        hide(UIManager::instance->PanelMain);
    return accountEntryVersion;
}

bool GameManager::IsAccountEntryCurrent(qint64 version) const {
    return IsActive() && version == accountEntryVersion;
}

void GameManager::AcceptAuthenticatedAccount(std::optional<LoginData> data, const QString& authenticatedToken,
                                             qint64 version) {
    if (!IsAccountEntryCurrent(version))
        return;
    UIManager& ui = *UIManager::instance;
    if (!data || !data->LoginOk || data->ID < 1 || data->Username.trimmed().isEmpty() ||
        authenticatedToken.trimmed().isEmpty()) {
        ShowLoginPanel();
        ui.ShowMessageOnLoginPanel("پاسخ ورود معتبر نیست؛ دوباره وارد شوید.");
        return;
    }

    data->Token = authenticatedToken;
    Dal::SetTokenDB(data->Token);
    Dal::SetUserName(data->Username);
    if (!data->UserIdentity.isEmpty())
        Dal::SetNewUserIdentifire(data->UserIdentity);
    SetAccount(*data);
    accountEntryPending = true;
    Log::Info("Account", "The sign-in was accepted.");

    setText(ui.txtLoginUsername, {});
    setText(ui.txtLoginPassword, {});
    ui.ShowMessageOnLoginPanel({});
    hide(ui.panelLogin);
    hide(ui.panelRegisterFinall);
    hide(ui.PanelMain);
    LoadCustomizationManagerList();
}

bool GameManager::StartApp() {
    if (!IsCustomizationReadyForCurrentAccount() || !IsAssetDeliveryReadyForEntry())
        return false;
    UIManager& ui = *UIManager::instance;
    ui.BindMainUIText();
    show(ui.PanelMain);
    emit accountOpened();
    Log::Info("Account", "The main page is open.");
    if (messageBoardManager)
        messageBoardManager->OpenAfter(Dal::GetLastMessageBoardIndex());

    const auto state = ParseRecord<UserStateDB>(CashUserData->LastState);
    if (state && state->state == UserStateDB::State::Block) {
        setText(ui.txtBanDate, UIManager::PersianDate(state->BlockTill));
        show(ui.panelBan);
    } else if (CashUserData->Age < YoungestAge || CashUserData->Age > OldestAge) {
        setValue(ui.txtAgePanelAge, "readOnly", false);
        setText(ui.txtAgePanelAge, {});
        show(ui.panelAge);
    } else {
        NetworkManager::instance->OfferLastGame();
    }
    return true;
}

void GameManager::AddAge() {
    const QPointer<QQuickItem> field = UIManager::instance->txtAgePanelAge;
    setText(field, RegistrationRequest::NormalizeDigits(textOf(field)));
    setValue(field, "readOnly", true);
    MorvaneService::instance->UpdateAge([this, field, version = accountEntryVersion](bool isStored) {
        setValue(field, "readOnly", false);
        if (!isStored || !IsAccountEntryCurrent(version))
            return;
        AccountMark().Change([&](LoginData& account) { account.Age = textOf(field).toInt(); });
        Toast::Instance->ShowToast("با موفقیت افزوده شد!", 3, true);
        hide(UIManager::instance->panelAge);
    });
}

void GameManager::DiscardLastGame() {
    Dal::SetBackToGameActivated(false);
    if (UIManager::instance)
        hide(UIManager::instance->panelBackToGame);
}

} // namespace Dravelin
