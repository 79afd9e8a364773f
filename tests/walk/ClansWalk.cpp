#include "api/ApiClient.h"
#include "api/UserTransport.h"
#include "core/Setting.h"
#include "localserver/clans/ClanHall.h"
#include "tests/support/walk/RoomsClient.h"

namespace Dravelin::Clans {
namespace {

using Local::Fault;

/// A player without a clan at the client, and a second one who acts from elsewhere.
class ClansWalk : public RoomsClient {
public:
    ClansWalk() {
        founder.profile.Gem = 1000;
        sara.profile.PlayTime = 600;
        LaunchToLogin();
        SubmitLogin("founder", "secret-word");
        ReachMainPage();
    }

    /// One of the older calls, by Sara.
    int SaraCalls(const QString& method, const Json& body) {
        const auto answer =
            Await(ApiUserTransport(api.get()).PostAsync("services/" + method + "?TokenUser=" + token, body, token, {}));
        return answer.IsSuccess() ? answer.Value().toInt() : 0;
    }
    Local::ClanEntry& Own() { return *servers->Get<Local::ClanHall>().Find(founder.profile.ClanId); }
    void See(const QString& picture) {
        PassNotice();
        Look("clan-walk-" + picture);
    }
    void Found() {
        Tap("clans");
        Reach("سیمرغ");
        See("list");
        Tap("foundClan");
        Fill("clanNameInput", "شب‌زنده‌داران");
        Fill("clanSlogan", "تا صبح کنار هم بیدار می‌مانیم.");
        Fill("clanMessage", "هر شب ساعت نه دور یک میز جمع می‌شویم.");
        Fill("clanRules", "با احترام بازی کنید و میز را رها نکنید.");
        Tap("clanJoinType");
        Tap("با درخواست");
        See("maker");
        Tap("sendClan");
        ExpectText("گروه با موفقیت ساخته شد؛ منتظر تایید باشد!");
        PassNotice();
        EXPECT_EQ(founder.profile.Gem, 500);
        Tap("نام تایید نشده");
        Reach("openBoard");
    }
    void TakeIn() {
        EXPECT_EQ(SaraCalls("AddMemberToClan", {{"clanID", Own().clan.id}}), 1);
        Tap("joinRequests");
        Reach("سارا");
        See("requests");
        Tap("پذیرش");
        ExpectText("درخواست ارسال شد!");
        EXPECT_TRUE(Own().HasMember(sara.profile.ID));
        PassNotice();
        Click("back");
    }
    void OpenSara(const QString& action) {
        PassNotice();
        // The members stand below all else.
        Drag({540, 1800}, {540, 200});
        Advance(1);
        Tap("سارا");
        Tap(action);
        PassNotice();
    }
    /// Once to see what will be done, and once to do it.
    void Confirm() {
        Tap("confirmReward");
        Tap("confirmReward");
    }

    Local::Account& founder = servers->Accounts().Create("founder", "secret-word", "بنیان‌گذار");
    Local::Account& sara = servers->Accounts().Create("sara", "secret-word", "سارا");
    QString token = servers->Accounts().IssueToken(sara);
    std::shared_ptr<ApiClient> api = std::make_shared<ApiClient>(*Setting<ApiOptions>().FindEndpoint(EndpointId::Clan),
                                                                 Setting<ApiOptions>(), [] { return ""; });
};

TEST_F(ClansWalk, AClanIsFoundedAndLooksAfterItsMembers) {
    Found();
    TakeIn();
    See("page");

    OpenSara("کاربر ارشد");
    ExpectText("تغییر عضویت ثبت شد.");
    EXPECT_EQ(Own().RankOf(sara.profile.ID), Local::ClanEntry::Senior);
    OpenSara("entitleMember");
    Fill("responsibility", "مسئول میزها");
    See("title");
    Confirm();
    ExpectText("مسئولیت ذخیره شد.");
    EXPECT_EQ(Own().RowOf(sara.profile.ID)->ResponsibilityTitle, "مسئول میزها");

    Own().days.append({.BusinessDate = "2026-01-01", .GameCount = 2, .GameSeconds = 2 * 3600});
    Tap("clanAchievements");
    Tap("دریافت دستاورد");
    ExpectText("دستاورد کلن دریافت شد.");
    EXPECT_EQ(Own().diamonds, 100);
    Click("back");

    const int gems = sara.profile.Gem;
    const QString transfers = "clan-achievements/treasury/transfers";
    Https().SetFault(transfers, Fault::Lost());
    OpenSara("rewardMember");
    Tap("کاربر ویژه");
    See("reward-special-user");
    Tap("الماس");
    PassNotice();
    Fill("rewardGems", "40");
    See("reward");
    Confirm();
    Reach("recoverReward");
    See("reward-pending");
    Https().ClearFaults();
    Tap("recoverReward");
    ExpectText("انجام درخواست قبلی از رسید سرور تأیید شد.");
    EXPECT_EQ(sara.profile.Gem, gems + 40);
    EXPECT_EQ(Own().diamonds, 60);

    Tap("openBoard");
    Reach("اولین پیام را شما بنویسید.");
    Type("خوش آمدی سارا");
    Key(Qt::Key_Return);
    Expect("the message", [&] { return Own().messages.size() == 1; });
    EXPECT_GT(SaraCalls("AddMessage", {{"ClanID", Own().clan.id}, {"Message", "ممنون! امشب هستم."}}), 0);
    Reach("ممنون! امشب هستم.");
    See("board");
}

} // namespace
} // namespace Dravelin::Clans
