#include "services/legacy/MorvaneService.h"

#include "services/legacy/CallParts.h"
#include "settings/Dal.h"
#include "settings/GameState.h"

namespace Dravelin {

namespace {

constexpr CallKind Usual = CallKind::Telling(Notices::Offline);
constexpr auto NoList = "خطا در ارتباط اینترنتی شما!";

/// Reads the marker of a call that changes the achievements, and makes the same change in the cached account.
ReplyReader AchievementsChanged(std::function<void(QString& achievements)> change, Notice refused,
                                Callback<bool> onFinish) {
    return Reply::Marker([=, owner = AccountMark()](bool ok) {
        if (ok)
            owner.Change([&](LoginData& cached) { change(cached.AchivementModelStr); });
        else
            refused.Show();
        onFinish(ok);
    });
}

void MarkUsed(QString& achievements, int id) {
    auto list = ParseRecord<QList<Achivement>>(achievements);
    if (!list)
        return;
    if (const auto entry = std::ranges::find(*list, id, &Achivement::id); entry != list->end())
        entry->isUsed = true;
    achievements = WriteRecord(*list);
}

} // namespace

void MorvaneService::getAchivementBaseData(const QString& userToken, const QString& username,
                                           Callback<std::optional<AchivementModelBaseData>> onFinish) {
    // The answer brings the gems as well, and must not bring those from before another call's change.
    const auto read = [=, this](GemTurn turn) {
        const Callback<std::optional<AchivementModelBaseData>> report = [onFinish, turn](auto data) {
            onFinish(std::move(data));
        };
        const auto nothing = Answering(report, AchivementModelBaseData{});
        Call({}, MethodAddress("getAchivementBaseData", {{"username", username}, {"TokenDB", userToken}}),
             Reply::RecordUnlessEmpty(report, nothing), nothing);
    };
    InGemTurn(read, Answering(onFinish, AchivementModelBaseData{}));
}

void MorvaneService::GetAchivementModels(Callback<std::optional<QList<AchivementModel>>> onFinish) {
    Call(CallKind::Telling(Notices::OfflineBlocking), "getAchivement", Reply::Record(onFinish));
}

void MorvaneService::UpdateAchivement(const QString& achievements, Callback<bool> onFinish) {
    Call(Usual,
         MethodAddress(
             "UpdateAchivement",
             {{"username", CachedAccount().Username}, {"Achivement", achievements}, {"TokenUser", Dal::GetTokenDB()}}),
         AchievementsChanged([achievements](QString& stored) { stored = achievements; },
                             {"خطا در بروزرسانی دستاوردها! مجددا اقدام نمایید."}, onFinish),
         Answering(onFinish, false));
}

void MorvaneService::UpdateAchivementNew(int achievementId, Callback<bool> onFinish) {
    const auto claim = [=, this](GemTurn turn) {
        const Callback<bool> report = [onFinish, turn](bool isGranted) { onFinish(isGranted); };
        Call(Usual,
             MethodAddress("UpdateAchivementNew", {{"username", CachedAccount().Username},
                                                   {"AchivementID", achievementId},
                                                   {"TokenUser", Dal::GetTokenDB()}}),
             AchievementsChanged([achievementId](QString& stored) { MarkUsed(stored, achievementId); },
                                 {"دستاورد را قبلا فعال کردید یا خطای ناخواسته! مجددا اقدام نمایید."}, report),
             InDoubt(report, false));
    };
    InGemTurn(claim, [onFinish] { onFinish(false); });
}

void MorvaneService::GetLeaderBoards(ListCallback<LeaderBoardModel> onFinish) {
    const auto use = [onFinish](const QString& reply) {
        const auto rows = ParseRecord<QList<LeaderBoardModel>>(Reply::FromQuotedBase64(reply).value_or(QString()));
        if (!rows)
            Notice{NoList, 2}.Show();
        onFinish(rows);
    };
    Call(CallKind::Telling(Notices::ConnectionTrouble), "GetLeaderBord", Reply::Text(use), Answering(onFinish, {}));
}

void MorvaneService::GetServers(ListCallback<ServerModel> onFinish) {
    const auto read = [onFinish](const QString& reply) {
        const std::optional<QString> json = reply.isEmpty() ? QString() : Reply::FromQuotedBase64(reply);
        return json && Reply::RecordOrEmpty<QList<ServerModel>>(onFinish)(*json);
    };
    const auto failed = [onFinish](CallFailure) {
        onFinish({});
        Notice{NoList}.Show();
    };
    Call({.needsToken = false}, MethodAddress("GetServers", {{"Language", GameState::instance->LanguageIndex}}), read,
         failed);
}

void MorvaneService::AddReport(const QString& usernameTarget, int message, bool inLobby, bool isAdmin,
                               Callback<bool> onFinish) {
    const auto use = [onFinish](bool sent) {
        Notice{sent ? "گزارش ارسال شد!" : "خطا در گزارش!"}.Show();
        onFinish(sent);
    };
    const auto failed = [onFinish](CallFailure failure) {
        if (failure == CallFailure::NoAnswer)
            onFinish(false);
    };
    Call(Usual,
         MethodAddress("AddReport", {{"TokenUser", CachedAccount().Token},
                                     {"usernameSender", CachedAccount().Username},
                                     {"usernameTarget", usernameTarget},
                                     {"msg", message},
                                     {"inLobby", inLobby},
                                     {"isAdmin", isAdmin}}),
         Reply::Marker(use), failed);
}

} // namespace Dravelin
