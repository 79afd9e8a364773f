#include "scenarios/catalog/ScenarioCatalogState.h"
#include "scenarios/catalog/ScenarioPresentationNames.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin::NewScenariosClient {
namespace {

using testing::ElementsAre;

InteractionCapabilityResponse Answer(QList<InteractionScenarioCatalogEntry> scenarios) {
    return {.Accepted = true,
            .Features = {"ordered-state", "generic-ability", "dynamic-panel", "pilot-settings"},
            .Scenarios = std::move(scenarios)};
}

InteractionCapabilityResponse Settings(int id, QList<InteractionScenarioCatalogEntry> scenarios) {
    return {.Accepted = true,
            .RequestedScenarioId = id,
            .SettingsOnly = true,
            .Features = {"pilot-settings"},
            .Scenarios = std::move(scenarios)};
}

InteractionScenarioCatalogEntry Detailed(int id, const QString& version) {
    return {.ScenarioId = id, .Version = version, .RoomSettings = QMap<QString, InteractionNumberSetting>()};
}

TEST(ScenarioCatalog, KeepsTheDetailsOfAVersion) {
    ScenarioCatalogState catalog;
    catalog.Apply(Answer({Detailed(12, "1"), {.ScenarioId = 9}}));
    catalog.Apply(Answer({{.ScenarioId = 12, .Version = "1"}}));
    EXPECT_TRUE(catalog.TryGetScenario(12)->RoomSettings);
    EXPECT_TRUE(catalog.IsNewScenario(9));
    catalog.Apply(Answer({{.ScenarioId = 12, .Version = "2"}}));
    EXPECT_FALSE(catalog.TryGetScenario(12)->RoomSettings);
}

TEST(ScenarioCatalog, IsEmptiedOnlyByARefusalOfTheWhole) {
    ScenarioCatalogState catalog;
    int changes = 0;
    QObject::connect(&catalog, &ScenarioCatalogState::Changed, [&] { ++changes; });
    catalog.Apply(Answer({{.ScenarioId = 9}, {.ScenarioId = 12}}));
    catalog.Apply({.Error = "ConfigurationUnavailable", .RequestedScenarioId = 12});
    EXPECT_TRUE(catalog.IsNewScenario(9) && catalog.IsNewScenario(12));
    EXPECT_EQ(changes, 1);

    InteractionCapabilityResponse older = Answer({{.ScenarioId = 9}});
    older.Features.removeLast();
    older.Features.removeLast();
    catalog.Apply(older);
    EXPECT_FALSE(catalog.HasCapabilities() || catalog.IsNewScenario(9));
    EXPECT_EQ(changes, 2);
}

TEST(ScenarioCatalog, FindsRolesByNumberAndByKey) {
    ScenarioCatalogState catalog;
    catalog.Apply(Answer({{.ScenarioId = 8}, {.ScenarioId = 9}}));
    EXPECT_EQ(catalog.TryGetRole(8, 4)->Name, "پزشک");
    EXPECT_EQ(catalog.TryGetRoleToken(8, "3")->Key, "Fan");
    EXPECT_EQ(catalog.TryGetRoleToken(8, "hanibal")->Id, 1);
    for (const char* token : {"+3", "10", "", "99999999999"})
        EXPECT_EQ(catalog.TryGetRoleToken(8, token), nullptr) << token;
    EXPECT_EQ(catalog.TryGetRole(9, 0), nullptr);
}

TEST(ScenarioCatalog, OrdersScenariosAsTheServerSays) {
    ScenarioCatalogState catalog;
    EXPECT_EQ(catalog.DisplayIndex(3), 14);
    EXPECT_EQ(catalog.DisplayIndex(18), 0);
    InteractionCapabilityResponse answer = Answer({{.ScenarioId = 9, .DisplayIndex = 5}});
    answer.ScenarioDisplayOrder = {{.ScenarioId = 3, .DisplayIndex = 1}, {.ScenarioId = 9, .DisplayIndex = 2}};
    catalog.Apply(answer);
    EXPECT_EQ(catalog.DisplayIndex(3), 1);
    EXPECT_EQ(catalog.DisplayIndex(9), 5);
    catalog.Apply(Answer({}));
    EXPECT_FALSE(catalog.SupportsDisplayOrder());
}

TEST(ScenarioCatalog, TakesTheRoomsWordBeforeTheLobbys) {
    ScenarioCatalogState lobby;
    lobby.Apply(Answer({{.ScenarioId = 9, .Key = "lobby"}, {.ScenarioId = 12}}));
    lobby.Apply(Settings(1, {{.ScenarioId = 1}}));
    lobby.Apply(Settings(2, {{.ScenarioId = 2}}));
    lobby.Apply(Settings(3, {}));
    ScenarioCatalogState room;
    room.Apply(Answer({{.ScenarioId = 9, .Key = "room"}}));
    room.Apply(Settings(2, {}));

    ScenarioCatalogState both;
    both.Combine(lobby, {12}, &room);
    EXPECT_THAT(both.Scenarios().keys(), ElementsAre(1, 9));
    EXPECT_EQ(both.TryGetScenario(9)->Key, "room");
    EXPECT_EQ(both.TryGetPilotAvailability(2), false);
    both.Combine(lobby, {}, nullptr);
    EXPECT_THAT(both.Scenarios().keys(), ElementsAre(1, 2, 9, 12));
    EXPECT_EQ(both.TryGetPilotAvailability(4), std::nullopt);

    InteractionCapabilityResponse withoutSettings = Answer({});
    withoutSettings.Features.removeLast();
    lobby.Apply(withoutSettings);
    EXPECT_THAT(lobby.Scenarios().keys(), ElementsAre(9, 12));
    EXPECT_EQ(lobby.TryGetPilotAvailability(1), std::nullopt);
}

TEST(AbilityNames, DependOnTheScenario) {
    using namespace ScenarioPresentationNames;
    EXPECT_EQ(AbilityName(8, "heal"), "نجات پزشک");
    EXPECT_EQ(AbilityName(9, "heal"), "نجات متخصص");
    EXPECT_EQ(AbilityName(18, "zive.proposal-first"), "مدافع اول");
    EXPECT_EQ(AbilityName(8, "day.skip"), "رد کردن نوبت");
    EXPECT_EQ(AbilityName(18, "day.skip"), "پایان نوبت");
    for (const char* unknown : {"", "day.heal", ".heal", "proposal-first"})
        EXPECT_EQ(AbilityName(8, unknown), "عملکرد موفق") << unknown;
}

TEST(Archives, OfNewerScenariosSayWhatTheyAre) {
    const auto isNew = [](const char* works) { return ScenarioHistoryPresentation::IsNewArchive(12, works); };
    EXPECT_TRUE(isNew(R"( {"Version": 1, "ScenarioId":12,"Works":[]})"));
    EXPECT_TRUE(isNew(R"({"ScenarioId":12,"Version":1,"Works":)"));
    for (const char* works :
         {R"({"Version":1,"ScenarioId":13,"Works":[]})", R"({"Version":2,"ScenarioId":12,"Works":[]})",
          R"({"Works":[],"Version":1,"ScenarioId":12})", R"({"Version":1,"Day":1,"ScenarioId":12,"Works":[]})",
          R"({"Version":1,"ScenarioId":"12","Works":[]})", R"([{"Version":1,"ScenarioId":12,"Works":[]}])", ""})
        EXPECT_FALSE(isNew(works)) << works;
}

} // namespace
} // namespace Dravelin::NewScenariosClient
