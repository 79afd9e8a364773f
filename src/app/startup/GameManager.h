#pragma once

#include "account/CustomizationSessionCoordinator.h"
#include "api/ApiResult.h"
#include "core/Task.h"
#include "settings/GameState.h"

Q_MOC_INCLUDE("app/menu/board/MessageBoardManager.h")

namespace Dravelin {

class MessageBoardManager;
class ServiceHub;
struct AssetDeliveryProgress;
struct ServerModel;

/// Takes the client from its start to the main page and back to the login panel: the start loader, the sign-in, the
/// account entry, the sign-out and the server list, each in a source file of its own. The main scene owns it.
///
/// An account entry begins with every sign-in and ends with the next one or with a sign-out. Its steps wait for the
/// network, so each carries the entry's version and drops its result once that has moved on.
class GameManager : public GameState {
    Q_OBJECT
    SCENE_INSTANCE(GameManager, instance)
    REFERENCE(Dravelin::MessageBoardManager, messageBoardManager)
    ELEMENT(panelSignOut)
    ELEMENT(parentServers)
    TEMPLATE(templateServers)
    SHOWN_VALUE(bool, serversAnswered, false)
    SHOWN_VALUE(bool, versionChecked, false)

public:
    /// Begins the start-up sequence anew.
    Q_INVOKABLE void RunStartup();
    Q_INVOKABLE void DownloadApp();
    Q_INVOKABLE void EnableMicPermissionAndRestartGame();
    Q_INVOKABLE void Quite();

    /// Signs in with the saved token, or shows the login panel.
    Q_INVOKABLE void StartLoad();
    qint64 BeginAccountEntry() override;
    bool IsAccountEntryCurrent(qint64 version) const override;
    void AcceptAuthenticatedAccount(std::optional<LoginData> data, const QString& authenticatedToken,
                                    qint64 version) override;
    bool IsCustomizationReadyForCurrentAccount() const;
    bool IsAssetDeliveryReadyForEntry() const;
    Q_INVOKABLE void AddAge();
    Q_INVOKABLE void DiscardLastGame();

    Q_INVOKABLE void AskToSignOut();
    /// Ends the account's sessions on every device, and signs out here once the backend has confirmed it.
    Q_INVOKABLE void Logout();
    Q_INVOKABLE void LogoutLocalOnly() override;
    void LogoutRevokedIdentity(const QString& expectedUsername, const QString& expectedToken) override;
    /// May be called from any thread.
    void ReloadMainDataAndRefreshMainPage(std::function<void(bool)> onFinish = {}) override;
    void LoadMyClan(Action onFinish = {}) override;
    Q_INVOKABLE void GenerateNewID();

    Q_INVOKABLE void ShowServers();

    bool FirstRunCalled = false;
    std::optional<ApiError> AccountEntryError;
    std::optional<QString> AssetEntryError;

signals:
    /// The main page has opened for an account.
    void accountOpened();

protected:
    void OnCreated() override;
    void OnStarted() override { RunStartup(); }
    void OnHidden() override { EndCustomizationEntry(); }
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    /// What the later steps of an entry must still find in place.
    struct Entry {
        qint64 version = 0;
        QPointer<CustomizationSessionCoordinator> coordinator;
        SessionPtr session;
    };

    void loadConfigGame();
    Routine LoaderStart();
    void OnVersionChecked(bool isOk, bool hasNewVersion, bool isForced);
    static void ShowLoaderStep(const QString& text, double progress);
    static void HideStartLoader();

    bool TryResumeCustomizationEntry();
    void OnSavedSignInAnswered(std::optional<LoginData> data, const QString& token, qint64 version);
    static void ShowLoginPanel();
    static bool IsStoredSignIn(const QString& username, const QString& token);
    /// False when the account or its assets are not ready.
    [[nodiscard]] bool StartApp();

    void LoadCustomizationManagerList();
    Routine MakePages();
    /// Makes every AccountPart before anything is requested for the account, so that each answer finds what shows it.
    Routine MakePagesAndEnter(qint64 version);
    Task<> InitializeAccountCustomizationAsync(qint64 version);
    /// None when the entry has failed, which it has then shown, or is no longer current.
    Task<std::optional<Entry>> LoadOwnedItemsAndAssetsAsync(qint64 version);
    bool IsCustomizationEntryCurrent(const Entry& entry) const;
    /// False when the error is no rejection of the sign-in, and so is the caller's to show.
    bool RequireLoginAfterAuthenticationFailure(const Entry& entry, const ApiError& error);
    void LoadAccountContentAfterOwnership(const Entry& entry);
    void LoadClansAfterOwnership(const Entry& entry);
    void SetClan(bool isOk, const std::optional<QList<Clan>>& clans);
    void OpenAccount(const Entry& entry);
    /// Runs a step of a current entry; what it throws fails the entry with this message.
    void RunEntryStep(const Entry& entry, const char* failure, const Action& step);
    void ShowCustomizationEntryError(qint64 version, const ApiError& error);
    /// Stops at a panel from which the start can be tried again.
    void StopEntryAt(QQuickItem* panel);
    void StopEntryWithNotice(const QString& notice);
    void EndCustomizationEntry();

    Task<bool> PrepareAccountAssetsAsync(Entry entry, QPointer<ServiceHub> hub);
    static void ShowAssetEntryProgress(const AssetDeliveryProgress& progress);
    void ShowAssetEntryError(qint64 version, const QString& error, bool isDeviceFull = false);
    void EndAssetEntryWait();

    /// Once the owned items are ready, too.
    Task<> ReloadOnceReadyAsync(std::function<void(bool)> onFinish);
    void ReloadMainData(std::function<void(bool)> onFinish);
    void DrawServers(const std::optional<QList<ServerModel>>& servers);

    RoutineHandle m_loader;
    qint64 accountEntryVersion = 0;
    /// An accepted account waits for the entry's steps, or is in them; it stays set after a failure, for the retry.
    bool accountEntryPending = false;
    bool accountEntryLoading = false;
    bool logoutPending = false;
    /// False until the latest reading has been answered; the next refresh of the account then reads again.
    bool m_isClanKnown = false;
    /// Only the latest reading counts.
    int m_clanReading = 0;
    QPointer<CustomizationSessionCoordinator> accountEntryCoordinator;
    SessionPtr accountEntrySession;
    /// The session that has been forgiven one HTTP 401 or 403.
    SessionPtr authenticationRejectedSession;
    std::shared_ptr<CancellationSource> assetEntryWait;
};

} // namespace Dravelin
