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
    const QString path = dataFolder.filePath("accounts.json");
    AccountStore first(path);
    const QString token = first.IssueToken(first.Create("Newcomer", "open sesame", "تازه‌وارد"));

    AccountStore second(path);
    EXPECT_EQ(second.All().size(), 2u);
    const Account* account = second.Authenticate("newcomer", token);
    ASSERT_TRUE(account);
    EXPECT_TRUE(account->HasPassword("open sesame"));
    EXPECT_FALSE(account->HasPassword("open sesamE"));
    EXPECT_FALSE(second.Authenticate(AccountStore::ReadyUsername, token));
    EXPECT_FALSE(ReadFile(path)->contains("sesame"));
    EXPECT_FALSE(ReadFile(path)->contains(token.toUtf8()));
}

TEST_F(AccountStoreTest, ADamagedFileIsNotWrittenOver) {
    const QString path = dataFolder.filePath("accounts.json");
    ASSERT_TRUE(ReplaceFile(path, "[{"));
    EXPECT_THROW(AccountStore{path}, std::runtime_error);
    EXPECT_EQ(ReadFile(path), "[{");
}

} // namespace
} // namespace Dravelin::Local
