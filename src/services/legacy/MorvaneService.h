#pragma once

#include "api/GemTurn.h"
#include "core/Scope.h"
#include "protocol/records/Achievements.h"
#include "protocol/records/Clan.h"
#include "protocol/records/Customize.h"
#include "protocol/records/Games.h"
#include "protocol/records/Profiles.h"
#include "protocol/records/ServerModel.h"
#include "services/legacy/ServiceFrame.h"

namespace Dravelin {

struct RegistrationRequest;

/// The older client of the backend: all its calls, and the links that lead out of the game. The main scene owns it.
/// A call tells the player of its own failures and answers on the main thread, at most once; it never answers when a
/// sign-out drops it. Any callback may be empty. Each group of operations has a source file of its own.
class MorvaneService : public ServiceFrame {
    Q_OBJECT
    SCENE_INSTANCE(MorvaneService, instance)

public:
    using VersionCallback = Callback<bool /*isOk*/, bool /*hasNewVersion*/, bool /*forceUpdate*/>;
    /// `valid`: the change could be asked for; `ok`: the backend confirmed it.
    using BalanceCallback = Callback<bool /*valid*/, bool /*ok*/>;
    /// The code is the backend's, or one of `ClanCodes`.
    using MutationCallback = Callback<bool /*ok*/, int /*code*/>;
    /// The result is missing when `ok` is false, and when the backend has none.
    template <class T>
    using QueryCallback = Callback<bool /*ok*/, std::optional<T>>;
    /// No list after a failure; the backend's own may well be empty.
    template <class T>
    using ListCallback = Callback<std::optional<QList<T>>>;

    // Version

    /// Also stores the game's prices and switches as `GameState::baseINFO`.
    void GetVersionBaseInfo(VersionCallback onFinished);
    void CheckVersion(VersionCallback onFinished);

    // Signing in and out. The operations without arguments read and answer on the panels of `UIManager`.

    Q_INVOKABLE void DoLogin();
    void LoginByUserName(const QString& username, const QString& password, QueryCallback<LoginData> onFinish);
    /// A record that is not `LoginOk` is the backend's own refusal.
    void LoginByToken(const QString& userToken, const QString& username, Callback<std::optional<LoginData>> onFinish,
                      Action onTransportError);
    void getBaseData(Callback<std::optional<LoginData>> onFinish);
    Q_INVOKABLE void RegisterStart();
    Q_INVOKABLE void RegisterFinall();
    /// A success only when the backend confirmed that the account's sessions have ended. One runs at a time.
    void LogoutEverywhere(const QString& username, const QString& token, Callback<ApiResult<bool>> onFinish);
    /// Drops everything that is under way, without calling back.
    void CancelRequestsForLogout();
    void CancelGetRequests() override;

    // The account

    Q_INVOKABLE void UpdateDisplayName();
    Q_INVOKABLE void ForgotPassword();
    Q_INVOKABLE void ChangePassword();
    void UpdateAge(Callback<bool> onFinish);
    Q_INVOKABLE void GetIsBanned();

    // Balances. The backend takes totals, so changes run one after another, each from the total before it.

    void UpdateGem(int count, BalanceCallback onFinish) { ChangeBalance(Balance::Gems, count, std::move(onFinish)); }
    void UpdateKey(int count, BalanceCallback onFinish) { ChangeBalance(Balance::Keys, count, std::move(onFinish)); }
    void UpdateCup(int count, BalanceCallback onFinish) { ChangeBalance(Balance::Cups, count, std::move(onFinish)); }
    void ConvertGemToKey(int gem, int key, BalanceCallback onFinish);
    /// Sets both totals.
    void UpdateGemKey(int gem, int key, BalanceCallback onFinish);
    /// These set the backend's total at once, and leave the cached account alone.
    void CallUpdateGem(Callback<bool> onFinish, int countServer) {
        SendBalance(Balance::Gems, countServer, std::move(onFinish));
    }
    void CallUpdateKey(Callback<bool> onFinish, int countServer) {
        SendBalance(Balance::Keys, countServer, std::move(onFinish));
    }
    void CallUpdateCup(Callback<bool> onFinish, int countServer) {
        SendBalance(Balance::Cups, countServer, std::move(onFinish));
    }
    /// For whatever may have moved gems without telling how many are left: its answer was lost, came late or twice, or
    /// the servers paid by themselves. Reads the balances and the collected awards again, as often as it takes.
    void RefreshBalance();

    // The older shop

    /// Buys or wears an item. The code is the backend's, or -1 (no answer) or -10 (the answer was no number).
    void UpdateCustomizationNew(int category, int idItem, Callback<int> onFinish);
    void UpdateCustomization(const QString& customizationServer, Callback<bool> onFinish, int updateAvatarID);
    /// The page `CustomizationManager::CurentPageAvatars`.
    void GetCustomizationServer(ListCallback<Customize> onFinish);
    static QList<Customize> GenerateBuyAvatars(const QList<CustomizeConfig>& owned);

