#include "social/friends/SocialPanel.h"
#include "account/CustomizationSessionCoordinator.h"
#include "account/ShopCatalogPolicy.h"
#include "core/Setting.h"
#include "localserver/social/SocialService.h"
#include "protocol/rooms/MatchmakerSettings.h"
#include "services/hub/ServiceHub.h"
#include "social/profile/PublicProfileDecorations.h"
#include "tests/support/walk/RoomsClient.h"

namespace Dravelin::Social {
namespace {

using Local::Fault;
using Local::Response;
using Local::SocialService;

class SocialPages : public RoomsClient {
public:
    SocialPages() { LaunchToMainPage(); }

    void OpenFriends() {
        Tap("friends");
        Settle();
    }
    void Settle() {
        Expect("the end of the work", [&] { return Panel().IsActive() && !Panel().busy; });
    }
    void Choose(const QString& tab) {
        Click(tab);
        Settle();
    }
    /// The one in front, since a card leaves the list that it was opened from behind it.
    SocialPanel& Panel() {
        SocialPanel* front = Find<SocialPanel>();
        for (SocialPanel* panel : componentsInChildren<SocialPanel>(stage->DesignArea()))
            if (panel->IsActive() && (!front->IsActive() || panel->otherProfile))
                front = panel;
        return *front;
    }
    qsizetype Rows() { return Panel().Users()->rowCount(); }
    qsizetype Sent(const QString& path) { return Https().Requests("Social/" + path).size(); }
    /// Answers the next page with these players.
    void AnswerPage(const QList<int>& ids, bool hasMore) {
        Json items = Json::array();
        for (const int id : ids)
            items.push_back({{"id", id}, {"displayName", QString("player %1").arg(id)}, {"avatar", " 12 "}});
        const Json page{{"items", items},
                        {"hasMore", hasMore},
                        {"nextLastId", hasMore ? Json(100) : Json()},
                        {"nextLastCreatedAt", hasMore ? Json("2024-05-01T10:00:00Z") : Json()}};
        Https().SetFault("Social/FriendsMore", Fault::Answer(Response::FromJson(page)), 1);
    }
    void OpenCard(int player) {
        AnswerPage({player}, false);
        OpenFriends();
        Choose("دوستان");
        Click("player " + QString::number(player));
        Reach("cardName");
        Click("دوستان");
        Settle();
    }
};

TEST_F(SocialPages, RequestsAreAnsweredAndFriendsRemoved) {
    OpenFriends();
    Look("social-requests");
    EXPECT_EQ(Rows(), 6);
    const int friends = textOf(FindShown("friendsCount")).toInt();
    Click("rowPrimary900071");
    ExpectText("عملیات انجام شد.");
    Settle();
    Click("rowSecondary900072");
    Settle();
    EXPECT_EQ(Rows(), 4);
    QSet<QString> reached;
    for (int press = 0; press < 30; ++press) {
        Key(Qt::Key_Tab);
        reached += stage->Window()->activeFocusItem()->objectName();
    }
    EXPECT_TRUE(reached.contains("rowPrimary900070") && !reached.contains("rowPrimary900071"));
    EXPECT_EQ(Panel().friendsCount, QString::number(friends + 1));

    Choose("دوستان");
    Look("social-friends");
    Click("حذف دوستی");
    Key(Qt::Key_Escape);
    EXPECT_EQ(Sent("RemoveFriend"), 0);
    Click("حذف دوستی");
    Look("social-confirmation");
    Click("بله");
    Settle();
    EXPECT_EQ(Panel().friendsCount, QString::number(friends));
    EXPECT_EQ(Rows(), 19);
    while (Panel().Pages()->HasMore()) {
        Panel().Pages()->LoadMore();
        Settle();
    }
    EXPECT_EQ(Rows(), friends);

    Choose("دنبال‌کنندگان");
    Look("social-followers");
    Choose("دنبال‌شده‌ها");
    Look("social-following");
    Choose("تنظیمات");
    Click("showFriends");
    Click("savePrivacy");
    ExpectText("تنظیمات ذخیره شد.");
    Look("social-privacy");
    EXPECT_FALSE(Panel().showFriends);

    Https().SetFault("Social/Privacy", Fault::Rubbish(), 2);
    Click("showFriends");
    Click("savePrivacy");
    Settle();
    Look("social-privacy-failed");
    EXPECT_FALSE(Panel().showFriends) << "It has been neither saved nor read again.";
}

TEST_F(SocialPages, ANextPageThatFailsKeepsTheRowsAndIsAskedForAgain) {
    OpenFriends();
    Choose("دوستان");
    Https().SetFault("Social/FriendsMore", Fault::Rubbish(), 1);
    Click("more");
    Settle();
    EXPECT_EQ(Rows(), 20);
    EXPECT_TRUE(FindShown("تلاش دوباره"));
    Look("social-page-failed");
    Click("more");
    Settle();
    EXPECT_EQ(Rows(), 40);
    const auto asked = Https().Requests("Social/FriendsMore");
    ASSERT_EQ(asked.size(), 3);
    EXPECT_EQ(asked[1].target, asked[2].target);
}

TEST_F(SocialPages, AListThatFailsBeforeTheCountsComeIsAskedForAgainWithOnePress) {
    Https().SetFault("Social/Counts", Fault::Late(), 1);
    Https().SetFault("Social/PendingRequests", Fault::Rubbish(), 1);
    Tap("friends");
    ASSERT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 1 && Panel().Pages()->CanRetry(); }));
    EXPECT_FALSE(FindShown("تلاش دوباره")) << "It would do nothing yet.";
    Https().ReleaseLateAnswers();
    Settle();
    Click("تلاش دوباره");
    Settle();
    EXPECT_EQ(Rows(), 6);
}

