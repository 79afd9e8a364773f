#include "competitions/judging/LocalCompetitionResult.h"

#include "competitions/judging/CompetitionJson.h"
#include "core/Time.h"
#include "protocol/results/ResultsJson.h"

namespace Dravelin::Competitions {

using namespace Results;
using CompetitionJson::Answers;

namespace {

/// What only the first page has.
struct Summary {
    QString role;
    int scenarioId = 0;
    int roomType = 0;
    int roomId = 0;
    QDateTime startedAtUtc;
    QDateTime gameplayEndedAtUtc;
    QList<ScoreRow> players;
    Json personal;
    RECORD(role | OneOf("player", "god", "spectator"), scenarioId | Within(0, 18), roomType | Within(0, 1),
           roomId | AtLeast(1), startedAtUtc, gameplayEndedAtUtc, players | UpTo(16) | Distinct(&ScoreRow::UserId),
           personal | OrDefault())
};

/// The line as the backend's reports have it.
Json Archived(Json line) {
    constexpr std::array Sides{"City", "Deraz", "Independent"};
    const auto side = std::ranges::find(Sides, Answers.Member<QString>(line, "sideBasis", UpTo(24)));
    line["sideBasis"] = side == Sides.end() ? -1 : int(side - Sides.begin());
    if (Answers.Member<QString>(line, "calculationKind") == "proportional-floor")
        line["calculationKind"] = "proportional";
    return line;
}

void RequireSound(const auto& record) {
    if (const std::string_view problem = record.Contradiction(); !problem.empty())
        throw JsonError("The result " + std::string(problem) + '.');
}

} // namespace

std::string_view LocalCompetitionResult::Page::Contradiction() const {
    if (pages != std::max(1, (lineCount + LinesPerPage - 1) / LinesPerPage) || page >= pages)
        return "has the wrong number of pages";
    const bool isFull = lines.size() == std::min(LinesPerPage, lineCount - page * LinesPerPage);
    return isFull ? "" : "has the wrong number of lines";
}

bool LocalCompetitionResult::Page::Fits(const Page& other) const {
    return userId == other.userId && gameGuid == other.gameGuid && competitionId == other.competitionId &&
           lineCount == other.lineCount;
}

LocalCompetitionResult::LocalCompetitionResult(const Json& firstPage, int user, QUuid game)
    : m_first(Answers.ReadPart<Page>(firstPage)) {
    Require(m_first.userId == user, "The result is another user's.");
    Require(m_first.gameGuid == game, "The result is of another game.");
    Require(m_first.page == 0, "The result does not begin with its first page.");

    const auto summary = Answers.ReadPart<Summary>(firstPage);
    m_role = summary.role;
    m_personal = summary.personal;
    Require(m_personal.is_null() == (m_role == "spectator"), "The result does not fit the user's role.");
    Require(m_role == "player" || m_first.lineCount == 0, "Only a player has a score.");
    m_result.Board = {.Game = {.Id = game,
                               .PublicCompetitionId = m_first.competitionId,
                               .LocalOnly = true,
                               .ScenarioId = summary.scenarioId,
                               .RoomType = summary.roomType,
                               .RoomId = summary.roomId,
                               .Kind = "public",
                               .ArchiveState = "Pending",
                               .PublicState = "Pending",
                               .StartedUtc = summary.startedAtUtc,
                               .EndedUtc = summary.gameplayEndedAtUtc,
                               .ServerNowUtc = Time::UtcNow()},
                      .Players = summary.players};
    RequireSound(m_result.Board);
    Keep(m_first);
}

void LocalCompetitionResult::Add(const Json& page) {
    const Page next = Answers.ReadPart<Page>(page);
    Require(next.Fits(m_first), "The page is of another result.");
    if (m_lines.contains(next.page))
        Require(m_lines[next.page] == next.lines, "The page has changed.");
    else
        Keep(next);
}

void LocalCompetitionResult::Keep(const Page& page) {
    m_lines[page.page] = page.lines;
    if (IsComplete())
        Assemble();
}

void LocalCompetitionResult::Assemble() {
    if (m_role == "spectator")
        return;
    PersonalResult mine{.Game = m_result.Board.Game, .Role = m_role};
    if (m_role == "god") {
        mine.God = Answers.ReadPart<GodResult>(m_personal);
    } else {
        Json player = m_personal;
        Json& breakdown = player["scoreBreakdown"] = Json::array();
        for (const QList<Json>& page : std::as_const(m_lines))
            for (const Json& line : page)
                breakdown.push_back(Archived(line));
        mine.Player = Answers.ReadPart<PlayerResult>(player);
    }
    Require(mine.UserId() == m_first.userId, "The score is another user's.");
    RequireSound(mine);
    ResultsJson::Match(m_result.Board, mine);
    m_result.Mine = mine;
}

} // namespace Dravelin::Competitions
