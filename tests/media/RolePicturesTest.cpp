#include "media/roles/RoomRoleImages.h"
#include "media/roles/SelfRoleReveal.h"
#include "media/roles/SelfRoleUi.h"
#include "scenarios/catalog/ScenarioCatalogState.h"
#include "settings/GameState.h"
#include "tests/media/MediaTest.h"

#include <QScopeGuard>

namespace Dravelin {
namespace {

class RolePictures : public MediaTest {
public:
    RolePictures() {
        AddPictures({"doctor", "boss", "shadow"});
        art->manifest.legacyRoles = {{0, 2, "doctor"}, {0, 8, "boss"}};
        art->manifest.modernRoles = {{8, 2, "shadow"}};
        Show(R"(
            PlainLabel { id: name; objectName: 'name' }
            RolePicture { objectName: 'secret'; title: name }
            PublicRolePicture { objectName: 'public'; scenario: 0; role: 8 }
            SelfRolePicture { objectName: 'hud' }
            Item { SelfRoleReveal {} SelfRolePicture { objectName: 'picked' } }
            Item {
                RoomRoleImages { left: first.roleView; right: second.roleView }
                RolePicture { id: first; objectName: 'left' }
                RolePicture { id: second; objectName: 'right' }
            })");
    }

    AuthorizedRoleImageView& Secret() const { return *componentOf<AuthorizedRoleImageView>(Element("secret")); }
    void BindSecret(int role) {
        Secret().Bind(false, 0, role, "name", [this] { return allowed; });
    }

    bool allowed = true;
};

struct NewerRoom : ScenarioNeighbour {
    bool NewProtocolRoom() const override { return isNegotiated; }
    bool isNegotiated = true;
};

struct Card : QObject, IRoleCard {
    std::optional<Member> RevealedMember() const override { return member; }
    QQuickItem* RoleImage() const override { return image; }