TEST_F(SocialPages, AListWhoseLastShownRowGoesIsNotEmptyWhileItGoesOn) {
    OpenFriends();
    AnswerPage({900'001}, true);
    Choose("دوستان");
    AnswerPage({900'002}, false);
    Click("حذف دوستی");
    Click("بله");
    Settle();
    EXPECT_TRUE(FindShown("player 900002"));
}

TEST_F(SocialPages, AnActionWithoutAnAnswerIsSentOnceAndTheStateReadAgain) {
    OpenFriends();
    Https().SetFault("Social/RespondFriendRequest", Fault::Lost(), 1);
    Click("پذیرش");
    ExpectText("پاسخ عملیات قطعی نیست");
    Settle();
    EXPECT_EQ(Sent("RespondFriendRequest"), 1);
    EXPECT_EQ(Rows(), 5);
}

TEST_F(SocialPages, APressNeverActsOnThePlayerWhoTookTheRow) {
    OpenFriends();
    Choose("دوستان");
    QQuickItem* button = FindShown("حذف دوستی");
    const QPointF place = centreOf(button);
    Press(place);
    AnswerPage({900'010, 900'011}, false);
    Panel().SelectTab(1);
    Settle();
    Release();
    Frames(2);
    EXPECT_FALSE(Shows("دوستی با این کاربر حذف شود؟"));
}

TEST_F(SocialPages, ACardTellsHowTheTwoStand) {
    OpenCard(SocialService::ReservedPlayer);
    EXPECT_TRUE(Shows("این فهرست خصوصی است.") && !FindShown("تلاش دوباره"));
    Look("card-social-private");
    const QPointF ask = centreOf(FindShown("friendAction"));
    for (int tap = 0; tap < 2; ++tap) {
        Click(ask);
        Settle();
        EXPECT_TRUE(FindShown("لغو درخواست")) << tap;
    }
    Click("followAction");
    Reach("لغو دنبال‌کردن");
    Settle();
    Click("لغو درخواست");
    Reach("درخواست دوستی");
    Settle();
    Click("back");
    Click("back");

    OpenCard(SocialService::SulkingPlayer);
    EXPECT_TRUE(Shows("ارتباط مسدود است"));
    EXPECT_FALSE(FindShown("friendAction")->isEnabled() || FindShown("rejectAction"));
    Look("card-social-blocked");
}

TEST_F(SocialPages, AFriendWhoIsRemovedOnACardThatIsClosedLeavesTheListBelow) {
    OpenFriends();
    Choose("دوستان");
    const QString friends = Panel().friendsCount;
    Panel().ProfileClicked(900'001);
    Reach("cardName");
    Click("دوستان");
    Settle();
    Https().SetFault("Social/RemoveFriend", Fault::Late(), 1);
    Click("friendAction");
    Click("بله");
    ASSERT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 1; }));
    Click("back");
    EXPECT_EQ(Panel().friendsCount, friends);
    Https().ReleaseLateAnswers();
    Expect("the new count", [&] { return Panel().friendsCount == QString::number(friends.toInt() - 1); });
    Settle();
    EXPECT_FALSE(FindShown("rowPrimary900001"));
}

TEST_F(SocialPages, ALateCardComesOnlyForTheLastRowAndWhileTheListIsShown) {
    OpenFriends();
    Choose("دوستان");
    constexpr auto profiles = "services/GetProfileAchivementByID";
    Https().SetFault(profiles, Fault::Late(), 2);
    for (const int player : {900'001, 900'002}) {
        const qsizetype asked = Https().Requests(profiles).size();
        Panel().ProfileClicked(player);
        ASSERT_TRUE(WaitFor([&] { return Https().Requests(profiles).size() > asked; }));
    }
    Https().ReleaseLateAnswers();
    Reach("cardName");
    EXPECT_TRUE(Shows("#900002"));

    // The list is where it was.
    Click("back");
    EXPECT_EQ(Panel().tab, 1);
    Https().SetFault(profiles, Fault::Late(), 1);
    Panel().ProfileClicked(900'001);
    ASSERT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 1; }));
    Click("back");
    Https().ReleaseLateAnswers();
    PassNotice();
    EXPECT_FALSE(FindShown("cardName"));
}

