#include "localserver/scenarios/settings/ScenarioService.h"

#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Lobby.h"
#include "localserver/scenarios/book/ScenarioBook.h"
#include "localserver/scenarios/settings/RoomSettings.h"
#include "localserver/service/Services.h"
#include "protocol/interaction/InteractionCodec.h"

namespace Dravelin::Local {
namespace {

using namespace NewScenariosClient;

/// What `icp` asks.
struct Question {
    explicit Question(const RoomMessage& request) : knowsZive(request.Integer(0) >= 2) {
        if (request.Has(1))
            scenario = request.Integer(1);
    }

    bool knowsZive;
    /// None asks for all.
    std::optional<int> scenario;
};

bool Offers(const GameServers& servers, int scenario, const Question& question) {
    const auto found = servers.scenarios.find(scenario);
    return found != servers.scenarios.end() && found->second.isNewer == GameMode::MayBeNewer(scenario) &&
           (scenario != GameMode::Zive || question.knowsZive);
}

InteractionCapabilityResponse AnswerOf(const GameServers& servers) {
    QStringList features;
    for (const QStringView feature :
         {Feature::OrderedState, Feature::GenericAbility, Feature::DynamicPanel, Feature::PilotSettings, Feature::Zive})
        features.append(feature.toString());
    if (!servers.isStrict)
        features += {Feature::DisplayOrder.toString(), Feature::PreciseTimes.toString()};
    return {.Accepted = true, .Features = features};
}

ScenarioBook::Scenario Summary(int id, bool withRoles) {
    ScenarioBook::Scenario scenario = ScenarioBook::Of(id);
    scenario.RoomSettings.reset();
    scenario.RoomRules.reset();
    if (!withRoles)
        scenario.Roles.reset();
    return scenario;
}

/// The newer ones first.
QList<InteractionScenarioDisplayOrder> DisplayOrder(int count) {
    QList<InteractionScenarioDisplayOrder> order;
    for (int place = 0; place < count; ++place)
        order.append({(GameMode::FirstNewer + place) % count, place});
    return order;
}

/// `here` is the room's scenario, and none in the lobby.
InteractionCapabilityResponse AnswerTo(const Question& question, const GameServers& servers, std::optional<int> here) {
    InteractionCapabilityResponse answer = AnswerOf(servers);
    if (const std::optional<int> asked = question.scenario) {
        answer.RequestedScenarioId = asked;
        if (Offers(servers, *asked, question) && here.value_or(*asked) == *asked) {
            answer.SettingsOnly = GameMode::IsOlder(*asked);
            answer.Scenarios = {ScenarioBook::Of(*asked)};
            return answer;
        }
        answer.Accepted = false;
        answer.Error = "ConfigurationUnavailable";
        if (servers.isStrict)
            answer.RequestedScenarioId.reset();
        return answer;
    }

    for (int id = GameMode::FirstNewer; id <= GameMode::LastNewer; ++id) {
        if (!Offers(servers, id, question))
            continue;
        if (here == id)
            answer.Scenarios.append(ScenarioBook::Of(id));
        else if (!here || servers.isStrict)
            answer.Scenarios.append(Summary(id, !servers.isStrict));
    }
    if (!here && answer.Supports(Feature::DisplayOrder))
        answer.ScenarioDisplayOrder = DisplayOrder(GameMode::LastNewer + (question.knowsZive ? 1 : 0));
    return answer;
}

/// Before and after the login.
void AnswerCapabilities(MessageServer& server, const MessageServer::RequestHandler& handler) {
    server.AnswerHello(MessageType::InteractionCapabilities, handler);
    server.Answer(MessageType::InteractionCapabilities, handler);
}

void Send(Peer& peer, const InteractionCapabilityResponse& answer) {
    peer.Send(Message::Create(MessageType::InteractionCapabilitiesResult,
                              InteractionCodec::Encode(answer, InteractionCodec::MaximumProjectionBytes)));
}

} // namespace

ScenarioService::ScenarioService(Services& services) {
    auto& games = services.Get<GameServers>();
    AnswerCapabilities(games.LobbyServer(), [&games](Peer& peer, const RoomMessage& request) {
        Send(peer, AnswerTo(Question(request), games, {}));
        return true;
    });
    connect(&games, &GameServers::roomOpened, this, [&games](Room& room) {
        auto* settings = new RoomSettings(room);
        AnswerCapabilities(room, [&games, &room, settings](Peer& peer, const RoomMessage& request) {
            const int here = room.Plan().record.SenarioIndex;
            const InteractionCapabilityResponse answer = AnswerTo(Question(request), games, here);
            Send(peer, answer);
            if (std::ranges::any_of(answer.Scenarios, [&](const auto& scenario) {
                    return scenario.ScenarioId == here && scenario.RoomSettings;
                }))
                settings->SendTo(peer);
            return true;
        });
    });
}

} // namespace Dravelin::Local
