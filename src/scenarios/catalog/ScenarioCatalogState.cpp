#include "scenarios/catalog/ScenarioCatalogState.h"

namespace Dravelin::NewScenariosClient {
namespace {

/// For servers that list scenario 8 without its roles.
QList<InteractionRoleDescriptor> HanibalRoles() {
    return {{0, "Citizen", "شهروند ساده", "City"}, {1, "Hanibal", "هانیبال", "Deraz"},
            {2, "Shadow", "سایه", "Deraz"},        {3, "Fan", "طرفدار", "Pending"},
            {4, "Doctor", "پزشک", "City"},         {5, "Detective", "کارآگاه", "City"},
            {6, "Architect", "معمار", "City"},     {7, "Avenger", "انتقام‌جو", "City"},
            {8, "Hero", "قهرمان", "City"},         {9, "Boss", "رئیس دراز", "Deraz"}};
}

using Entries = QMap<int, InteractionScenarioCatalogEntry>;

void RemoveOlder(Entries& entries, auto isMeant) {
    entries.removeIf([&](Entries::iterator entry) { return GameMode::IsOlder(entry.key()) && isMeant(entry.key()); });
}

} // namespace

ScenarioCatalogState& ScenarioCatalogState::Combined() {
    static ScenarioCatalogState catalogue;
    return catalogue;
}

void ScenarioCatalogState::Apply(const InteractionCapabilityResponse& response) {
    if (response.SettingsOnly)
        return ApplySettings(response);
    if (!response.Accepted && response.RequestedScenarioId)
        return;
    const auto isSupported = [&](QStringView feature) { return response.Supports(feature); };
    if (!response.Accepted ||
        !std::ranges::all_of(std::array{Feature::OrderedState, Feature::GenericAbility, Feature::DynamicPanel},
                             isSupported))
        return Reset();

    if (!response.RequestedScenarioId) {
        m_displayOrder.reset();
        if (response.ScenarioDisplayOrder && !response.ScenarioDisplayOrder->isEmpty()) {
            m_displayOrder.emplace();
            for (const auto& [id, index] : *response.ScenarioDisplayOrder)
                m_displayOrder->insert(id, index);
        }
    }
    m_supportsPilotSettings = response.Supports(Feature::PilotSettings);
    if (!m_supportsPilotSettings) {
        RemoveOlder(m_entries, [](int) { return true; });
        m_pilotAvailability.clear();
    }
    for (const InteractionScenarioCatalogEntry& entry : response.Scenarios)
        ApplyScenario(entry);
    m_hasCapabilities = true;
    emit Changed();
}

void ScenarioCatalogState::ApplyScenario(InteractionScenarioCatalogEntry entry) {
    // A summary leaves out the details that came before.
    if (const auto* held = TryGetScenario(entry.ScenarioId); held && held->Version == entry.Version) {
        if (!entry.RoomSettings)
            entry.RoomSettings = held->RoomSettings;
        if (!entry.RoomRules)
            entry.RoomRules = held->RoomRules;
        if (!entry.Roles)
            entry.Roles = held->Roles;
    }
    if (entry.ScenarioId == GameMode::FirstNewer && !entry.Roles)
        entry.Roles = HanibalRoles();
    if (m_displayOrder && entry.DisplayIndex)
        m_displayOrder->insert(entry.ScenarioId, *entry.DisplayIndex);
    m_entries.insert(entry.ScenarioId, entry);
}

void ScenarioCatalogState::ApplySettings(const InteractionCapabilityResponse& response) {
    if (!response.Accepted)
        return;
    const int id = *response.RequestedScenarioId;
    m_supportsPilotSettings = true;
    m_hasCapabilities = true;
    m_pilotAvailability[id] = !response.Scenarios.isEmpty();
    m_entries.remove(id);
    for (const InteractionScenarioCatalogEntry& entry : response.Scenarios)
        ApplyScenario(entry);
    emit Changed();
}

void ScenarioCatalogState::Combine(const ScenarioCatalogState& lobby, const QSet<int>& unavailable,
                                   const ScenarioCatalogState* room) {
    m_entries = lobby.m_entries;
    m_entries.removeIf([&](Entries::iterator entry) { return unavailable.contains(entry.key()); });
    m_pilotAvailability = lobby.m_pilotAvailability;
    m_supportsPilotSettings = lobby.m_supportsPilotSettings;
    m_displayOrder = lobby.m_displayOrder;
    if (room) {
        m_entries.insert(room->m_entries);
        m_pilotAvailability.insert(room->m_pilotAvailability);
        m_supportsPilotSettings |= room->m_supportsPilotSettings;
    }
    RemoveOlder(m_entries, [&](int id) { return !m_supportsPilotSettings || !m_pilotAvailability.value(id); });
    m_hasCapabilities = !m_entries.isEmpty() || m_supportsPilotSettings;
    emit Changed();
}

void ScenarioCatalogState::Reset() {
    m_entries.clear();
    m_pilotAvailability.clear();
    m_displayOrder.reset();
    m_supportsPilotSettings = false;
    m_hasCapabilities = false;
    emit Changed();
}

const InteractionScenarioCatalogEntry* ScenarioCatalogState::TryGetScenario(int id) const {
    const auto entry = m_entries.constFind(id);
    return entry != m_entries.constEnd() ? &*entry : nullptr;
}

std::optional<QString> ScenarioCatalogState::TryGetScenarioName(int id) const {
    const auto* scenario = IsNewScenario(id) ? TryGetScenario(id) : nullptr;
    return scenario && !scenario->DisplayName.isEmpty() ? std::optional(scenario->DisplayName) : std::nullopt;
}

std::optional<bool> ScenarioCatalogState::TryGetPilotAvailability(int scenarioId) const {
    const auto available = m_pilotAvailability.constFind(scenarioId);
    return available != m_pilotAvailability.constEnd() ? std::optional(*available) : std::nullopt;
}

int ScenarioCatalogState::DisplayIndex(int scenarioId) const {
    const int byDefault = std::max(0, GameMode::LastNewer - 1 - scenarioId);
    return m_displayOrder ? m_displayOrder->value(scenarioId, byDefault) : byDefault;
}

template <class Condition>
const InteractionRoleDescriptor* ScenarioCatalogState::FindRole(int scenarioId, Condition isMeant) const {
    const auto* scenario = IsNewScenario(scenarioId) ? TryGetScenario(scenarioId) : nullptr;
    if (!scenario || !scenario->Roles)
        return nullptr;
    const auto role = std::ranges::find_if(*scenario->Roles, isMeant);
    return role != scenario->Roles->end() ? &*role : nullptr;
}

const InteractionRoleDescriptor* ScenarioCatalogState::TryGetRole(int scenarioId, int roleId) const {
    return FindRole(scenarioId, [&](const InteractionRoleDescriptor& role) { return role.Id == roleId; });
}

const InteractionRoleDescriptor* ScenarioCatalogState::TryGetRoleToken(int scenarioId, const QString& token) const {
    const auto isDigit = [](QChar unit) { return unit >= u'0' && unit <= u'9'; };
    bool isNumber = false;
    const int roleId = token.toInt(&isNumber);
    if (isNumber && std::ranges::all_of(token, isDigit))
        return TryGetRole(scenarioId, roleId);
    return FindRole(scenarioId, [&](const InteractionRoleDescriptor& role) {
        return !token.isEmpty() && role.Key.compare(token, Qt::CaseInsensitive) == 0;
    });
}

} // namespace Dravelin::NewScenariosClient
