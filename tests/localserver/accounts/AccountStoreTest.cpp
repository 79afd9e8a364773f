#include "localserver/accounts/AccountStore.h"
#include "core/Files.h"
#include "tests/support/core/CoreTest.h"

#include <QTemporaryDir>

namespace Dravelin::Local {
namespace {

class AccountStoreTest : public CoreTest {
public:
    QTemporaryDir dataFolder;
};

TEST_F(AccountStoreTest, AccountsOutliveARestartAndTheirSecretsAreNotInTheFile) {
    const QString path = dataFolder.filePath("state.json");
    StateFile state(path);
    AccountStore first(state);
    const QString token = first.IssueToken(first.Create("Newcomer", "open sesame", "تازه‌وارد"));

    StateFile kept(path);
    AccountStore second(kept);
    EXPECT_EQ(second.All().size(), 2u);
    const Account* account = second.Authenticate("newcomer", token);
    ASSERT_TRUE(account);
    EXPECT_TRUE(account->HasPassword("open sesame"));
    EXPECT_FALSE(account->HasPassword("open sesamE"));
    EXPECT_FALSE(second.Authenticate(AccountStore::ReadyUsername, token));
    EXPECT_FALSE(ReadFile(path)->contains("sesame"));
    EXPECT_FALSE(ReadFile(path)->contains(token.toUtf8()));
}

TEST_F(AccountStoreTest, StateThatCannotBeReadIsNotWrittenOver) {
    const QString path = dataFolder.filePath("state.json");
    for (const QByteArray& damaged : {QByteArray("{"), QByteArray("[]"), QByteArray(R"({"accounts":7})")}) {
        ASSERT_TRUE(ReplaceFile(path, damaged));
        EXPECT_THROW(
            {
                StateFile state(path);
                AccountStore accounts(state);
            },
            std::runtime_error);
        EXPECT_EQ(ReadFile(path), damaged);
    }
}

TEST_F(AccountStoreTest, ASaveLeavesThePartsOfOtherServicesAlone) {
    const QString path = dataFolder.filePath("state.json");
    ASSERT_TRUE(ReplaceFile(path, R"({"clans":{"lastId":7}})"));
    StateFile state(path);
    AccountStore(state).Save();
    QMap<QString, int> clans;
    StateFile(path).Read("clans", clans);
    EXPECT_EQ(clans.value("lastId"), 7);
}

} // namespace
} // namespace Dravelin::Local
