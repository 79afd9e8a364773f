#pragma once

#include "protocol/interaction/InteractionCapabilities.h"

#include <QObject>
#include <QSet>

namespace Dravelin::NewScenariosClient {

/// What a server has announced about the newer scenarios, and about the settings of the classic ones. There is one for
/// the lobby, one for the room, and a third of both, `Combined`, which all screens read. Main thread only.
class ScenarioCatalogState : public QObject {
    Q_OBJECT

public:
    static ScenarioCatalogState& Combined();

    /// Merges one answer. A refused one about a single scenario changes nothing; a refused general one empties all.
    void Apply(const InteractionCapabilityResponse& response);
    /// Makes this the catalogue of both: what the room says goes before what the lobby says. `unavailable` are the
    /// scenarios whose details the lobby does not have; a `room` is given only while there is one.
    void Combine(const ScenarioCatalogState& lobby, const QSet<int>& unavailable, const ScenarioCatalogState* room);
    void Reset();

    /// The catalogue holds an accepted answer.
    bool HasCapabilities() const { return m_hasCapabilities; }
    bool SupportsPilotSettings() const { return m_supportsPilotSettings; }
    bool SupportsDisplayOrder() const { return m_displayOrder.has_value(); }

    /// By scenario id. Classic ones are there only if they have settings.
    const QMap<int, InteractionScenarioCatalogEntry>& Scenarios() const { return m_entries; }
    /// None when there is no such entry. It holds until the next change.
    const InteractionScenarioCatalogEntry* TryGetScenario(int id) const;
    /// None unless it is a newer one that has a name.
    std::optional<QString> TryGetScenarioName(int id) const;
    /// Whether a classic scenario is on offer, where the server has said so.
    std::optional<bool> TryGetPilotAvailability(int scenarioId) const;
    /// The place among the others, lowest first.
    int DisplayIndex(int scenarioId) const;

    bool IsNewScenario(int scenarioId) const { return GameMode::MayBeNewer(scenarioId) && IsConfigurable(scenarioId); }
    bool IsConfigurable(int scenarioId) const { return m_hasCapabilities && m_entries.contains(scenarioId); }

    const InteractionRoleDescriptor* TryGetRole(int scenarioId, int roleId) const;
    /// By number or by key, in any case.
    const InteractionRoleDescriptor* TryGetRoleToken(int scenarioId, const QString& token) const;

signals:
    void Changed();

private:
    void ApplySettings(const InteractionCapabilityResponse& response);
    void ApplyScenario(InteractionScenarioCatalogEntry entry);
    template <class Condition>
    const InteractionRoleDescriptor* FindRole(int scenarioId, Condition isMeant) const;

    QMap<int, InteractionScenarioCatalogEntry> m_entries;
    QMap<int, bool> m_pilotAvailability;
    std::optional<QMap<int, int>> m_displayOrder;
    bool m_supportsPilotSettings = false;
    bool m_hasCapabilities = false;
};

} // namespace Dravelin::NewScenariosClient
