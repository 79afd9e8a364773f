/*
 * Checks which avatar, frame and tombstone pictures the player's own profile and a room card show,
 * and what replaces them when an item is missing, ambiguous or signed out. The fixture equips the
 * account before the scene loads, so the session opened by `SignIn` already finds the active
 * items. Tests then refresh the own profile or bind the card, let frames pass and compare picture
 * keys.
 */
#include "media/appearance/RoomCardAppearance.h"
#include "media/appearance/SelfProfileAppearancePresenter.h"
#include "settings/GameState.h"
#include "tests/media/MediaTest.h"

namespace Dravelin {
namespace {

class Appearance : public MediaTest {
public:
    Appearance() {
        AddPictures({"avatar/5", "avatar/6", "avatar/-300", "frame/2", "tombstone/3"});
        // The pairs are item group and item: 0 is the avatar, 1 the frame and 2 the tombstone, so
        // (1, 2) shows up as the key frame/2.
        for (const auto& [group, item] : {std::pair(0, 5), {1, 2}, {2, 3}}) {
            Account().Grant(group, item);
            Account().SetActive(group, item, true);
        }
        Show("SelfAvatar { objectName: 'self' } CardAvatar { objectName: 'card' } RoomSelfAppearance {}");
    }

    // Depends on the order of the children: the main picture comes first and its frame second.
    QString Looks(const QString& name) const {
        const QList<QQuickItem*> pictures = Element(name)->childItems();
        return KeyShownBy(pictures[0]) + " in " + KeyShownBy(pictures[1]);
    }
    void RefreshSelf() {
        Find<SelfProfileAppearancePresenter>()->Refresh();
        Frames();
    }
    void BindCard(int avatar, int frame, int tombstone) {
        RoomUser member;
        member.AvatarIndex = avatar;
        member.AvatarFrameIndex = frame;
        member.TombstoneIndex = tombstone;
        Find<RoomCardAppearance>()->RefreshUser(&member);
        Frames();
    }
    void SetDead(bool dead) {
        Find<RoomCardAppearance>()->SetDead(dead);
        Frames();
    }
};

TEST_F(Appearance, TheOwnLooksComeFromTheActiveItemsUnlessTheServerAssignedAnAvatar) {
    RefreshSelf();
    EXPECT_EQ(Looks("self"), "fallback in fallback");
    SignIn();
    RefreshSelf();
    EXPECT_EQ(Looks("self"), "avatar/5 in frame/2");

    // Both pictures are still on show and therefore leased, so the trim may not drop them and the
    // refresh loads nothing again.
    assets->TrimIdleCache(true);
    RefreshSelf();
    EXPECT_EQ(art->loads.size(), 2);

    GameState::instance->CashUserData->Avatar = -300;
    RefreshSelf();
    EXPECT_EQ(Looks("self"), "avatar/-300 in frame/2");
    EXPECT_TRUE(Find<SelfProfileAppearancePresenter>()->UsesManualAvatar());
}

TEST_F(Appearance, TwoActiveAvatarsShowNeitherAndKeepThePlayerFromSittingDown) {
    SignIn();
    RoomUser self;
    ASSERT_TRUE(Network().roomSelfAppearance(self));
    EXPECT_EQ(std::tuple(self.AvatarIndex, self.AvatarFrameIndex, self.TombstoneIndex), std::tuple(5, 2, 3));

    // Only group 0 is switched on as a whole; the frame and the tombstone keep their state. The
    // second sign-in is what makes the session read the change.
    for (Local::OwnedItem& item : Account().items)
        item.isActive |= item.groupId == 0;
    SignIn();
    RefreshSelf();
    EXPECT_EQ(Looks("self"), "fallback in frame/2");
    EXPECT_TRUE(Logged("Avatar=Ambiguous, frame=Ready"));
    EXPECT_FALSE(Network().roomSelfAppearance(self));
}

TEST_F(Appearance, AfterAFailedReadingOfTheItemsTheNextTryFindsASeat) {
    SignIn();
    // The fault answers one request only, so the reading after it can succeed without the test
    // asking for it.
    Https().SetFault("user-customizations/users", Local::Fault::Status(500), 1);
    Await(Ownership().SetOwnedActiveAsync(Ownership().Session(), 0, 5, true));
    RoomUser self;
    EXPECT_FALSE(Network().roomSelfAppearance(self));
    ASSERT_TRUE(WaitFor([] { return Ownership().State() == CustomizationLoadState::Ready; }));
    EXPECT_TRUE(Network().roomSelfAppearance(self));
}

TEST_F(Appearance, DeathSwapsOnlyTheMainPictureAndOutlivesARefreshAndHiding) {
    SignIn();
    assets->TrimIdleCache(true);
    BindCard(6, 2, 3);
    SetDead(true);
    EXPECT_EQ(Looks("card"), "tombstone/3 in frame/2");
    // Death changes the main picture alone; the frame is not loaded a second time.
    EXPECT_EQ(art->loads.count("frame/2"), 1);

    hide(Element("card"));
    EXPECT_EQ(assets->LeaseCount(), 0);
    show(Element("card"));
    Frames();
    EXPECT_EQ(Looks("card"), "tombstone/3 in frame/2");

    // A negative index is valid for an avatar but not for a tombstone: the dead card shows the
    // fallback without even trying tombstone/-300, while avatar/-300 appears once the card is
    // alive.
    BindCard(-300, 9, -300);
    EXPECT_EQ(Looks("card"), "fallback in fallback");
    SetDead(false);
    EXPECT_EQ(Looks("card"), "avatar/-300 in fallback");
    EXPECT_TRUE(Logged("[RoomAppearance] Image unavailable: frame/9 (AssetDeliveryException)."));
    EXPECT_FALSE(Logged("tombstone/-300"));
}

TEST_F(Appearance, SigningOutClearsWhatIsShownAndWhatIsOnItsWay) {
    SignIn();
    // The card fetches frame/2 before the hold, so the own profile can show that frame while its
    // avatar is still on its way.
    BindCard(-1, 2, 0);
    art->Hold();
    RefreshSelf();
    EXPECT_EQ(Looks("self"), "fallback in frame/2");

    // No frame runs between the release and the end of the session, so the avatar arrives for a
    // session that is over.
    art->Release();
    Ownership().EndSession();
    Frames(3);
    EXPECT_EQ(Looks("self"), "fallback in fallback");
    EXPECT_EQ(Looks("card"), "fallback in fallback");
    EXPECT_EQ(assets->LeaseCount(), 0);
}

} // namespace
} // namespace Dravelin
