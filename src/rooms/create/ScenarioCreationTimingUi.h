#pragma once

#include "interaction/bridge/NewScenarioClientBridge.h"
#include "protocol/records/TalkTime.h"

namespace Dravelin {
class PanelTalkTime;
}

/// The clocks of the next room, of the scenario that is chosen on the create page.
namespace Dravelin::NewScenariosClient::ScenarioCreationTimingUi {

enum class Operation { Reset, Load, Save, Apply };

CreationDefinition TryContext();
/// None when the definition has an error, or gets one here.
std::optional<TalkTime> TryBuildTimes(CreationDefinition& definition);
/// A button of the panel. False for a scenario whose server says nothing of clocks: that is the panel's own affair.
bool Handle(PanelTalkTime& panel, Operation operation);

} // namespace Dravelin::NewScenariosClient::ScenarioCreationTimingUi