TEST_F(SocialPages, WhatComesAfterTheSignOutReachesNobody) {
    Https().SetFault("Social/", Fault::Late());
    Tap("friends");
    ASSERT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 2; }));
    Key(Qt::Key_F5);
    Click("confirmSignOut");
    Https().ClearFaults();
    Https().ReleaseLateAnswers();
    Reach("login");
    EXPECT_FALSE(Find<SocialPanel>());
    SubmitLogin();
    ReachMainPage();
    EXPECT_FALSE(Find<SocialPanel>());
}

TEST_F(SocialPages, TheOwnCardFollowsTheFrameThatIsPutOn) {
    ServerAccount().Grant(CustomizationGroup::Frame, 3);
    Tap("profile");
    EXPECT_EQ(textOf(Reach("ownTitle")), ServerAccount().profile.AdminGiftName);
    Tap("ownCard");
    EXPECT_EQ(textOf(Reach("cardTitle")), ServerAccount().profile.AdminGiftName);
    const auto& looks = *Find<PublicProfileDecorations>();
    EXPECT_EQ(looks.frame, "frame/0");
    CustomizationSessionCoordinator& items = *ServiceHub::Instance->Customization();
    Await(items.SetOwnedActiveAsync(items.Session(), CustomizationGroup::Frame, 3, true));
    EXPECT_EQ(looks.frame, "frame/3");
    Look("card-own");
}

using Decorations = SceneTest;

TEST_F(Decorations, AreThoseThatTheBackendKnows) {
    auto& looks = *addComponent<PublicProfileDecorations>(Load("Item {}"));
    const auto bind = [&](const profileUser& player) {
        looks.Bind(player);
        return QStringList{looks.isKnown ? looks.title : QString(), looks.frame};
    };
    EXPECT_EQ(bind({.ProfileContractVersion = 2, .FrameId = 4, .AdminGiftName = "<b>قهرمان</b>"}),
              QStringList({"قهرمان", "frame/4"}));
    EXPECT_EQ(bind({.ProfileContractVersion = 2, .FrameId = -1, .AdminGiftName = " "}), QStringList({"عادی", ""}));
    EXPECT_EQ(bind({.ProfileContractVersion = 1, .FrameId = 4, .AdminGiftName = "x"}), QStringList({"", ""}));
    EXPECT_EQ(bind({.FrameId = 4}), QStringList({"", ""}));
}

TEST_F(RoomsClient, WhatTheSettingsLeaveOutIsSaidToBeUnavailable) {
    Setting<ApiOptions>().endpoints.removeIf([](const ApiEndpoint& role) { return role.id == EndpointId::Social; });
    Setting<MatchmakerSettings>().server.clear();
    LaunchToMainPage();
    Click("quickMatch");
    Click("quickMatch0");
    ExpectText("بازی سریع در دسترس نیست.");
    Key(Qt::Key_Escape);
    Tap("friends");
    ExpectText("سرویس سوشال در دسترس نیست.");
}

} // namespace
} // namespace Dravelin::Social
