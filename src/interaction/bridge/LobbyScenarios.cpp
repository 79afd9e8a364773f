#include "interaction/bridge/LobbyScenarios.h"

#include "core/Time.h"

namespace Dravelin::NewScenariosClient {
namespace {

/// The scenarios whose details an answer brings.
QList<int> Detailed(const InteractionCapabilityResponse& answer) {
    QList<int> scenarios;
    for (const InteractionScenarioCatalogEntry& entry : answer.Scenarios)
        if (entry.RoomSettings)
            scenarios += entry.ScenarioId;
    return scenarios;
}

} // namespace

void LobbyScenarios::BeginConnection() {
    m_requests.clear();
    m_unavailable.clear();
    m_discovered.clear();
    m_supportsZive = m_supportsPreciseTimes = m_askedForOlder = false;
    m_catalogue.Reset();
}

bool LobbyScenarios::Receive(InteractionCapabilityResponse answer) {
    if (!Settle(answer))
        return false;
    const bool isSummary = !answer.RequestedScenarioId;
    if (isSummary && answer.Accepted && answer.Supports(Feature::Zive) && !std::exchange(m_supportsZive, true))
        Ask(std::nullopt);
    if (!answer.SettingsOnly && (answer.Accepted || isSummary))
        m_supportsPreciseTimes = answer.Accepted && answer.Supports(Feature::PreciseTimes);
    NoteAvailability(answer);
    m_catalogue.Apply(answer);

    if (!answer.SettingsOnly && m_catalogue.SupportsPilotSettings() && !std::exchange(m_askedForOlder, true))
        for (int scenario = 0; scenario < GameMode::FirstNewer; ++scenario)
            RequestCreationDetails(scenario, false);
    return true;
}

/// Ends the requests that the answer belongs to, and takes out of it what is out of date. False when nothing is left.
bool LobbyScenarios::Settle(InteractionCapabilityResponse& answer) {
    QList<int> answered = answer.RequestedScenarioId ? QList{*answer.RequestedScenarioId} : Detailed(answer);
    if (answered.isEmpty() && answer.Error == u"ConfigurationUnavailable" && m_catalogue.HasCapabilities() &&
        !m_requests.isEmpty()) {
        answer.RequestedScenarioId = m_requests.first().scenario;
        answered = {m_requests.first().scenario};
    }
    QSet<int> outdated;
    m_requests.removeIf([&](const Request& request) {
        if (!answered.contains(request.scenario))
            return false;
        if (request.isAskedAgain)
            outdated.insert(request.scenario);
        return true;
    });
    for (const int scenario : outdated)
        RequestCreationDetails(scenario, true);

    if (answer.RequestedScenarioId && outdated.contains(*answer.RequestedScenarioId))
        return false;
    const qsizetype removed = answer.Scenarios.removeIf(
        [&](const InteractionScenarioCatalogEntry& entry) { return outdated.contains(entry.ScenarioId); });
    return removed == 0 || !answer.Scenarios.isEmpty();
}

void LobbyScenarios::NoteAvailability(const InteractionCapabilityResponse& answer) {
    if (answer.RequestedScenarioId)
        m_unavailable.insert(*answer.RequestedScenarioId);
    for (const int scenario : Detailed(answer))
        m_unavailable.remove(scenario);
}

QList<int> LobbyScenarios::TakeDiscovered() {
    QList<int> discovered;
    for (const int scenario : m_catalogue.Scenarios().keys()) {
        if (GameMode::IsOlder(scenario) || m_unavailable.contains(scenario) || m_discovered.contains(scenario))
            continue;
        m_discovered.insert(scenario);
        discovered += scenario;
    }
    return discovered;
}

void LobbyScenarios::RequestCreationDetails(int scenario, bool refresh) {
    if (!GameMode::IsKnown(scenario) || (GameMode::IsOlder(scenario) && !m_catalogue.SupportsPilotSettings()))
        return;
    if (const auto request = std::ranges::find(m_requests, scenario, &Request::scenario); request != m_requests.end()) {
        request->isAskedAgain |= refresh && Time::Real() - request->sentAt >= FreshSeconds;
        return;
    }
    const InteractionScenarioCatalogEntry* entry = m_catalogue.TryGetScenario(scenario);
    const bool isSettled = (entry && entry->RoomSettings) || m_unavailable.contains(scenario) ||
                           m_catalogue.TryGetPilotAvailability(scenario) == false;
    if ((refresh || !isSettled) && Ask(scenario))
        m_requests += Request{scenario, Time::Real()};
}

bool LobbyScenarios::IsCreationDetailsPending(int scenario) const {
    return std::ranges::find(m_requests, scenario, &Request::scenario) != m_requests.end();
}

CreationDefinition LobbyScenarios::TryGetCreationDefinition(int scenario) {
    const bool configured = !GameMode::IsOlder(scenario) || m_catalogue.SupportsPilotSettings();
    CreationDefinition definition{.configured = configured, .precise = m_supportsPreciseTimes};
    if (!GameMode::IsKnown(scenario)) {
        definition.error = "هیچ سناریوی فعالی برای ساخت اتاق انتخاب نشده است.";
        return definition;
    }
    if (!configured)
        return definition;

    const InteractionScenarioCatalogEntry* entry = m_catalogue.TryGetScenario(scenario);
    const bool isPending = IsCreationDetailsPending(scenario);
    const bool isUnavailable =
        m_unavailable.contains(scenario) || m_catalogue.TryGetPilotAvailability(scenario) == false;
    if (isPending || (!isUnavailable && entry && entry->RoomSettings))
        definition.entry = entry;
    if (definition.entry && !isPending)
        return definition;
    definition.error = isUnavailable && !isPending
                           ? "کانفیگ این سناریو در سرور در دسترس نیست."
                           : "تنظیمات سناریو در حال دریافت است؛ پس از دریافت دوباره اقدام کنید.";
    RequestCreationDetails(scenario, false);
    return definition;
}

} // namespace Dravelin::NewScenariosClient
