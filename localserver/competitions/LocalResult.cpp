/*
 * Builds the JSON that a room gives a reader about a finished game, one page at a time. Every page
 * names the game and the competition and carries up to 16 of the reader's score lines, each
 * written by LineOf. Page 0 alone adds the scoreboard, the reader's role and their personal
 * result. The lines come from a player's result, so a god or a spectator has none and gets a
 * single page.
 */
#include "localserver/competitions/LocalResult.h"

namespace Dravelin::Local {

namespace {

constexpr int LinesOnPage = 16;

Json LineOf(const Results::ScoreLine& line) {
    static constexpr const char* sides[] = {"None", "City", "Deraz", "Independent"};
    Json written = ToJson(line);
    // Side starts at -1, so the index is shifted by one: -1 gives "None", 0 gives "City" and 2
    // gives "Independent". A value outside -1 to 2 would read past the array.
    written["sideBasis"] = sides[line.Side + 1];
    if (line.Kind == "proportional")
        written["calculationKind"] = "proportional-floor";
    return written;
}

} // namespace

Json LocalResultPage(const GameReport& report, const QUuid& competition, int reader, int page) {
    const Results::ResultGame& game = report.board.Game;
    const Results::PlayerResult* player = report.PlayerOf(reader);
    const Results::GodResult* god = report.GodOf(reader);
    const QList<Results::ScoreLine> lines = player ? player->Lines : QList<Results::ScoreLine>();
    // Rounds up, with at least one page: 0 or 16 lines make 1 page, 17 make (17 + 15) / 16 = 2.
    const int pageCount = std::max(1, int(lines.size() + LinesOnPage - 1) / LinesOnPage);

    Json written{{"userId", reader},      {"gameGuid", ToJson(game.Id)}, {"competitionId", ToJson(competition)},
                 {"page", page},          {"pages", pageCount},          {"lineCount", lines.size()},
                 {"lines", Json::array()}};
    for (const Results::ScoreLine& line : lines.mid(LinesOnPage * page, LinesOnPage))
        written["lines"].push_back(LineOf(line));
    if (page > 0)
        return written;

    Json players = Json::array();
    for (const Results::ScoreRow& row : report.board.Players)
        players.push_back({{"userId", row.UserId},
                           {"displayName", row.Name},
                           {"avatarId", row.AvatarId},
                           {"score", row.Score},
                           {"scoreRank", row.Rank},
                           {"isWinner", row.Winner}});
    written.update({{"role", player ? "player"
                             : god  ? "god"
                                    : "spectator"},
                    {"scenarioId", game.ScenarioId},
                    {"roomType", game.RoomType},
                    {"roomId", game.RoomId},
                    {"startedAtUtc", ToJson(game.StartedUtc)},
                    {"gameplayEndedAtUtc", ToJson(game.EndedUtc)},
                    {"players", players}});
    // A reader who is both counts as a player, as in the role above.
    if (player) {
        written["personal"] = ToJson(*player);
        written["personal"].erase("scoreBreakdown");
    } else if (god) {
        written["personal"] = ToJson(*god);
    }
    return written;
}

} // namespace Dravelin::Local
