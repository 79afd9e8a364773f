#include "media/roles/SelfRoleUi.h"
#include "protocol/rooms/GameKinds.h"
#include "protocol/rooms/GameRecords.h"
#include "protocol/rooms/RoleLists.h"
#include "protocol/rooms/ServerTables.h"
#include "tests/support/SceneTest.h"

namespace Dravelin {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST(RoleTables, SidesFollowTheScenario) {
    EXPECT_EQ(ServerTables::SideOf(GameMode::Takavar, 10), RoleSide::None);
    EXPECT_EQ(ServerTables::SideOf(GameMode::Bazpors, 10), RoleSide::Mostaghel);
    EXPECT_EQ(ServerTables::SideOf(GameMode::Mozakere, 9), RoleSide::Mostaghel);
    EXPECT_EQ(ServerTables::SideOf(GameMode::PedarKhanande, 1), RoleSide::Mostaghel);
    EXPECT_EQ(ServerTables::SideOf(GameMode::Zudiac, 6), RoleSide::City);
    EXPECT_EQ(ServerTables::SideOf(GameMode::Masson, 6), RoleSide::Deraz);
    EXPECT_THAT(ServerTables::GetMostaghelRoleId(42), ElementsAre(10, 11));
}

TEST(RoleTables, DealsFollowScenarioAndPlayerCount) {
    EXPECT_THAT(makeRoleListbyUserCount(3, GameMode::Mozakere), IsEmpty());
    EXPECT_THAT(makeRoleListbyUserCount(17, GameMode::Mozakere), IsEmpty());
    EXPECT_THAT(makeRoleListbyUserCount(12, GameMode::Mozakere), ElementsAre(0, 0, 0, 1, 2, 3, 4, 5, 6, 7, 8, 6));
    EXPECT_EQ(makeRoleListbyUserCount(16, GameMode::PedarKhanande).count(0), 6);
    EXPECT_THAT(makeRoleListbyUserCount(11, GameMode::Jack), ElementsAre(0, 0, 1, 2, 3, 4, 5, 6, 7, 8, 10));
    EXPECT_THAT(makeScenarioRoleList(11, GameMode::Jack), ElementsAre(0, 0, 0, 2, 3, 4, 5, 6, 7, 8, 10));
    EXPECT_THAT(makeScenarioRoleList(12, GameMode::Jack), IsEmpty());
    EXPECT_THAT(makeScenarioRoleList(4, GameMode::Fact), ElementsAre(0, 0, 0, 6));
    EXPECT_EQ(makeScenarioRoleList(18, GameMode::Fact).count(6), 6);
}

TEST(RoleTables, VoteThresholdsAndAwardWeights) {
    EXPECT_EQ(Tables::MinVoteForDefence(3), 10);
    EXPECT_EQ(Tables::MinVoteForDefence(10), 4);
    EXPECT_EQ(Tables::MinVoteForDead(3), 2);
    EXPECT_EQ(Tables::MinVoteForDead(16), 8);
    EXPECT_EQ(Tables::MinVoteForDead(17), 10);
    EXPECT_EQ(Award::AwardFactor(MessageGameType::RescuePezeshk), 5);
    EXPECT_EQ(Award::AwardFactor(MessageGameType::FireRoozFake), 0);
    EXPECT_EQ(Award::AwardFactor(MessageGameType(-1)), 0);
}

using RoleNames = SceneTest;

TEST_F(RoleNames, EveryRoleThatIsDealtHasOne) {
    Load("import Dravelin.Settings\nItem { GameState {} }");
    for (int scenario = GameMode::Takavar; scenario <= GameMode::Masson; ++scenario)
        for (int players = 4; players <= Seats::PlayerCount; ++players)
            for (const int role : makeScenarioRoleList(players, scenario))
                EXPECT_TRUE(SelfRoleUi::TryName(false, scenario, role)) << scenario << "/" << role;
}

} // namespace
} // namespace Dravelin
