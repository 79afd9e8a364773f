#include "engine/scene/Stage.h"
#include "game/tools/help/HelpBinder.h"
#include "game/tools/help/HelpItem.h"
#include "scenarios/catalog/ScenarioCatalogState.h"
#include "tests/support/board/BoardTest.h"

#include <QScopeGuard>

namespace Dravelin {
namespace {

using namespace NewScenariosClient;
using testing::ElementsAre;
using testing::IsEmpty;

class RoleHelp : public BoardTest {
protected:
    HelpBinder& Open() {
        Click("roleHelp");
        Advance(0.2);
        for (HelpBinder* help : componentsInChildren<HelpBinder>(stage->Scene()))
            if (help->IsActive())
                return *help;
        throw std::runtime_error("No role help is shown.");
    }

    QList<HelpItem*> Cards() { return componentsInChildren<HelpItem>(stage->Scene()); }

    static QList<int> RolesIn(const QQuickItem* column) {
        QList<int> roles;
        for (const HelpItem* card : componentsInChildren<HelpItem>(column))
            roles << card->RoleIndex;
        return roles;
    }

    QList<int> Masked() {
        QList<int> roles;
        for (const HelpItem* card : Cards())
            if (isShown(card->RoleHideView))
                roles << card->RoleIndex;
        return roles;
    }
};

TEST_F(RoleHelp, InAGameItGreysOutTheRolesThatWereNotDealtAndExplainsEach) {
    DeliverArt();
    Play({.players = 11, .scenario = GameMode::Bazpors});
    const HelpBinder& help = Open();
    EXPECT_EQ(textOf(help.txtSenarioName), "بازپرس");
    EXPECT_THAT(RolesIn(help.rootDeraz), ElementsAre(6, 7, 8, 9));
    EXPECT_THAT(RolesIn(help.rootMostaghel), ElementsAre(10, 11));
    EXPECT_THAT(Masked(), ElementsAre(9, 11));
    Look("role-help");

    Click("پزشک");
    EXPECT_EQ(textOf(help.txtBinderRoleName), "پزشک");
    EXPECT_TRUE(textOf(help.txtBinderRoleDetail).contains("نجات"));
    Look("role-help-detail");

    Key(Qt::Key_Back);
    EXPECT_TRUE(help.IsActive() && !isShown(help.panelRoleDetail));
    Key(Qt::Key_Back);
    EXPECT_FALSE(help.IsActive());
    EXPECT_THAT(Cards(), IsEmpty());
}

TEST_F(RoleHelp, InTheLobbyItGreysOutTheRolesThatTheComingGameLacks) {
    const struct {
        int scenario;
        int users;
        QList<int> masked;
    } cases[] = {{GameMode::Mozakere, 12, {9, 10}}, {GameMode::Mozakere, 3, {}}, {GameMode::Jack, 5, {}}};
    for (const auto& [scenario, users, masked] : cases) {
        room.SitDown({.simulated = users - 1, .scenario = scenario});
        Open();
        EXPECT_EQ(Masked(), masked) << scenario << " with " << users;
        Network().LeftRoom();
    }
}

TEST_F(RoleHelp, ALobbyWithMoreMembersThanAnyDealGreysOutNothing) {
    room.SitDown({.simulated = 15, .scenario = GameMode::Mozakere});
    RoomUser moderator = Network().users.last();
    moderator.IdInRoom = Seats::PlayerCount;
    Network().users << moderator;
    Open();
    EXPECT_THAT(Masked(), IsEmpty());
}

TEST_F(RoleHelp, ItClosesWhenTheGameStarts) {
    room.SitDown({.simulated = 5});
    const HelpBinder& help = Open();
    EXPECT_FALSE(isShown(help.rootMostaghel));
    room.StartGame();
    EXPECT_FALSE(isShownItself(help.element()) || help.lobbyMode);
    EXPECT_THAT(Cards(), IsEmpty());
}

TEST_F(RoleHelp, EveryRoleOfEveryScenarioHasANameAndAText) {
    room.SitDown();
    HelpBinder& help = Open();
    for (int scenario = GameMode::Takavar; scenario <= GameMode::Masson; ++scenario) {
        help.SetSenario(scenario);
        EXPECT_FALSE(isShown(help.panelRoleDetail));
        QSet<QString> texts;
        for (HelpItem* card : Cards()) {
            card->OpenRoleDetail();
            EXPECT_NE(textOf(card->txtRoleName), "نقش در دسترس نیست");
            texts << textOf(help.txtBinderRoleDetail);
        }
        EXPECT_FALSE(texts.isEmpty() || texts.contains("")) << scenario;
        EXPECT_EQ(texts.size(), Cards().size()) << scenario;
    }
}

TEST_F(RoleHelp, ANewerScenariosRolesComeFromItsServerAndMayArriveLate) {
    auto& catalogue = ScenarioCatalogState::Combined();
    const auto reset = qScopeGuard([&] { catalogue.Reset(); });
    const auto tell = [&](const QList<InteractionRoleDescriptor>& roles) {
        catalogue.Apply({.Accepted = true,
                         .Features = {"ordered-state", "generic-ability", "dynamic-panel"},
                         .Scenarios = {{.ScenarioId = 12, .DisplayName = "دنتیست", .Roles = roles}}});
    };
    DeliverArt();
    room.SitDown({.scenario = 12});
    room.roomAnswers = false;
    catalogue.Reset();
    tell({});
    const HelpBinder& help = Open();
    EXPECT_EQ(textOf(help.txtSenarioName), "نقش‌های دنتیست");
    EXPECT_THAT(Cards(), IsEmpty());

    tell({{6, "Dentist", "دنتیست", "Deraz"},
          {1, "Doctor", "پزشک", "City"},
          {0, "Citizen", "شهروند ساده", "City"},
          {9, "Fan", "طرفدار", "Pending"},
          {-1, "Nobody", "هیچ‌کس", "City"},
          {1, "Doctor", "پزشک", "City"}});
    EXPECT_THAT(RolesIn(help.rootDeraz), ElementsAre(6));
    EXPECT_THAT(RolesIn(help.rootCity), ElementsAre(0, 1));
    EXPECT_THAT(RolesIn(help.rootMostaghel), ElementsAre(9));
    EXPECT_THAT(Masked(), IsEmpty());

    Click("پزشک");
    EXPECT_EQ(textOf(help.txtBinderRoleName), "پزشک");
    EXPECT_TRUE(Shows("«راهنما»ی صفحهٔ اصلی"));
    emit catalogue.Changed();
    EXPECT_TRUE(isShown(help.panelRoleDetail)) << "other scenarios' news closes nothing";
    Look("role-help-newer-detail");
}

TEST(RoleMasks, ANegativeOrRepeatedRoleLeavesTheRegistryAsItWas) {
    HelpInRoleGame masks;
    masks.SetRoleViews({{3, nullptr}});
    EXPECT_THROW(masks.SetRoleViews({{1, nullptr}, {2, nullptr}, {1, nullptr}}), std::invalid_argument);
    EXPECT_THROW(masks.SetRoleViews({{-1, nullptr}}), std::invalid_argument);
    EXPECT_EQ(masks.RegisteredRoleCount(), 1);
}

} // namespace
} // namespace Dravelin
