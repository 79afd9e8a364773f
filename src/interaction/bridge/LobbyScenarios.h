#pragma once

#include "scenarios/catalog/ScenarioCatalogState.h"

#include <functional>

namespace Dravelin::NewScenariosClient {

/// What a room of one scenario can be made from. With an error, which is for the player, none can be made yet.
struct CreationDefinition {
    /// None for a scenario without settings. It holds until the lobby's next answer.
    const InteractionScenarioCatalogEntry* entry = nullptr;
    bool configured = false;
    /// The lobby takes fractions of a second.
    bool precise = false;
    QString error;
};

/// What the lobby server has said about the scenarios on one connection. Summaries come by themselves; the details that
/// a room is made from are asked for, scenario by scenario. Main thread only.
class LobbyScenarios {
public:
    /// So long after a request, asking again means that newer details are wanted.
    static constexpr double FreshSeconds = 3;

    /// Takes the id of a scenario, or none for the summary. False while there is no connection.
    std::function<bool(std::optional<int> scenario)> Ask;

    /// Forgets all of the connection before.
    void BeginConnection();
    /// False for an answer that came too late, and changes nothing.
    bool Receive(InteractionCapabilityResponse answer);

    const ScenarioCatalogState& Catalogue() const { return m_catalogue; }
    /// The scenarios whose details the lobby does not have.
    const QSet<int>& Unavailable() const { return m_unavailable; }
    bool SupportsZive() const { return m_supportsZive; }
    /// The newer scenarios that nobody has taken from here on this connection.
    QList<int> TakeDiscovered();

    /// At most one request for a scenario is under way. With `refresh`, also when its details are known.
    void RequestCreationDetails(int scenario, bool refresh);
    bool IsCreationDetailsPending(int scenario) const;
    /// Asks for the details that are missing.
    CreationDefinition TryGetCreationDefinition(int scenario);

private:
    struct Request {
        int scenario;
        double sentAt;
        /// Its answer is out of date before it comes.
        bool isAskedAgain = false;
    };

    bool Settle(InteractionCapabilityResponse& answer);
    void NoteAvailability(const InteractionCapabilityResponse& answer);

    ScenarioCatalogState m_catalogue;
    /// The oldest first.
    QList<Request> m_requests;
    QSet<int> m_unavailable;
    QSet<int> m_discovered;
    bool m_supportsZive = false;
    bool m_supportsPreciseTimes = false;
    bool m_askedForOlder = false;
};

} // namespace Dravelin::NewScenariosClient
