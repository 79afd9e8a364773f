#include "api/ApiClient.h"
#include "core/Setting.h"
#include "social/friends/SocialClient.h"
#include "tests/support/walk/RoomsClient.h"

namespace Dravelin::Social {
namespace {

/// The ready account at the client, and a second player who acts from elsewhere.
class SocialWalk : public RoomsClient {
public:
    SocialWalk() { LaunchToMainPage(); }

    void Does(SocialAction action, int target, qint64 request = 0) {
        EXPECT_TRUE(Await(client.ActAsync(action, target, request)).IsSuccess());
    }
    void Choose(const QString& tab) {
        Expect("the tabs", [&] { return Reach("socialTabs")->isEnabled(); });
        Click(tab);
    }
    void See(const QString& picture) {
        PassNotice();
        Look("social-walk-" + picture);
    }

    const int own = ServerAccount().profile.ID;
    Local::Account& sara = servers->Accounts().Create("sara", "secret-word", "سارا");
    QString token = servers->Accounts().IssueToken(sara);
    std::shared_ptr<ApiClient> api = std::make_shared<ApiClient>(
        *Setting<ApiOptions>().FindEndpoint(EndpointId::Social), Setting<ApiOptions>(), [] { return ""; });
    SocialClient client{{std::make_shared<ApiUserTransport>(api.get()), token}};
};

TEST_F(SocialWalk, TwoPlayersMeetBecomeFriendsAndPart) {
    Does(SocialAction::Follow, own);
    Tap("friends");
    Tap("پذیرش");
    See("requests");
    Choose("دنبال‌کنندگان");
    Reach("سارا");
    See("followers");
    Click("سارا");
    EXPECT_EQ(valueOf(Reach("cardName"), "source"), "سارا");
    See("card");

    Click("دوستان");
    Expect("the strangers", [&] { return Reach("friendAction")->isEnabled(); });
    Click("friendAction");
    Reach("لغو درخواست");
    See("card-friends");
    const auto relation = Await(client.RelationshipAsync(own));
    Does(SocialAction::AcceptRequest, 0, *relation.Value().RequestId);
    Click("back");
    Choose("دوستان");
    Reach("سارا");
    Click("rowSecondary" + QString::number(sara.profile.ID));
    Reach("privateChat");
    See("message");
    Key(Qt::Key_Escape);
    // The first has left the field.
    Key(Qt::Key_Escape);
    Click("سارا");
    Reach("cardName");
    Click("دوستان");
    Expect("the friendship", [&] { return Shows("حذف دوستی") && Reach("friendAction")->isEnabled(); });
    Click("friendAction");
    Tap("بله");
    Reach("درخواست دوستی");
    Click("back");
    Expect("the list without her", [&] { return !FindShown("سارا"); });
    Click("back");

    Tap("quickAccess");
    Advance(0.3);
    Click("quickFriends");
    Choose("تنظیمات");
    Expect("the settings", [&] { return isChecked(Reach("showFollowers")); });
    Click("showFollowers");
    Click("savePrivacy");
    ExpectText("تنظیمات ذخیره شد.");
    See("privacy");
    const auto hidden = Await(client.PageAsync(own, false, SocialList::Followers));
    EXPECT_EQ(hidden.Error().ServiceCode, int(SocialCode::Private));
    Click("back");

    // The floating button stands where it was out of the way of the page before.
    Advance(0.5);
    Tap("profile");
    EXPECT_EQ(textOf(Reach("ownTitle")), ServerAccount().profile.AdminGiftName);
    Tap("ownCard");
    EXPECT_EQ(textOf(Reach("cardTitle")), ServerAccount().profile.AdminGiftName);
    See("own-card");
}

} // namespace
} // namespace Dravelin::Social
