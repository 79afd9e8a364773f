#include "account/ShopCatalogPolicy.h"
#include "media/achievements/PublicCardImageMap.h"
#include "settings/GameState.h"
#include "social/profile/collections/ProfileCollectionsPanel.h"
#include "tests/support/walk/RoomsClient.h"

namespace Dravelin::ProfileCollections {
namespace {

using Local::Fault;

constexpr auto SetActive = "user-customizations/items/set-active";
constexpr int Rival = 900'005;

class ProfileCollectionsTest : public RoomsClient {
public:
    ProfileCollectionsTest() {
        for (int item = 0; item < 45; ++item)
            ServerAccount().Grant(CustomizationGroup::Avatar, item);
        ServerAccount().Grant(CustomizationGroup::Frame, 5);
        LaunchToMainPage();
        QQuickItem* page = instantiate("Ui/containers/TitledPage", stage->DesignArea());
        auto* body = valueOf(page, "body").value<QQuickItem*>();
        view = instantiate("Social/profile/collections/ProfileCollections", body);
        view->setSize(body->size());
    }

    ProfileCollectionsPanel& Panel() { return *componentOf<ProfileCollectionsPanel>(view); }
    void Open(ProfileCollectionKind kind, int userId) {
        Panel().Open(int(kind), userId);
        Settle();
    }
    void Settle() {
        Expect("the collection", [&] { return !Panel().Pages()->IsLoading() && !Panel().changing; });
        Frames(2);
    }
    ProfileCollectionCard Card(const QString& key) {
        const auto& cards = Panel().Cards()->Records();
        const auto found = std::ranges::find(cards, key, &ProfileCollectionCard::key);
        return found == cards.end() ? ProfileCollectionCard{} : *found;
    }
    void Activate(const QString& key) {
        Panel().Activate(Card(key).id);
        Settle();
    }

    QPointer<QQuickItem> view;
};

TEST_F(ProfileCollectionsTest, AnybodysItemsAchievementsAndCardsGrowPageByPage) {
    Open(ProfileCollectionKind::Ownership, Rival);
    Look("collections-items");
    EXPECT_FALSE(Panel().Cards()->Records().isEmpty());
    EXPECT_EQ(Panel().Cards()->Records().first().action, "");
    Panel().SelectFilter(CustomizationGroup::RoomBackground);
    Settle();
    EXPECT_EQ(
        Panel().Pages()->Status(),
        "انتخاب این زمینه‌ها در ساخت یا مدیریت اتاق انجام می‌شود.");

    Open(ProfileCollectionKind::Achievements, ServerAccount().profile.ID);
    Look("collections-achievements");
    EXPECT_EQ(Panel().Cards()->rowCount(), 2);
    EXPECT_TRUE(Shows("الماس"));

    Open(ProfileCollectionKind::CompetitionAwards, Rival);
    Look("collections-cards");
    EXPECT_EQ(Panel().Cards()->rowCount(), 20);
    Click("moreCollection");
    Settle();
    EXPECT_GT(Panel().Cards()->rowCount(), 20);
    EXPECT_FALSE(Panel().Pages()->CanLoadMore());
}

TEST_F(ProfileCollectionsTest, ThePortraitFollowsThoughTheTabWasLeft) {
    QQuickItem* portrait = instantiate("Media/appearance/PlayerAvatar", stage->DesignArea());
    setValue(view, "profileAvatar", QVariant::fromValue(portrait));
    Open(ProfileCollectionKind::Ownership, ServerAccount().profile.ID);
    Https().SetFault(SetActive, Fault::Late(), 1);
    Panel().Activate(Card("avatar/43").id);
    Expect("the change", [&] { return Https().LateAnswerCount() == 1; });
    EXPECT_TRUE(Shows("در حال تغییر آیتم فعال…"));
    hide(view);
    Https().ReleaseLateAnswers();
    Expect("the portrait", [&] { return valueOf(portrait, "key") == "avatar/43"; });
}

TEST_F(ProfileCollectionsTest, WhateverBecomesOfTheAnswerItShowsWhatTheServerHolds) {
    Open(ProfileCollectionKind::Ownership, ServerAccount().profile.ID);
    Look("collections-own");
    const std::pair<Fault, bool> answers[] = {{Fault::Lost(), true},
                                              {Fault::Dropped(), false},
                                              {Fault::Rubbish(), false},
                                              {Fault::CutOff(), true},
                                              {Fault::Status(500), false}};
    for (int item = 44; const auto& [fault, isCarriedOut] : answers) {
        const QString key = ShopCatalogPolicy::Key(CustomizationGroup::Avatar, item);
        Https().SetFault(SetActive, fault);
        Https().KeepRequests();
        Activate(key);
        Https().ClearFaults();
        EXPECT_EQ(Https().Requests(SetActive).size(), 1);
        EXPECT_EQ(ServerAccount().Appearance().AvatarId == item, isCarriedOut);
        EXPECT_EQ(Card(key).isActive, isCarriedOut);
        EXPECT_EQ(GameState::instance->CashUserData->Avatar, ServerAccount().profile.Avatar);
        --item;
    }
}

TEST_F(ProfileCollectionsTest, AnUncertainAvatarIsReadAgainBeforeAnythingElseIsPutOn) {
    Open(ProfileCollectionKind::Ownership, ServerAccount().profile.ID);
    Https().SetFault("user-customizations/items/change-state", Fault::Status(500));
    Activate("avatar/44");
    EXPECT_TRUE(Panel().Pages()->CanRetry());
    EXPECT_FALSE(Panel().canAct);
    Panel().SelectFilter(CustomizationGroup::Frame);
    Settle();
    EXPECT_FALSE(Panel().canAct);

    Https().ClearFaults();
    Panel().Pages()->Retry();
    Settle();
    EXPECT_EQ(GameState::instance->CashUserData->Avatar, 44);
    Activate("frame/5");
    EXPECT_EQ(ServerAccount().Appearance().FrameId, 5);
    EXPECT_EQ(Panel().Pages()->Status(), "انتخاب شما بروز شد.");
}

TEST_F(ProfileCollectionsTest, ALatePageNeverLandsOnAnotherPlayer) {
    Https().SetFault("public-competitions/users", Fault::Late(), 1);
    Panel().Open(int(ProfileCollectionKind::CompetitionAwards), Rival);
    ASSERT_TRUE(WaitFor([&] { return Https().LateAnswerCount() == 1; }));
    Panel().Open(int(ProfileCollectionKind::CompetitionAwards), Rival + 1);
    Https().ReleaseLateAnswers();
    Settle();
    EXPECT_EQ(Panel().Cards()->rowCount(), 20);

    Https().SetFault("public-competitions/users", Fault::Rubbish());
    Panel().Pages()->LoadMore();
    Settle();
    EXPECT_EQ(Panel().Pages()->Status(), "اطلاعات این بخش با نسخهٔ فعلی سازگار نیست.");
    Https().ClearFaults();
    Click("retryCollection");
    Settle();
    EXPECT_GT(Panel().Cards()->rowCount(), 20);
}

TEST(PublicCardImageMapTest, ACodeWithTwoPicturesHasNone) {
    const PublicCardImageMap map{{{1, "a"}, {2, "b"}, {2, "c"}}};
    EXPECT_EQ(map.Find(1), "a");
    EXPECT_EQ(map.Find(2), "");
    EXPECT_EQ(map.Find(3), "");
}

} // namespace
} // namespace Dravelin::ProfileCollections
