#include "settings/AccountMark.h"
#include "settings/Dal.h"
#include "settings/GameState.h"
#include "tests/support/SceneTest.h"

namespace Dravelin {
namespace {

struct SignOutGame : GameState {
    using GameState::EndAccount;
};

struct AccountMarkTest : SceneTest {
    static LoginData Login(int id) {
        return {.Username = "sara", .Token = "token", .Gem = 7, .LoginOk = true, .ID = id};
    }
    static void AddGem(LoginData& account) { ++account.Gem; }

    AccountMarkTest() {
        QObject::connect(game, &GameState::accountChanged, game, [this] { ++changes; });
        game->SetAccount(Login(3));
    }

    SignOutGame* game = addComponent<SignOutGame>(stage->DesignArea());
    int changes = 0;
};

TEST_F(AccountMarkTest, AChangeIsCachedStoredAndAnnounced) {
    const AccountMark mark;
    EXPECT_TRUE(mark.Change(AddGem));
    EXPECT_EQ(CachedAccount().Gem, 8);
    EXPECT_EQ(Dal::GetLoginData().value().Gem, 8);
    EXPECT_EQ(changes, 2);

    LoginData fresh = Login(3);
    fresh.Token = "of the answer";
    EXPECT_TRUE(mark.Renew(fresh));
    EXPECT_EQ(CachedAccount().Token, "token");
    EXPECT_TRUE(mark.Find());
    EXPECT_FALSE(mark.Renew(Login(4)));
    EXPECT_EQ(changes, 3);
}

TEST_F(AccountMarkTest, NeitherASignedOutAccountNorTheNextOneIsChanged) {
    const AccountMark mark;
    game->EndAccount();
    EXPECT_FALSE(mark.Find());
    EXPECT_FALSE(AccountMark().Find());
    EXPECT_FALSE(mark.Change(AddGem));
    EXPECT_EQ(CachedAccount().Gem, 7);

    game->SetAccount(Login(4));
    EXPECT_TRUE(AccountMark().Find());
    EXPECT_FALSE(mark.Change(AddGem));
    EXPECT_FALSE(mark.Renew(Login(3)));
    EXPECT_EQ(CachedAccount().ID, 4);
}

} // namespace
} // namespace Dravelin
