#include "app/startup/AccountPart.h"
#include "app/startup/GameManager.h"
#include "services/hub/ServiceHub.h"
#include "services/legacy/CustomizationManager.h"
#include "services/legacy/MorvaneService.h"
#include "settings/AccountMark.h"
#include "shell/UIManager.h"
#include "ui/Toast.h"

namespace Dravelin {

namespace {

/// For use inside a catch block, or where there is no cause.
ApiError EntryFailure(const QString& message) {
    return {ApiErrorKind::InvalidRequest, message, 0, std::current_exception()};
}

QString TypeNameOf(const std::exception_ptr& error) {
    try {
        if (error)
            std::rethrow_exception(error);
    } catch (const std::exception& cause) {
        return ErrorTypeName(cause);
    }
    return {};
}

} // namespace

void GameManager::LoadCustomizationManagerList() {
    if (!accountEntryPending || accountEntryLoading || !IsAccountEntryCurrent(accountEntryVersion))
        return;
    AccountEntryError.reset();
    accountEntryLoading = true;
    UIManager::instance->SetPanelInternetVisble(false);
    show(UIManager::instance->panelStartLoader);
    ShowLoaderStep("Loading your customizations...", 0.9);
    StartRoutine(MakePagesAndEnter(accountEntryVersion));
}

Routine GameManager::MakePages() {
    while (AccountPart::MakeNext())
        co_await NextFrame();
}

Routine GameManager::MakePagesAndEnter(qint64 version) {
    co_await MakePages();
    if (IsAccountEntryCurrent(version))
        Forget(InitializeAccountCustomizationAsync(version));
}

Task<> GameManager::InitializeAccountCustomizationAsync(qint64 version) {
    const QPointer self(this);
    try {
        const std::optional<Entry> entry = co_await LoadOwnedItemsAndAssetsAsync(version);
        if (self && entry && IsCustomizationEntryCurrent(*entry))
            LoadAccountContentAfterOwnership(*entry);
        else if (self && IsAccountEntryCurrent(version))
            accountEntryLoading = false;
    } catch (...) {
        if (self)
            ShowCustomizationEntryError(version, EntryFailure("Account initialization failed."));
    }
}

Task<std::optional<GameManager::Entry>> GameManager::LoadOwnedItemsAndAssetsAsync(qint64 version) {
    const QPointer self(this);
    const QPointer<ServiceHub> hub = ServiceHub::Instance;
    if (!hub || !hub->IsActive() || !hub->Customization()) {
        ShowCustomizationEntryError(version, EntryFailure("Customization service is not configured."));
        co_return std::nullopt;
    }
    accountEntryCoordinator = hub->Customization();
    if (!accountEntryCoordinator->IsCurrent(accountEntrySession))
        accountEntrySession =
            accountEntryCoordinator->BeginSession(hub->customizationRealm, CashUserData->ID, CashUserData->Token);
    const Entry entry{version, accountEntryCoordinator, accountEntrySession};

    const ApiResult<bool> owned = co_await entry.coordinator->EnsureReadyAsync(entry.session);
    if (!self || !IsCustomizationEntryCurrent(entry))
        co_return std::nullopt;
    if (owned.IsFailure()) {
        if (!RequireLoginAfterAuthenticationFailure(entry, owned.Error()))
            ShowCustomizationEntryError(version, owned.Error());
        co_return std::nullopt;
    }
    authenticationRejectedSession.reset();
    if (!co_await PrepareAccountAssetsAsync(entry, hub))
        co_return std::nullopt;
    co_return entry;
}

bool GameManager::IsCustomizationEntryCurrent(const Entry& entry) const {
    return IsAccountEntryCurrent(entry.version) && accountEntryPending && entry.coordinator &&
           entry.coordinator->IsCurrent(entry.session) && entry.session == accountEntrySession &&
           AccountMark(entry.session->UserId, entry.session->Token).Find();
}

bool GameManager::IsCustomizationReadyForCurrentAccount() const {
    const CustomizationSessionCoordinator* coordinator =
        ServiceHub::Instance ? ServiceHub::Instance->Customization() : nullptr;
    return coordinator && coordinator->State() == CustomizationLoadState::Ready &&
           coordinator->IsCurrent(accountEntrySession) &&
           AccountMark(accountEntrySession->UserId, accountEntrySession->Token).Find();
}

bool GameManager::RequireLoginAfterAuthenticationFailure(const Entry& entry, const ApiError& error) {
    if (error.Kind != ApiErrorKind::Auth) {
        // The first refusal may only mean a stale time token.
        if (!error.IsDenied() || std::exchange(authenticationRejectedSession, entry.session) != entry.session)
            return false;
    }
    if (IsCustomizationEntryCurrent(entry) && IsStoredSignIn(CashUserData->Username, entry.session->Token)) {
        LogoutLocalOnly();
        AccountEntryError = error;
        UIManager::instance->ShowMessageOnLoginPanel("اعتبار ورود تأیید نشد؛ دوباره وارد شوید.");
    }
    return true;
}

void GameManager::LoadAccountContentAfterOwnership(const Entry& entry) {
    if (UIManager::instance->UsesNewCustomizationShop()) {
        LoadClansAfterOwnership(entry);
        return;
    }
    ShowLoaderStep("Loading customizes...", 0.95);
    MorvaneService::instance->GetCustomizationServer([this, entry](const std::optional<QList<Customize>>& catalogue) {
        RunEntryStep(entry, "Loading the account catalog failed.", [&] {
            if (catalogue && !catalogue->isEmpty())
                CustomizationManager::instance->Customizes = *catalogue;
            LoadClansAfterOwnership(entry);
        });
    });
}

void GameManager::LoadClansAfterOwnership(const Entry& entry) {
    RunEntryStep(entry, "Loading account clans failed.", [&] {
        ShowLoaderStep("Loading your clans...", 0.99);
        MorvaneService::instance->GetUserClans2([this, entry](bool isOk, const std::optional<QList<Clan>>& clans) {
            RunEntryStep(entry, "Opening the account failed.", [&] {
                SetClan(isOk, clans);
                OpenAccount(entry);
            });
        });
    });
}

void GameManager::SetClan(bool isOk, const std::optional<QList<Clan>>& clans) {
    m_isClanKnown = isOk;
    clan = isOk && clans && !clans->isEmpty() ? std::optional(clans->first()) : std::nullopt;
}

void GameManager::OpenAccount(const Entry& entry) {
    if (!IsAssetDeliveryReadyForEntry()) {
        ShowAssetEntryError(entry.version, "Asset readiness changed before opening the account.");
        return;
    }
    HideStartLoader();
    if (!StartApp())
        throw std::logic_error("The account is not ready.");
    accountEntryPending = false;
    accountEntryLoading = false;
}

void GameManager::RunEntryStep(const Entry& entry, const char* failure, const Action& step) {
    if (!IsCustomizationEntryCurrent(entry))
        return;
    try {
        step();
    } catch (...) {
        ShowCustomizationEntryError(entry.version, EntryFailure(failure));
    }
}

void GameManager::ShowCustomizationEntryError(qint64 version, const ApiError& error) {
    if (!IsAccountEntryCurrent(version))
        return;
    AccountEntryError = error;
    Log::Error("Customization",
               QString("Account initialization failed: %1 (HTTP %2). %3")
                   .arg(ApiError(error.Kind).Message, QString::number(error.HttpStatus), TypeNameOf(error.Exception)));
    StopEntryWithNotice(
        "بارگذاری اطلاعات شخصی‌سازی انجام نشد؛ دوباره تلاش کنید.");
}

void GameManager::StopEntryAt(QQuickItem* panel) {
    accountEntryLoading = false;
    hide(UIManager::instance->PanelMain);
    HideStartLoader();
    show(panel);
}

void GameManager::StopEntryWithNotice(const QString& notice) {
    StopEntryAt(UIManager::instance->PanelInterntCheck);
    Toast::Show(notice);
}

void GameManager::EndCustomizationEntry() {
    ++accountEntryVersion;
    EndAssetEntryWait();
    accountEntryPending = false;
    accountEntryLoading = false;
    accountEntrySession.reset();
    authenticationRejectedSession.reset();
    AccountEntryError.reset();
    if (const auto coordinator = std::exchange(accountEntryCoordinator, nullptr))
        coordinator->EndSession();
}

} // namespace Dravelin
