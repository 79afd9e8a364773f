#include "protocol/interaction/InteractionCodec.h"
#include "protocol/messages/Message.h"
#include "scenarios/settings/RoomLocalPreferences.h"
#include "scenarios/settings/ScenarioCreationTimingDraft.h"
#include "scenarios/settings/ScenarioRoomSettingsDraft.h"
#include "scenarios/settings/ScenarioSettingNames.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin::NewScenariosClient {
namespace {

using testing::ElementsAre;

/// Scenario 9 with its eight clocks from 10 to 60 seconds, the last of them locked, and two numbers and rules more.
InteractionScenarioCatalogEntry SampleScenario() {
    InteractionScenarioCatalogEntry scenario{.ScenarioId = 9};
    scenario.RoomSettings.emplace();
    for (const auto& clock : ScenarioCreationTimingDraft::Clocks)
        scenario.RoomSettings->insert(QString::fromUtf16(clock.key), {20'000, 10'000, 60'000, true});
    scenario.RoomSettings->operator[]("timing.cityMs").RoomEditable = false;
    scenario.RoomSettings->insert("limits.saves", {1, 0, 3, true});
    scenario.RoomSettings->insert("limits.locked", {1, 0, 3, false});
    scenario.RoomRules = {{"rules.playerReports", {true, true}}, {"rules.locked", {true, false}}};
    return scenario;
}

class RoomSettingsTest : public testing::Test {
protected:
    RoomSettingsTest() {
        draft.SetDescriptor(SampleScenario());
        draft.ApplySnapshot({.ScenarioId = 9, .Numbers = {{"limits.saves", 2}, {"limits.locked", 3}, {"gone", 1}}});
    }
    InteractionRoomSettingsSnapshot Sent() const {
        QStringList fields;
        EXPECT_EQ(Message::TranslateMessage(draft.BuildMessage(), fields), MessageType::InteractionRoomSettings);
        return InteractionRoomSettingsSnapshot::Decode(fields.value(0));
    }

    ScenarioRoomSettingsDraft draft;
    QString error;
};

TEST_F(RoomSettingsTest, ChangeOnlyWithinWhatTheScenarioAllows) {
    EXPECT_EQ(draft.NumberValue("limits.saves"), 2);
    EXPECT_EQ(draft.NumberValue("limits.locked"), 1) << "The room has no say here.";
    EXPECT_TRUE(draft.SetNumber("limits.saves", 3, error));
    EXPECT_FALSE(draft.SetNumber("limits.saves", 4, error));
    EXPECT_EQ(error, "مقدار خارج از بازه مجاز است.");
    EXPECT_FALSE(draft.SetNumber("limits.locked", 1, error));
    EXPECT_FALSE(draft.SetRule("rules.locked", false, error));
    EXPECT_FALSE(draft.SetRule("gone", false, error));
    EXPECT_EQ(error, "این گزینه قابل تغییر نیست.");
    EXPECT_TRUE(draft.SetRule("rules.playerReports", false, error));
    EXPECT_EQ(Sent(),
              (InteractionRoomSettingsSnapshot{
                  .ScenarioId = 9, .Numbers = {{"limits.saves", 3}}, .Rules = {{"rules.playerReports", false}}}));

    EXPECT_TRUE(draft.SetNumber("limits.saves", {}, error));
    EXPECT_EQ(draft.NumberValue("limits.saves"), 1);
    draft.SetDescriptor(SampleScenario(), {{"limits.saves", 2}, {"limits.locked", 2}});
    EXPECT_EQ(draft.NumberValue("limits.saves"), 2);
    EXPECT_EQ(draft.NumberValue("limits.locked"), 1);
}

TEST_F(RoomSettingsTest, CannotChangeBeforeTheRoomHasSpoken) {
    InteractionScenarioCatalogEntry other = SampleScenario();
    draft.SetDescriptor(other);
    EXPECT_TRUE(draft.HasSnapshot());
    other.ScenarioId = 10;
    draft.SetDescriptor(other);
    EXPECT_FALSE(draft.SetNumber("limits.saves", 1, error));
    EXPECT_THROW(draft.BuildMessage(), JsonError);
    EXPECT_THROW(draft.ApplySnapshot({.ScenarioId = 9}), JsonError);
    EXPECT_EQ(draft.NumberValue("limits.saves"), 1);
}

TEST_F(RoomSettingsTest, AreNotSentBeyondTheMostThatARoomReads) {
    InteractionRoomSettingsSnapshot snapshot{.ScenarioId = 9};
    for (int key = 0; key <= InteractionRoomSettingsSnapshot::MaximumEntries; ++key) {
        EXPECT_NO_THROW(snapshot.Encode());
        snapshot.Rules[QString::number(key)] = true;
    }
    EXPECT_THROW(snapshot.Encode(), JsonError);
}

TEST_F(RoomSettingsTest, BecomeAPresetAndComeBack) {
    const InteractionRoomSettingsSnapshot preset = draft.BuildPreset();
    EXPECT_EQ(preset.Numbers.size(), 8);
    EXPECT_EQ(preset.Numbers["limits.saves"], 2);
    draft.SetNumber("limits.saves", 0, error);
    EXPECT_TRUE(draft.TryApplyPreset(preset, error));
    EXPECT_EQ(draft.NumberValue("limits.saves"), 2);

    InteractionScenarioCatalogEntry stricter = SampleScenario();
    stricter.RoomSettings->operator[]("limits.saves").Maximum = 1;
    draft.SetDescriptor(stricter);
    EXPECT_FALSE(draft.TryApplyPreset(preset, error));
    EXPECT_EQ(error, "تنظیم ذخیره شده با مجوز یا بازه فعلی این سرور سازگار نیست: تعداد نجات");
    EXPECT_THROW(draft.BuildMessage(), JsonError);
    EXPECT_FALSE(draft.TryApplyPreset({.ScenarioId = 10}, error));
}

TEST(SettingNumbers, AreTypedInSecondsWhereTheyAreDurations) {
    const QString duration = "timing.talkMs";
    const QString count = "limits.saves";
    for (const auto& [value, text] : {std::pair(20'000, "20"),
                                      {45'500, "45.5"},
                                      {2, "0.002"},
                                      {-500, "-0.5"},
                                      {std::numeric_limits<int>::max(), "2147483.647"}}) {
        EXPECT_EQ(ScenarioRoomSettingsDraft::DisplayNumber(duration, value), text);
        EXPECT_EQ(ScenarioRoomSettingsDraft::ParseDisplayedNumber(duration, text), value);
    }
    const std::tuple<QString, QString, std::optional<int>> typed[] = {{duration, " ۴۵٫۵ ", 45'500},
                                                                      {duration, "1.2345", {}},
                                                                      {duration, "2147483.648", {}},
                                                                      {duration, "1.5000", 1'500},
                                                                      {count, "7.0", 7},
                                                                      {count, "+٣", 3},
                                                                      {count, "7.5", {}},
                                                                      {count, "1,000", {}},
                                                                      {count, "1e3", {}},
                                                                      {count, ".", {}},
                                                                      {count, "", {}},
                                                                      {count, QString(33, u'0'), {}},
                                                                      {count, "4294967297", {}}};
    for (const auto& [key, text, value] : typed)
        EXPECT_EQ(ScenarioRoomSettingsDraft::ParseDisplayedNumber(key, text), value) << text.toStdString();
}

TEST(SettingNames, GoByTheLastPartOfTheKey) {
    using ScenarioSettingNames::Label;
    EXPECT_EQ(Label("timing.introductionMs"), "صحبت معارفه");
    EXPECT_EQ(Label("voting.exit.6"), "نصاب خروج با 6 بازیکن زنده");
    EXPECT_NE(Label("message.GunNoticeMs"), Label("message.gunNoticeMs"));
    EXPECT_EQ(Label("unheard"), "تنظیم سناریو");
}

TEST(CreationClocks, AreTakenAllOrNone) {
    ScenarioCreationTimingDraft draft;
    const InteractionScenarioCatalogEntry scenario = SampleScenario();
    QString error;
    QStringList texts(8, "30");
    texts[7] = "locked";
    EXPECT_EQ(draft.TryApply(scenario, false, texts, error)->timeMoarefe, 30'000);
    const TalkTime applied = *draft.TryResolve(scenario, false, error);
    EXPECT_EQ(applied.timeNightCity, 20'000);

    const std::tuple<const char*, bool, QString> refused[] = {
        {"60.001", true, "صحبت معارفه: زمان باید بین 10 و 60 ثانیه باشد."},
        {"20.5", false,
         "این سرور زمان اعشاری را پشتیبانی نمی‌کند؛ برای حفظ زمان دقیق، سرور باید به‌روز شود."},
        {"20.0005", true, "صحبت معارفه: عدد معتبر با حداکثر سه رقم اعشار وارد کنید."}};
    for (const auto& [text, precise, problem] : refused) {
        texts[0] = text;
        EXPECT_FALSE(draft.TryApply(scenario, precise, texts, error));
        EXPECT_EQ(error, problem);
        EXPECT_EQ(draft.TryResolve(scenario, false, error), applied);
    }
    texts[0] = "20.5";
    EXPECT_TRUE(draft.TryApply(scenario, true, texts, error));
    EXPECT_EQ(draft.TryGetDisplayValues(scenario, error)->timeMoarefe, 20'500);
    draft.Reset(9);
    EXPECT_EQ(draft.TryResolve(scenario, false, error)->timeMoarefe, 20'000);
    EXPECT_FALSE(draft.TryResolve({.ScenarioId = 9}, false, error));
}

TEST(CreationClocks, TravelExactly) {
    const QString message =
        Message::CreateMessageCreateRoom("n^", "u", 9, true, "", "d", GameType::CustomRoom, 1, 2, 3, 20, 20, 30, 30, 20,
                                         180, 25, 25, 0, false, false, 0, false);
    TalkTime time;
    time.timeMoarefe = 20'500;
    time.timeNightCity = 25'005;
    EXPECT_EQ(ScenarioCreationTimingDraft::ApplyWireTimes(message, time),
              QString(message).replace("^20^20^30^30^20^180^25^25^", "^20.5^20^30^30^20^180^25^25.005^"));
    EXPECT_THROW(ScenarioCreationTimingDraft::ApplyWireTimes(message + "^", time), std::invalid_argument);
}

} // namespace
} // namespace Dravelin::NewScenariosClient

namespace Dravelin::RoomManagementClient {
namespace {

using testing::ElementsAre;

class RoomPreferencesTest : public testing::Test {
protected:
    /// What is stored for "ali", whose name is YWxp in Base64.
    QString& Stored() { return store["RoomUi.v1.YWxp"]; }

    QMap<QString, QString> store;
    RoomLocalPreferences preferences{
        [this](const QString& key) { return store.contains(key) ? std::optional(store[key]) : std::nullopt; },
        [this](const QString& key, const QString& text) { store[key] = text; }};
};

TEST_F(RoomPreferencesTest, BelongToOneAccount) {
    preferences.SetSort(" Ali ", RoomSortMode::Random);
    EXPECT_EQ(Stored(), R"({"Version":1,"Sort":4,"Recent":[],"Presets":{}})");
    EXPECT_EQ(preferences.Sort("ali"), RoomSortMode::Random);
    EXPECT_EQ(preferences.Sort("ali2"), RoomSortMode::OwnAndClan);
    EXPECT_THROW(preferences.Sort(" "), std::invalid_argument);
    EXPECT_EQ(store.size(), 1);
}

TEST_F(RoomPreferencesTest, RememberTheLastFiftyNames) {
    for (int id = 1; id <= 60; ++id)
        preferences.Visit("ali", id);
    preferences.Visit("ali", 30);
    preferences.Visit("ali", 0);
    const QList<int> recent = preferences.Recent("ali");
    EXPECT_EQ(recent.size(), 50);
    EXPECT_THAT(recent.first(3), ElementsAre(30, 60, 59));
    EXPECT_EQ(recent.last(), 11);
}

TEST_F(RoomPreferencesTest, SurviveWhatIsBrokenInTheStore) {
    Stored() = R"({"Version":1,"Sort":2,"Recent":[5,-1,5,0,9],"Presets":{"19":"a","3":"?"}})";
    EXPECT_EQ(preferences.Sort("ali"), RoomSortMode::Popular);
    EXPECT_THAT(preferences.Recent("ali"), ElementsAre(5, 9));
    EXPECT_EQ(preferences.TryPreset("ali", 3), std::nullopt);
    for (const char* broken : {"{", R"({"Version":2,"Sort":2})", R"({"Version":1,"Sort":7,"Recent":[5]})"}) {
        Stored() = broken;
        EXPECT_EQ(preferences.Sort("ali"), RoomSortMode::OwnAndClan) << broken;
        EXPECT_TRUE(preferences.Recent("ali").isEmpty()) << broken;
    }
}

TEST_F(RoomPreferencesTest, KeepOnePresetForEachScenario) {
    const RoomLocalPreferences::Snapshot nine{.ScenarioId = 9, .Numbers = {{"a", 1}}};
    preferences.SavePreset("ali", {.ScenarioId = 9});
    preferences.SavePreset("ali", {.ScenarioId = 10});
    preferences.SavePreset("ali", nine);
    EXPECT_EQ(preferences.TryPreset("ali", 9), nine);
    EXPECT_EQ(preferences.TryPreset("ali", 11), std::nullopt);
    Stored().replace("\"10\"", "\"11\"");
    EXPECT_EQ(preferences.TryPreset("ali", 11), std::nullopt) << "It is of scenario 10.";
}

} // namespace
} // namespace Dravelin::RoomManagementClient
