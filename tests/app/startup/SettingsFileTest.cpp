#include "app/startup/SettingsFile.h"

#include "api/ApiOptions.h"
#include "core/Files.h"
#include "core/Setting.h"
#include "settings/ClientSettings.h"
#include "tests/support/SceneTest.h"

namespace Dravelin {
namespace {

class SettingsFile : public SceneTest {
protected:
    std::optional<QString> Read(const QByteArray& content) {
        ResetSettings();
        EXPECT_TRUE(ReplaceFile(path, content));
        return LoadSettingsFile(path);
    }

    const QString path = dataFolder.filePath("settings.json");
};

TEST_F(SettingsFile, FillsTheRecordsAndKeepsTheOtherDefaults) {
    EXPECT_EQ(Read(R"({"client": {"version": "2.15"}, "api": {"endpoints": [{"id": 1}]}})"), std::nullopt);
    EXPECT_EQ(Setting<ClientSettings>().version, "2.15");
    EXPECT_EQ(Setting<ApiOptions>().endpoints.first().id, EndpointId::Clan);
    EXPECT_EQ(Setting<ApiOptions>().failureThreshold, ApiOptions().failureThreshold);
}

TEST_F(SettingsFile, OfAnOlderReleaseDoesNotMakeTheClientOlder) {
    EXPECT_EQ(Read(R"({"client": {"version": "0.5"}})"), std::nullopt);
    EXPECT_EQ(Setting<ClientSettings>().version, ProjectVersion());
}

TEST_F(SettingsFile, NamesWhatIsWrongInOneLine) {
    EXPECT_THAT(LoadSettingsFile(path).value_or("").toStdString(), testing::HasSubstr("cannot be read"));

    const std::pair<const char*, const char*> cases[] = {
        {"version = 1", "settings.json"},
        {"{\n  \"client\": {},\n}", "line 3, byte 1."},
        {"{\n  \"client: {}\n}", "line 2, byte 14."},
        {"[]", "must be an object"},
        {R"({"clinet": {}})", "clinet"},
        {R"({"client": {"version": 1.5}})", "client.version"},
        {R"({"client": {"version": "1.555"}})", "client.version"},
        {R"({"client": {"cipher": {"vector": "00"}}})", "client.cipher.vector"},
        {R"({"client": {"language": 1}})", "client.language"},
        {R"({"api": {"endpoints": [{"hosts": [{"baseUrl": 7}]}]}})", "api.endpoints[0].hosts[0].baseUrl"},
        {R"({"api": {"endpoints": [{"hosts": [{"certificateMode": 7}]}]}})",
         "api.endpoints[0].hosts[0].certificateMode"},
        {R"({"api": {"endpoints": [{"id": 5}]}})", "api.endpoints[0].id"},
        {R"({"matchmaker": {"port": 99980}})", "matchmaker.port"},
        {R"({"clanChat": {"port": 0}})", "clanChat.port"},
        {R"({"api": {"endpoints": [], "endpoints": []}})", "api.endpoints"},
    };
    for (const auto& [content, named] : cases) {
        const QString problem = Read(content).value_or("");
        EXPECT_THAT(problem.toStdString(), testing::HasSubstr(named)) << content;
        EXPECT_FALSE(problem.contains('\n'));
    }
}

TEST_F(SettingsFile, ThePlayersOwnComeBeforeThoseForEverybody) {
    const QString own = dataFolder.filePath("own");
    const QString system = dataFolder.filePath("system");
    qputenv("XDG_CONFIG_HOME", own.toUtf8());
    qputenv("XDG_CONFIG_DIRS", "/nowhere:" + system.toUtf8());
    const auto restore = qScopeGuard([] {
        qunsetenv("XDG_CONFIG_HOME");
        qunsetenv("XDG_CONFIG_DIRS");
    });
    const QString name = "/dravelin/settings.json";
    EXPECT_EQ(FindSettingsFile(), own + name) << "It names the place where a player would put them.";
    for (const QString& folder : {system, own}) {
        ASSERT_TRUE(ReplaceFile(folder + name, "{}"));
        EXPECT_EQ(FindSettingsFile(), folder + name);
    }
}

} // namespace
} // namespace Dravelin