    // Achievements, leaderboard, servers and reports

    void getAchivementBaseData(const QString& userToken, const QString& username,
                               Callback<std::optional<AchivementModelBaseData>> onFinish);
    /// Does not answer when the backend does not.
    void GetAchivementModels(Callback<std::optional<QList<AchivementModel>>> onFinish);
    void UpdateAchivement(const QString& achievements, Callback<bool> onFinish);
    void UpdateAchivementNew(int achievementId, Callback<bool> onFinish);
    void GetLeaderBoards(ListCallback<LeaderBoardModel> onFinish);
    void GetServers(ListCallback<ServerModel> onFinish);
    /// Does not answer when there is no service token.
    void AddReport(const QString& usernameTarget, int message, bool inLobby, bool isAdmin, Callback<bool> onFinish);

    // Profiles, room names and running games. A failure answers an empty record.

    void GetProfileUsers(const QString& username, Callback<profileUser> onFinish);
    void GetProfileAchivementByUsername(const QString& username, Callback<UserProfileAchivement> onFinish);
    void GetProfileAchivementByID(int id, Callback<UserProfileAchivement> onFinish);
    void GetRoomNames(ListCallback<RoomName> onFinish);
    void GetRunnedGames(ListCallback<RunnedGame> onFinish);
    /// 1 when the name went to review.
    void AddRoomName(const QString& newName, Callback<int> onFinish);
    void UpdateRoomName(const QString& newName, int id, Callback<bool> onFinish);
    /// Does not answer when the backend does not.
    void GetRoomIsActivated(const QString& guid, Callback<bool> onFinish);
    /// Asks the same, unseen, and answers only a plain no: whatever else comes may be a failure.
    void GetRoomIsOver(const QString& guid, Action onOver);

    // Clans. A list goes on after the id of the last row that the caller holds; -1 asks for its beginning.

    /// `ok` is true for every code of the backend, also a refusal.
    void AddClan(const Clan& newClan, MutationCallback onFinish);
    void EditClan(const Clan& updatedClan, MutationCallback onFinish);
    void AddMemberToClan(const tblClansMembers& member, MutationCallback onFinish);
    void RemoveMemberFromClan(int clanId, int userId, MutationCallback onFinish);
    void UpdateMemberStatus(int clanId, int userId, int newStatus, MutationCallback onFinish);
    void ChangeUserType(int clanId, int userId, int newUserType, MutationCallback onFinish);
    void UpdateClanJoinRequestStatus(int clanId, int newStatus, MutationCallback onFinish);
    void AddMessage(const ClanMessage& message, MutationCallback onFinish);
    void DeleteMessage(int clanId, int messageId, MutationCallback onFinish);
    void GetClanMembers(int clanId, int lastMemberId, QueryCallback<QList<tblClansMembers>> onFinish);
    void GetClanAchievements(int clanId, int lastAchievementId, QueryCallback<QList<tblClansAchivements>> onFinish);
    void GetUserAchievements(const QString& username, int lastAchievementId,
                             QueryCallback<QList<UserAchivement>> onFinish);
    void GetUserClanHistory(int lastHistoryId, QueryCallback<QList<ClanMembershipHistory>> onFinish);
    void GetUserArchivedGames(int userId, int lastGameId, QueryCallback<QList<UserGameHistory>> onFinish);
    void GetJoinRequests(int clanId, int lastId, QueryCallback<QList<tblClansMembers>> onFinish);
    void GetClanMessages(int clanId, int lastMessageId, QueryCallback<QList<ClanMessage>> onFinish,
                         bool tellsFailure = true);
    void GetClanById(int clanId, QueryCallback<Clan> onFinish);
    void GetRandom50Clans(QueryCallback<QList<Clan>> onFinish);
    void GetTopRankedClans(int count, QueryCallback<QList<Clan>> onFinish);
    void SearchClans(const QString& name, std::optional<int> id, QueryCallback<QList<Clan>> onFinish);
    /// These two show no notice.
    void GetUserClans(QueryCallback<QList<Clan>> onFinish);
    void GetUserClans2(QueryCallback<QList<Clan>> onFinish);

    // Links out of the game; their targets are `LinkSettings`.