    std::optional<Member> member = Member{1, "sara"};
    QQuickItem* image = nullptr;
};

TEST_F(RolePictures, ASecretRoleVanishesWithItsPermissionEvenInMidLoad) {
    EXPECT_EQ(KeyShownBy("public"), "boss");
    EXPECT_EQ(KeyShownBy("secret"), "nothing");
    BindSecret(8);
    Frames();
    EXPECT_EQ(KeyShownBy("secret"), "boss");
    EXPECT_EQ(textOf(Element("name")), "name");

    allowed = false;
    Frames();
    EXPECT_EQ(KeyShownBy("secret"), "nothing");
    EXPECT_EQ(textOf(Element("name")), "");

    allowed = true;
    art->Hold();
    BindSecret(2);
    Frames();
    allowed = false;
    art->Release();
    while (MainThread::RunPosted())
        EXPECT_NE(KeyShownBy("secret"), "doctor");
    EXPECT_EQ(KeyShownBy("secret"), "nothing");
}

TEST_F(RolePictures, AFailedLoadIsTriedOnceMoreAndAgainAfterBeingHidden) {
    art->failing = {"doctor"};
    BindSecret(2);
    Advance(0.9);
    EXPECT_EQ(art->loads.count("doctor"), 1);
    EXPECT_FALSE(Shows("تصویر نقش بارگذاری نشد"));
    Advance(2);
    EXPECT_EQ(art->loads.count("doctor"), 2);
    EXPECT_TRUE(Shows("تصویر نقش بارگذاری نشد"));
    EXPECT_EQ(KeyShownBy("secret"), "fallback");
    EXPECT_EQ(textOf(Element("name")), "name");

    art->failing.clear();
    hide(Element("secret"));
    show(Element("secret"));
    Frames();
    EXPECT_EQ(KeyShownBy("secret"), "doctor");
}

TEST_F(RolePictures, TheOwnRoleIsShownOnlyWhileNothingAboutTheRoomChanges) {
    room.SitDown();
    room.StartGame(2);
    EXPECT_FALSE(SelfRoleUi::Apply(Element("hud"), false, 0, 8));
    EXPECT_FALSE(SelfRoleUi::TryHandle(Element("secret"), false, 0, 2));

    const Action changes[] = {[] { Network().phase = Phase::Resault; },
                              [] { ++Network().roomConnection->MyIDInRoom; },
                              [] { ++Network().roomConnection->InteractionConnectionEpoch; },
                              [] { ++GameState::instance->CashUserData->ID; },
                              SelfRoleUi::ClearAll,
                              [] { Network().LeftRoom(); }};
    for (const Action& change : changes) {
        ASSERT_TRUE(SelfRoleUi::Apply(Element("hud"), false, 0, 2));
        ASSERT_TRUE(Find<SelfRoleReveal>()->Bind(false, 0, 2));
        Frames();
        EXPECT_EQ(KeyShownBy("picked"), "nothing");
        Find<SelfRoleReveal>()->Reveal(Element("picked"));
        Frames();
        EXPECT_EQ(KeyShownBy("hud") + KeyShownBy("picked"), "doctordoctor");

        change();
        Frames();
        EXPECT_EQ(KeyShownBy("hud") + KeyShownBy("picked"), "nothingnothing");
        EXPECT_TRUE(SelfRoleUi::NeedsAssignment(Element("hud")));
    }
}

TEST_F(RolePictures, ANewerRoomShowsTheRolesOfItsCatalogueAndNeverTheClassicOnesOfTheSameNumber) {
    auto& catalogue = NewScenariosClient::ScenarioCatalogState::Combined();
    catalogue.Apply({.Accepted = true,
                     .Features = {"ordered-state", "generic-ability", "dynamic-panel"},
                     .Scenarios = {{.ScenarioId = 8, .Roles = {{{2, "Shadow", "سایه", "Deraz"}}}}}});
    const auto reset = qScopeGuard([&] { catalogue.Reset(); });
    room.SitDown({.scenario = 8});
    room.StartGame(2);
    ASSERT_TRUE(SelfRoleUi::Apply(Element("hud"), false, 8, 2));

    const auto scenario = std::make_shared<NewerRoom>();
    Network().neighbours.scenarios = scenario;
    Frames();
    EXPECT_EQ(KeyShownBy("hud"), "nothing");
    EXPECT_FALSE(SelfRoleUi::Apply(Element("hud"), false, 8, 2));
    ASSERT_TRUE(SelfRoleUi::Apply(Element("hud"), true, 8, 2));
    Frames();
    EXPECT_EQ(KeyShownBy("hud"), "shadow");
    EXPECT_EQ(SelfRoleUi::TryName(true, 8, 2), "سایه");
    EXPECT_FALSE(SelfRoleUi::TryName(true, 8, 3));

    scenario->isNegotiated = false;
    Frames();
    EXPECT_EQ(KeyShownBy("hud"), "nothing");
}

TEST_F(RolePictures, ACardsRoleMovesWithItsSideAndGoesWithItsMember) {
    room.SitDown();
    room.StartGame();
    Card card;
    card.image = Element("left");
    RoomRoleImages& images = *Find<RoomRoleImages>();
    images.owner = &card;
    EXPECT_FALSE(images.Show(false, 0, 99));
    EXPECT_FALSE(images.Show(false, 1, 8));
    ASSERT_TRUE(images.Show(false, 0, 8));

    card.image = Element("right");
    images.RefreshTarget();
    Frames();
    EXPECT_FALSE(isShown(Element("left")));
    EXPECT_EQ(KeyShownBy("right"), "boss");

    const qint64 lifetime = images.LifetimeVersion;
    card.member->username = "reza";
    Frames();
    EXPECT_EQ(KeyShownBy("right"), "nothing");
    EXPECT_GT(images.LifetimeVersion, lifetime);
}

} // namespace
} // namespace Dravelin
