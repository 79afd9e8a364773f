#pragma once

#include "protocol/interaction/InteractionCapabilities.h"

/// What the local servers tell of their scenarios.
namespace Dravelin::Local::ScenarioBook {

using Scenario = NewScenariosClient::InteractionScenarioCatalogEntry;

/// All there is to tell of a scenario, from 0 to 18. A classic one has its clocks for settings and nothing else; 8 is
/// the newer game of that number.
const Scenario& Of(int scenarioId);

} // namespace Dravelin::Local::ScenarioBook
