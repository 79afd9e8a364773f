#include "interaction/bridge/LobbyScenarios.h"
#include "tests/support/interaction/NewerGameTest.h"

namespace Dravelin::NewScenariosClient {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr int Summary = -1;

class LobbyAnswers : public CoreTest {
protected:
    LobbyAnswers() {
        lobby.Ask = [this](std::optional<int> scenario) {
            asked += scenario.value_or(Summary);
            return true;
        };
        lobby.BeginConnection();
    }

    static InteractionCapabilityResponse About(int scenario) {
        InteractionCapabilityResponse answer = SampleAnswer({scenario}, {"precise-room-times"});
        answer.RequestedScenarioId = scenario;
        return answer;
    }
    static InteractionCapabilityResponse OlderSettings(int scenario, bool isAvailable) {
        InteractionCapabilityResponse answer = SampleAnswer({}, {Feature::PilotSettings.toString()});
        answer.SettingsOnly = true;
        answer.RequestedScenarioId = scenario;
        if (isAvailable)
            answer.Scenarios = SampleAnswer({scenario}).Scenarios;
        return answer;
    }
    static InteractionCapabilityResponse Refusal(std::optional<int> scenario = {}) {
        return {.Error = "ConfigurationUnavailable", .RequestedScenarioId = scenario};
    }
    static InteractionCapabilityResponse SummaryOf(const QList<int>& scenarios, const QStringList& features = {}) {
        InteractionCapabilityResponse answer = SampleAnswer(scenarios, features);
        for (InteractionScenarioCatalogEntry& entry : answer.Scenarios)
            entry.RoomSettings.reset();
        return answer;
    }
    QList<int> TakeAsked() { return std::exchange(asked, {}); }

    LobbyScenarios lobby;
    QList<int> asked;
};

TEST_F(LobbyAnswers, TheFirstSummaryLeadsToAllThatTheServerCanSay) {
    const InteractionCapabilityResponse summary = SummaryOf({9, 12}, {"pilot-settings", "zive", "precise-room-times"});
    EXPECT_TRUE(lobby.Receive(summary));
    EXPECT_THAT(TakeAsked(), ElementsAre(Summary, 0, 1, 2, 3, 4, 5, 6, 7));
    EXPECT_TRUE(lobby.Receive(summary));
    EXPECT_THAT(TakeAsked(), IsEmpty());
    EXPECT_TRUE(lobby.SupportsZive());
    EXPECT_THAT(lobby.TakeDiscovered(), ElementsAre(9, 12));
    EXPECT_THAT(lobby.TakeDiscovered(), IsEmpty());

    lobby.BeginConnection();
    EXPECT_FALSE(lobby.SupportsZive() || lobby.Catalogue().HasCapabilities() || lobby.IsCreationDetailsPending(0));
}

TEST_F(LobbyAnswers, ARoomIsMadeFromDetailsThatAreAskedForOnce) {
    const QString isComing = "تنظیمات سناریو در حال دریافت است؛ پس از دریافت دوباره اقدام کنید.";
    const QString isMissing = "کانفیگ این سناریو در سرور در دسترس نیست.";
    EXPECT_TRUE(lobby.TryGetCreationDefinition(3).error.isEmpty()) << "a classic scenario without settings";
    EXPECT_FALSE(lobby.TryGetCreationDefinition(3).configured);
    EXPECT_FALSE(lobby.TryGetCreationDefinition(19).error.isEmpty());
    lobby.Receive(SummaryOf({9, 12}, {"pilot-settings", "precise-room-times"}));
    TakeAsked();

    EXPECT_EQ(lobby.TryGetCreationDefinition(9).error, isComing);
    EXPECT_EQ(lobby.TryGetCreationDefinition(9).error, isComing);
    EXPECT_THAT(TakeAsked(), ElementsAre(9));
    lobby.Receive(About(9));
    const CreationDefinition definition = lobby.TryGetCreationDefinition(9);
    EXPECT_TRUE(definition.error.isEmpty() && definition.configured);
    ASSERT_TRUE(definition.entry && definition.entry->RoomSettings);

    lobby.Receive(OlderSettings(2, true));
    lobby.Receive(OlderSettings(3, false));
    EXPECT_TRUE(lobby.TryGetCreationDefinition(2).entry);
    EXPECT_EQ(lobby.TryGetCreationDefinition(3).error, isMissing);
    EXPECT_THAT(TakeAsked(), IsEmpty());
}

TEST_F(LobbyAnswers, ARefusalCostsOneScenario) {
    lobby.Receive(SummaryOf({9, 12, 15}, {"precise-room-times"}));
    for (const int scenario : {9, 12, 15})
        lobby.RequestCreationDetails(scenario, false);
    lobby.Receive(Refusal());
    lobby.Receive(Refusal(15));
    lobby.Receive(About(12));
    EXPECT_EQ(lobby.Unavailable(), (QSet<int>{9, 15}));
    EXPECT_TRUE(lobby.TryGetCreationDefinition(12).precise);
    EXPECT_TRUE(lobby.TryGetCreationDefinition(12).error.isEmpty());
    EXPECT_FALSE(lobby.TryGetCreationDefinition(9).error.isEmpty());

    lobby.Receive(Refusal());
    EXPECT_FALSE(lobby.Catalogue().HasCapabilities()) << "nothing was asked: it refuses everything";
    EXPECT_FALSE(lobby.TryGetCreationDefinition(12).precise);
}

TEST_F(LobbyAnswers, WhatIsAskedForAgainReplacesAnAnswerThatIsUnderWay) {
    lobby.Receive(SummaryOf({11}));
    lobby.RequestCreationDetails(11, true);
    Advance(1);
    lobby.RequestCreationDetails(11, true);
    EXPECT_FALSE(std::exchange(asked, {}).size() > 1);
    Advance(4);
    lobby.RequestCreationDetails(11, true);
    EXPECT_THAT(TakeAsked(), IsEmpty());
    EXPECT_FALSE(lobby.Receive(About(11)));
    EXPECT_THAT(TakeAsked(), ElementsAre(11));
    EXPECT_TRUE(lobby.Receive(About(11)));
    EXPECT_FALSE(lobby.IsCreationDetailsPending(11));
}

} // namespace
} // namespace Dravelin::NewScenariosClient
