#include "services/legacy/MorvaneService.h"

#include "services/legacy/CallParts.h"
#include "services/legacy/ClanCodes.h"
#include "settings/Dal.h"

namespace Dravelin {

struct MorvaneService::ClanMutation {
    /// With "%1" for the code.
    Notice refused;
    Notice done;
    bool isPost = true;
    Notice noAnswer = {"خطا در ارسال اطلاعات! لطفا دوباره تلاش کنید."};
    bool refusalIsOk = false;
    bool movesGems = false;
};

namespace {

constexpr Notice InvalidReply{"پاسخ نامعتبر از سرور دریافت شد."};
constexpr Notice HistoryOffline{"خطا در ارتباط اینترنتی! لطفا دوباره تلاش کنید."};
constexpr Notice NotReceived{"خطا در دریافت اطلاعات! لطفا دوباره تلاش کنید."};

constexpr Notice Success(const char* text) {
    return {.text = text, .blocksTaps = true};
}

constexpr CallKind ClanQuery(Notice noAnswer, Notice noToken = Notices::Offline) {
    return {noToken, noAnswer, EndpointId::Clan};
}

QueryValue UserToken() {
    return {"TokenUser", Dal::GetTokenDB()};
}

} // namespace

void MorvaneService::Mutate(const ClanMutation& mutation, const QString& method, Json body, MutationCallback onFinish) {
    if (mutation.movesGems) {
        const auto send = [=, this](GemTurn turn) {
            ClanMutation paid = mutation;
            paid.movesGems = false;
            Mutate(paid, method, body, [this, onFinish, turn](bool ok, int code) {
                onFinish(ok, code);
                // No answer tells the price that was taken.
                RefreshBalance();
            });
        };
        return InGemTurn(send, [onFinish] { onFinish(false, ClanCodes::NoServiceToken); });
    }
    const auto use = [mutation, onFinish](const QString& reply) {
        const std::optional<int> code = Reply::Integer(reply);
        if (!code) {
            InvalidReply.Show();
            onFinish(false, ClanCodes::NotANumber);
        } else if (*code < 1) {
            mutation.refused.Show(*code);
            onFinish(mutation.refusalIsOk, *code);
        } else {
            mutation.done.Show();
            onFinish(true, *code);
        }
    };
    const auto failed = [onFinish](CallFailure failure) {
        onFinish(false, failure == CallFailure::NoToken ? ClanCodes::NoServiceToken : ClanCodes::NoAnswer);
    };
    Call({Notices::Offline, mutation.noAnswer, EndpointId::Clan, true, mutation.isPost}, method, Reply::Text(use),
         failed, {.body = std::move(body)});
}

template <class T>
void MorvaneService::Query(const CallKind& kind, const QString& method, QueryCallback<T> onFinish, bool showLoader) {
    const auto failed = Answering(onFinish, false, std::nullopt);
    const auto use = [onFinish](std::optional<T> result) { onFinish(true, std::move(result)); };
    const auto empty = [failed] {
        InvalidReply.Show();
        failed();
    };
    Call(kind, method, Reply::RecordUnlessEmpty<T>(use, empty), failed, {.showLoader = showLoader});
}

void MorvaneService::QueryUserClans(const QString& method, QueryCallback<QList<Clan>> onFinish) {
    const auto use = [onFinish](std::optional<QList<Clan>> clans) { onFinish(true, std::move(clans)); };
    const auto log = [](const QString& error) { Log::Info("Clans", "Error parsing clans data: " + error); };
    // Every way back from a clan's page reads them, and the player goes on meanwhile.
    Call({.endpoint = EndpointId::Clan}, method, Reply::Record<QList<Clan>>(use, log),
         Answering(onFinish, false, std::nullopt), {.showLoader = false});
}

void MorvaneService::AddClan(const Clan& newClan, MutationCallback onFinish) {
    Mutate({.refused = {"خطا در ایجاد کلن! کد خطا: %1"},
            .done = Success("کلن با موفقیت ایجاد شد!"),
            .refusalIsOk = true,
            .movesGems = true},
           MethodAddress("AddClan", {UserToken()}), ToJson(newClan), onFinish);
}

void MorvaneService::EditClan(const Clan& updatedClan, MutationCallback onFinish) {
    Mutate(
        {.refused = {"خطا در ویرایش کلن! کد خطا: %1"}, .done = Success("کلن با موفقیت ویرایش شد!"), .movesGems = true},
        MethodAddress("EditClan", {UserToken()}), ToJson(updatedClan), onFinish);
}

void MorvaneService::AddMemberToClan(const tblClansMembers& member, MutationCallback onFinish) {
    Mutate({{"خطا در افزودن عضو! کد خطا: %1"}, Success("عضو با موفقیت به کلن اضافه شد!")},
           MethodAddress("AddMemberToClan", {UserToken()}), ToJson(member), onFinish);
}

void MorvaneService::RemoveMemberFromClan(int clanId, int userId, MutationCallback onFinish) {
    Mutate(
        {.refused = {"خطا در حذف عضو! کد خطا: %1"}, .done = Success("عضو با موفقیت از کلن حذف شد!"), .isPost = false},
        MethodAddress("RemoveMemberFromClan", {{"clanId", clanId}, {"userId", userId}, UserToken()}), {}, onFinish);
}

void MorvaneService::UpdateMemberStatus(int clanId, int userId, int newStatus, MutationCallback onFinish) {
    Mutate({{"خطا در تغییر وضعیت عضو! کد خطا: %1"}, Success("وضعیت عضو با موفقیت تغییر کرد!")},
           MethodAddress("UpdateMemberStatus",
                         {{"clanId", clanId}, {"userId", userId}, {"newStatus", newStatus}, UserToken()}),
           {}, onFinish);
}

void MorvaneService::ChangeUserType(int clanId, int userId, int newUserType, MutationCallback onFinish) {
    Mutate({{"خطا در تغییر نوع کاربری! کد خطا: %1"}, Success("نوع کاربری با موفقیت تغییر کرد!")},
           MethodAddress("ChangeUserType",
                         {{"clanId", clanId}, {"userId", userId}, {"newUserType", newUserType}, UserToken()}),
           {}, onFinish);
}

void MorvaneService::UpdateClanJoinRequestStatus(int clanId, int newStatus, MutationCallback onFinish) {
    Mutate({{"خطا در تغییر وضعیت درخواست عضویت! کد خطا: %1"}, Success("وضعیت درخواست عضویت با موفقیت تغییر کرد!")},
           MethodAddress("UpdateClanJoinRequestStatus", {{"clanId", clanId}, {"newStatus", newStatus}, UserToken()}),
           {}, onFinish);
}

void MorvaneService::AddMessage(const ClanMessage& message, MutationCallback onFinish) {
    Mutate({.refused = {"خطا در ارسال پیام! کد خطا: %1"}}, MethodAddress("AddMessage", {UserToken()}), ToJson(message),
           onFinish);
}

void MorvaneService::DeleteMessage(int clanId, int messageId, MutationCallback onFinish) {
    Mutate({.refused = {"خطا در حذف پیام! کد خطا: %1"},
            .done = {"پیام با موفقیت حذف شد!"},
            .isPost = false,
            .noAnswer = {"خطا در حذف اطلاعات! لطفا دوباره تلاش کنید."}},
           MethodAddress("DeleteMessage", {{"clanId", clanId}, {"messageId", messageId}, UserToken()}), {}, onFinish);
}

void MorvaneService::GetClanMembers(int clanId, int lastMemberId, QueryCallback<QList<tblClansMembers>> onFinish) {
    Query(ClanQuery(NotReceived),
          MethodAddress("GetClanMembers", {{"clanId", clanId}, {"lastMemberId", lastMemberId}, UserToken()}), onFinish);
}

void MorvaneService::GetClanAchievements(int clanId, int lastAchievementId,
                                         QueryCallback<QList<tblClansAchivements>> onFinish) {
    Query(ClanQuery(NotReceived),
          MethodAddress("GetClanAchievements", {{"clanId", clanId}, {"lastAchievementId", lastAchievementId}}),
          onFinish);
}

void MorvaneService::GetUserAchievements(const QString& username, int lastAchievementId,
                                         QueryCallback<QList<UserAchivement>> onFinish) {
    Query({Notices::Offline, NotReceived},
          MethodAddress("GetUserAchievements", {{"username", username}, {"lastAchievementId", lastAchievementId}}),
          onFinish);
}

void MorvaneService::GetUserClanHistory(int lastHistoryId, QueryCallback<QList<ClanMembershipHistory>> onFinish) {
    Query(ClanQuery({"خطا در دریافت سابقه کلن! لطفا مجددا امتحان کنید."}, HistoryOffline),
          MethodAddress("GetUserClanHistory", {UserToken(), {"lastHistoryId", lastHistoryId}}), onFinish);
}

void MorvaneService::GetUserArchivedGames(int userId, int lastGameId, QueryCallback<QList<UserGameHistory>> onFinish) {
    Query(
        {HistoryOffline,
         {"خطا در دریافت سابقه بازی‌های آرشیو شده! لطفا مجددا امتحان کنید."}},
        MethodAddress("GetUserArchivedGames", {{"userId", userId}, {"lastGameId", lastGameId}, UserToken()}), onFinish);
}

void MorvaneService::GetJoinRequests(int clanId, int lastId, QueryCallback<QList<tblClansMembers>> onFinish) {
    Query(ClanQuery(NotReceived),
          MethodAddress("GetJoinRequests", {{"clanId", clanId}, UserToken(), {"lastId", lastId}}), onFinish);
}

void MorvaneService::GetClanMessages(int clanId, int lastMessageId, QueryCallback<QList<ClanMessage>> onFinish,
                                     bool tellsFailure) {
    // The player writes meanwhile, which the loader would hold back.
    Query(
        tellsFailure
            ? ClanQuery(
                  {"خطا در دریافت اطلاعات پیام‌ها! لطفا دوباره تلاش کنید."})
            : CallKind{.endpoint = EndpointId::Clan},
        MethodAddress("GetClanMessages", {{"clanId", clanId}, {"lastMessageId", lastMessageId}, UserToken()}), onFinish,
        false);
}

void MorvaneService::GetClanById(int clanId, QueryCallback<Clan> onFinish) {
    Query(ClanQuery({"خطا در دریافت اطلاعات کلن! لطفا دوباره تلاش کنید."}),
          MethodAddress("GetClanById", {{"clanId", clanId}}), onFinish);
}

void MorvaneService::GetRandom50Clans(QueryCallback<QList<Clan>> onFinish) {
    Query(
        ClanQuery({"خطا در دریافت اطلاعات کلن‌ها! لطفا دوباره تلاش کنید."}),
        "GetRandom50Clans", onFinish);
}

void MorvaneService::GetTopRankedClans(int count, QueryCallback<QList<Clan>> onFinish) {
    Query(
        ClanQuery(
            {"خطا در دریافت اطلاعات کلن‌های برتر! لطفا دوباره تلاش کنید."}),
        MethodAddress("GetTopRankedClans", {{"count", count}}), onFinish);
}

void MorvaneService::SearchClans(const QString& name, std::optional<int> id, QueryCallback<QList<Clan>> onFinish) {
    Query(ClanQuery({"خطا در جستجوی کلن‌ها! لطفا دوباره تلاش کنید."}),
          MethodAddress("SearchClans", {{"name", name}, {"id", id ? QString::number(*id) : QString()}}), onFinish);
}

void MorvaneService::GetUserClans(QueryCallback<QList<Clan>> onFinish) {
    QueryUserClans(MethodAddress("GetUserClans", {UserToken()}), std::move(onFinish));
}

void MorvaneService::GetUserClans2(QueryCallback<QList<Clan>> onFinish) {
    QueryUserClans(MethodAddress("GetUserClans2", {{"ids", CachedAccount().ID}}), std::move(onFinish));
}

} // namespace Dravelin
