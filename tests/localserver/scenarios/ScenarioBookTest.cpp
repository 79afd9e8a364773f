/*
 * Sends the descriptions of all newer scenarios through one encoded answer, then checks the
 * decoded copy for labels and roles.
 */
#include "localserver/scenarios/book/ScenarioBook.h"
#include "protocol/interaction/InteractionCodec.h"
#include "scenarios/settings/ScenarioSettingNames.h"

#include <gmock/gmock.h>

namespace Dravelin::Local {
namespace {

using namespace NewScenariosClient;

TEST(ScenarioBook, FitsIntoOneAnswerAndNamesWhatItSets) {
    InteractionCapabilityResponse answer{.Accepted = true};
    for (int id = GameMode::FirstNewer; id <= GameMode::LastNewer; ++id)
        answer.Scenarios.append(ScenarioBook::Of(id));
    // The size limit applies to all scenarios together, and the checks below see what a client
    // would decode.
    answer = InteractionCodec::DecodeCapabilities(
        InteractionCodec::Encode(answer, InteractionCodec::MaximumProjectionBytes));

    // The label given to an unknown key; a setting or rule that gets the same one has no name.
    const QString unnamed = ScenarioSettingNames::Label("?");
    for (const ScenarioBook::Scenario& scenario : answer.Scenarios) {
        for (const QString& key : scenario.RoomSettings->keys() + scenario.RoomRules->keys())
            EXPECT_NE(ScenarioSettingNames::Label(key), unnamed) << key.toStdString();
        EXPECT_GE(scenario.Roles->size(), 8);
    }
}

} // namespace
} // namespace Dravelin::Local