    /// Whether the link operation of that name leads anywhere. A scene shows its button only then.
    Q_INVOKABLE bool HasTarget(const QString& operation) const;
    Q_INVOKABLE void OpenApplicationPageInCafeBazzar();
    Q_INVOKABLE void SetComment();
    Q_INVOKABLE void FollowInstaGame() { Follow("FollowInstaGame"); }
    Q_INVOKABLE void GotoInstagramKv() { Follow("GotoInstagramKv"); }
    Q_INVOKABLE void SendSupport();
    Q_INVOKABLE void GotoTelegramChanal() { Follow("GotoTelegramChanal"); }
    Q_INVOKABLE void GotoTelegramGroup() { Follow("GotoTelegramGroup"); }
    Q_INVOKABLE void GotoWebsite();
    Q_INVOKABLE void GotoRubino() { Follow("GotoRubino"); }
    Q_INVOKABLE void GotoRubikaChannel() { Follow("GotoRubikaChannel"); }
    Q_INVOKABLE void GotoRubikaGroup() { Follow("GotoRubikaGroup"); }
    Q_INVOKABLE void GotoRubikaLive() { Follow("GotoRubikaLive"); }
    Q_INVOKABLE void GotoSupport() { Follow("GotoSupport"); }
    Q_INVOKABLE void GotoReport() { Follow("GotoReport"); }
    Q_INVOKABLE void GotoYoutube() { Follow("GotoYoutube"); }
    Q_INVOKABLE void GotoAparat() { Follow("GotoAparat"); }
    Q_INVOKABLE void SendRefral();

    // The device

    static bool CheckInternetConnection();
    static bool IsPackageInstalled(const QString& packageName);
    static std::optional<QDateTime> StringToDateTime(const QString& text);
    static QString GenerateToken(const QDateTime& time);

protected:
    void OnHidden() override;

private:
    using Form = std::shared_ptr<RegistrationRequest>;
    struct Balance {
        int LoginData::* field;
        const char* method;
        const char* queryName;
        bool mayGoBelowZero = false;
        /// A change by 0 is sent all the same.
        bool sendsNoChange = true;

        static const Balance Gems, Keys, Cups;
    };
    struct ClanMutation;
    /// Finds the cached account as the backend has it, and must report once.
    using BalanceChange = Callback<BalanceCallback /*report*/>;

    Routine RequestSms(Form form);
    Routine SubmitRegistration(Form form, qint64 entryVersion);
    void SignInAfterRegistration(const RegistrationRequest& form, int createdId, qint64 entryVersion);
    void EndRegistrationStep(const Form& form);
    Task<> ObserveLogoutAsync(Task<ApiResult<bool>> operation, std::shared_ptr<CancellationSource> owned);
    void CompleteLogout(const ApiResult<bool>& result);

    void SendDisplayName(const QString& name, GemTurn turn);
    /// For calls that move gems or bring the account anew. Runs `otherwise` when the account is no longer signed in as
    /// its turn comes.
    void InGemTurn(std::function<void(GemTurn turn)> call, Action otherwise);
    static QString BaseDataAddress();
    /// Reads the cached account anew. For a call that has the turn.
    void RenewAccount(Callback<bool> onFinish);
    void QueueBalanceChange(BalanceChange change, BalanceCallback onFinish);
    void ChangeBalance(const Balance& balance, int count, BalanceCallback onFinish);
    /// Has the backend store the cached total with `count` added, for a call that has the turn.
    void ChangeInTurn(const Balance& balance, int count, BalanceCallback onFinish);
    /// Takes gems for what a call that has the turn has got, and tries twice. If the account cannot be read again, its
    /// last reading counts.
    void PayInTurn(int gems, BalanceCallback onFinish);
    void SendBalance(const Balance& balance, int total, Callback<bool> onFinish);
    void SendGemKey(int gem, int key, BalanceCallback onFinish);
    Task<> ReadBalanceAsync();
    /// A failure handler for calls that move gems: answers with these values, and reads what a lost answer has moved.
    template <class... Values>
    auto InDoubt(Callback<Values...> callback, std::type_identity_t<Values>... values) {
        return [=, this](CallFailure failure) {
            callback(values...);
            if (failure == CallFailure::NoAnswer)
                RefreshBalance();
        };
    }

    /// Opens the target of a link operation.
    static void Follow(const QString& operation);

    void Mutate(const ClanMutation& mutation, const QString& method, Json body, MutationCallback onFinish);
    template <class T>
    void Query(const CallKind& kind, const QString& method, QueryCallback<T> onFinish, bool showLoader = true);
    void QueryUserClans(const QString& method, QueryCallback<QList<Clan>> onFinish);

    Form registerData;
    bool registrationBusy = false;
    Callback<ApiResult<bool>> pendingLogoutCompletion;
    std::shared_ptr<CancellationSource> pendingLogoutCancellation;
    std::optional<LoaderHold> pendingLogoutLoader;
    /// Moves on whenever the waiting calls are dropped.
    quint64 m_gemRound = 0;
    LoadScope m_balanceReading{this};
};

} // namespace Dravelin
