/*
 * Serves the desk's requests about the official event: opening a room for it, checking on an
 * earlier request, listing the event and telling the status of a game. Each new creation request
 * is kept in m_creations with its outcome, refused or not, and that list is registered with the
 * saved state. The rest goes by it: a repeated request is answered from it, and a game counts as
 * official when its room is in it. Requests for info cover other rooms too, through the
 * PrizeLedger.
 */
#include "localserver/competitions/OfficialRooms.h"

#include "localserver/competitions/CompetitionRooms.h"
#include "localserver/competitions/PrizeLedger.h"
#include "localserver/ranking/RankingService.h"
#include "localserver/results/ResultsService.h"
#include "localserver/rooms/GameServers.h"

namespace Dravelin::Local {

namespace {

constexpr int DaysLeft = 9;

struct CreationOrder {
    int competitionId = 0;
    LobbyDefinition definition;
    QString password;

    RECORD(competitionId, definition, password)
};

} // namespace

OfficialRooms::OfficialRooms(Services& services)
    : m_services(services), m_games(services.Get<GameServers>()), m_results(services.Get<ResultsService>()) {
    services.State().Keep("officialRooms", m_creations);
    // The report comes by reference, so these marks are made in the reporter's own object. A
    // game's id is its room's id, which is why IsOfficial can be asked about either.
    connect(&m_results, &ResultsService::reported, this, [this](GameReport& report) {
        if (!IsOfficial(report.board.Game.Id))
            return;
        report.board.Game.Kind = "official";
        report.board.Game.OfficialCompetitionId = RankingService::OpenEvent;
    });

    auto& desk = services.Get<CompetitionDesk>();
    desk.Serve("official-create", std::bind_front(&OfficialRooms::Create, this));
    desk.Serve("official-preparation", std::bind_front(&OfficialRooms::Check, this));
    desk.Serve("official-scopes", [&desk](const Account& asker, const LobbyRequest& request) -> Answer {
        Json options = Json::array();
        // The event fits on page 1; other pages are empty. Its end is counted from the moment of
        // asking, so it stays nine days ahead.
        if (request.Body.at("page") == 1)
            options.push_back({{"competitionId", RankingService::OpenEvent},
                               {"title", RankingService::TitleOfOpenEvent},
                               {"endAtUtc", ToJson(Time::UtcNow().addDays(DaysLeft))}});
        return {.data = {{"creatorUserId", asker.profile.ID},
                         {"serverId", desk.capabilities["serverId"]},
                         {"options", options},
                         {"hasMore", false}}};
    });
    desk.Serve("official-status", [this](const Account&, const LobbyRequest& request) -> Answer {
        const auto game = FromJson<QUuid>(request.Body.at("gameGuid"));
        if (!IsOfficial(game))
            return {"WrongNodeOrUnknownGame"};
        const bool isArchived = m_results.ReportOf(game);
        return {.data = {{"competitionId", RankingService::OpenEvent},
                         {"gameGuid", ToJson(game)},
                         {"archiveState", isArchived ? "Archived" : "Pending"},
                         {"competitiveResultAccepted", isArchived}}};
    });
    desk.Serve("info", [this](const Account& asker, const LobbyRequest& request) -> Answer {
        const Room* room = m_games.FindRoom(request.RoomId.value_or(QUuid()));
        if (!room)
            return {"RoomNotFound"};
        Json info{{"kind", room->Plan().competitionKind}};
        if (IsOfficial(*request.RoomId))
            info.update({{"competitionId", RankingService::OpenEvent},
                         {"roomId", ToJson(*request.RoomId)},
                         {"title", RankingService::TitleOfOpenEvent}});
        else
            info.update(m_services.Get<PrizeLedger>().InfoFor(asker, *request.RoomId));
        return {.data = info};
    });
}

OfficialRooms::Answer OfficialRooms::Create(const Account& sender, const LobbyRequest& request) {
    const auto known = std::ranges::find(m_creations, request.RequestId, &Creation::request);
    // A retry under the same id opens no second room but gets the first answer again, even if its
    // body differs. The id belongs to the account that first used it.
    if (known != m_creations.end())
        return known->userId == sender.profile.ID ? AnswerOf(*known) : Answer{"InvalidRequest"};
    const auto order = FromJson<CreationOrder>(request.Body, Binding::Strict);
    Creation creation{.request = request.RequestId, .userId = sender.profile.ID};
    creation.code = order.competitionId == RankingService::OpenEvent
                        ? CompetitionRooms::Obstacle(m_games, sender, order.definition, order.password)
                        : "OfficialNotEligible";
    if (creation.code.isEmpty()) {
        const Room& room = CompetitionRooms::Open(m_games, sender, order.definition, order.password, "official");
        creation.room = room.Plan().record.roomIdentity;
        creation.code = "Created";
    }
    // Refusals are kept too, so a retry of a refused request is refused again though the obstacle
    // may be gone; a new attempt needs a new id.
    m_creations.append(creation);
    m_services.State().Save();
    return AnswerOf(creation);
}

OfficialRooms::Answer OfficialRooms::Check(const Account& sender, const LobbyRequest& request) const {
    const auto id = FromJson<QUuid>(request.Body.at("requestId"));
    const auto known = std::ranges::find(m_creations, id, &Creation::request);
    // Another account's request looks the same as an unknown one.
    if (known == m_creations.end() || known->userId != sender.profile.ID)
        return {.data = {{"state", "NotFound"}}};
    if (!m_games.FindRoom(known->room))
        return {.data = {{"state", "Retired"}}};
    Answer answer = AnswerOf(*known);
    // The stored code is that of the creation; here the check itself has succeeded, and the
    // creation's outcome goes into state.
    answer.code = "Ok";
    answer.data["state"] = "Created";
    return answer;
}

OfficialRooms::Answer OfficialRooms::AnswerOf(const Creation& creation) const {
    if (creation.room.isNull())
        return {creation.code};
    return {creation.code,
            {{"competitionId", RankingService::OpenEvent}, {"roomId", ToJson(creation.room)}, {"baseCost", 0}}};
}

bool OfficialRooms::IsOfficial(const QUuid& room) const {
    // Refused creations hold a null room, so without the first test a null id would match one of
    // them.
    return !room.isNull() && std::ranges::find(m_creations, room, &Creation::room) != m_creations.end();
}

} // namespace Dravelin::Local
