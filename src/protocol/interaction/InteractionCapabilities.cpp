#include "protocol/interaction/InteractionCapabilities.h"

namespace Dravelin::NewScenariosClient {

std::string_view InteractionCapabilityResponse::Contradiction() const {
    const auto isExpected = [&](const InteractionScenarioCatalogEntry& entry) {
        return SettingsOnly ? entry.ScenarioId == RequestedScenarioId : GameMode::MayBeNewer(entry.ScenarioId);
    };
    if (SettingsOnly && !(GameMode::IsOlder(RequestedScenarioId.value_or(-1)) && Supports(Feature::PilotSettings)))
        return "brings settings of no classic scenario";
    if (!std::ranges::all_of(Scenarios, isExpected))
        return "describes a scenario that does not belong in it";
    if (!ScenarioDisplayOrder)
        return {};

    // Each scenario has its place in the order, the last one only where the server knows it.
    const qsizetype count = ScenarioDisplayOrder->size();
    const bool isWhole = count == 0 || count == GameMode::LastNewer || count == GameMode::LastNewer + 1;
    const auto isCounted = [&](const InteractionScenarioDisplayOrder& place) { return place.ScenarioId < count; };
    return Supports(Feature::DisplayOrder) && isWhole && std::ranges::all_of(*ScenarioDisplayOrder, isCounted)
               ? ""
               : "has no usable display order";
}

} // namespace Dravelin::NewScenariosClient
