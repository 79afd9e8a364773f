#include "services/legacy/MorvaneService.h"

#include "services/legacy/CallParts.h"
#include "settings/Dal.h"

namespace Dravelin {

namespace {

constexpr CallKind Usual = CallKind::Telling(Notices::Offline);
constexpr CallKind Anonymous{.noAnswer = Notices::Offline, .needsToken = false};

struct RoomNameOutcome {
    int code;
    const char* notice;
};

RoomNameOutcome OutcomeOfNewName(const QString& reply) {
    constexpr RoomNameOutcome known[] = {
        {1, "نام برای بازبینی مدیران ارسال شد."}, {-2, "خطا در شناسایی کاربر! مجددا اقدام نمایید."},
        {-3, "شما 3 نام را قبلا رزرو کرده اید!"}, {-4, "خطا در فرآیند در ج نام جدید! مجددا اقدام نمایید."},
        {-5, "نام انتخابی تکراری است!"},
    };
    for (const RoomNameOutcome& outcome : known)
        if (reply == QString::number(outcome.code))
            return outcome;
    return {-5, "خطای ناخواسته در فرآیند، مجدد تلاش کنید!"};
}

} // namespace

void MorvaneService::GetProfileUsers(const QString& username, Callback<profileUser> onFinish) {
    Call(Usual, MethodAddress("GetProfileByUsername", {{"username", username}}), Reply::RecordOrEmpty(onFinish),
         Answering(onFinish, {}));
}

void MorvaneService::GetProfileAchivementByUsername(const QString& username, Callback<UserProfileAchivement> onFinish) {
    Call(Usual, MethodAddress("GetProfileAchivementByUsername", {{"username", username}}),
         Reply::RecordOrEmpty(onFinish), Answering(onFinish, {}));
}

void MorvaneService::GetProfileAchivementByID(int id, Callback<UserProfileAchivement> onFinish) {
    Call(Usual, MethodAddress("GetProfileAchivementByID", {{"id", id}, {"TokenUser", Dal::GetTokenDB()}}),
         Reply::RecordOrEmpty(onFinish), Answering(onFinish, {}));
}

void MorvaneService::GetRoomNames(ListCallback<RoomName> onFinish) {
    Call(Usual,
         MethodAddress("SelectRoomNameByUsername",
                       {{"username", CachedAccount().Username}, {"TokenUser", CachedAccount().Token}}),
         Reply::RecordOrEmpty<QList<RoomName>>(onFinish), Answering(onFinish, {}));
}

void MorvaneService::GetRunnedGames(ListCallback<RunnedGame> onFinish) {
    Call(Anonymous, "SelectRunnedGames", Reply::RecordOrEmpty<QList<RunnedGame>>(onFinish), Answering(onFinish, {}));
}

void MorvaneService::AddRoomName(const QString& newName, Callback<int> onFinish) {
    const auto use = [onFinish](const QString& reply) {
        const RoomNameOutcome outcome = OutcomeOfNewName(reply);
        Notice{outcome.notice}.Show();
        onFinish(outcome.code);
    };
    Call(Usual,
         MethodAddress(
             "AddRoomName",
             {{"username", CachedAccount().Username}, {"roomName", newName}, {"TokenUser", CachedAccount().Token}}),
         Reply::Text(use), Answering(onFinish, -1));
}

void MorvaneService::UpdateRoomName(const QString& newName, int id, Callback<bool> onFinish) {
    const auto use = [onFinish](bool ok) {
        Notice{ok ? "نام برای بازبینی مدیران بروز شد." : "نام تکراری و یا خطا در انجام فرآیند، مجددا تلاش کنید!"}
            .Show();
        onFinish(ok);
    };
    Call(Usual,
         MethodAddress("UpdateRoomName", {{"id", id}, {"NewName", newName}, {"TokenUser", CachedAccount().Token}}),
         Reply::Marker(use), Answering(onFinish, false));
}

void MorvaneService::GetRoomIsActivated(const QString& guid, Callback<bool> onFinish) {
    Call(Anonymous, MethodAddress("IsRunnedGamesActive", {{"Guid", guid}}),
         Reply::Text([onFinish](const QString& reply) { onFinish(reply == "1"); }));
}

void MorvaneService::GetRoomIsOver(const QString& guid, Action onOver) {
    const auto use = [onOver](const QString& reply) {
        if (reply == "0")
            onOver();
    };
    Call({.needsToken = false}, MethodAddress("IsRunnedGamesActive", {{"Guid", guid}}), Reply::Text(use), {},
         {.showLoader = false});
}

} // namespace Dravelin
