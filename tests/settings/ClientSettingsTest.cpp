#include "settings/ClientSettings.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin {
namespace {

TEST(ClientSettingsTest, AProblemNamesItsSetting) {
    EXPECT_EQ(ClientSettings().Problem(), "");
    EXPECT_TRUE(ClientSettings{.version = "one"}.Problem().startsWith("version"));
    EXPECT_TRUE(ClientSettings{.store = ApplicationStore(10)}.Problem().startsWith("store"));
    EXPECT_TRUE(ClientSettings{.cipher = {.vector = "xyz"}}.Problem().startsWith("cipher.vector"));
}

} // namespace
} // namespace Dravelin
