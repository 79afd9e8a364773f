#include "localserver/results/ResultsService.h"

#include "core/Time.h"
#include "localserver/game/RoleBook.h"
#include "localserver/results/GameWitness.h"
#include "localserver/results/PastGames.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Room.h"

namespace Dravelin::Local {
namespace {

struct Ballot {
    QUuid requestId;
    int value = 0;

    RECORD(requestId | Present() | Filled(), value | Present() | Within(1, 5))
};

template <class Record>
Response Ok(const Record& data) {
    return Response::FromJson({{"code", "Ok"}, {"data", ToJson(data)}});
}

Results::ResultGame GameNow(const GameReport& report) {
    Results::ResultGame game = report.board.Game;
    game.ServerNowUtc = Time::UtcNow();
    return game;
}

Response Scoreboard(const GameReport& report, int, const Request&) {
    return Ok(Results::Scoreboard{GameNow(report), report.board.Players});
}

Response OwnResult(const GameReport& report, int userId, const Request&) {
    if (const Results::PlayerResult* player = report.PlayerOf(userId))
        return Ok(Results::PersonalResult{.Game = GameNow(report), .Player = *player});
    if (const Results::GodResult* god = report.GodOf(userId))
        return Ok(Results::PersonalResult{.Game = GameNow(report), .Role = "god", .God = *god});
    return Response::Status(403);
}

Response VoteState(const GameReport& report, int userId, const Request&) {
    if (!report.PlayerOf(userId))
        return Response::Status(403);
    const GameVote* vote = report.VoteOf(userId);
    return Ok(Results::RatingStatus{.GameId = report.board.Game.Id,
                                    .HasVoted = vote != nullptr,
                                    .Value = vote ? std::optional(vote->value) : std::nullopt,
                                    .DeadlineUtc = report.VoteDeadline(),
                                    .ServerNowUtc = Time::UtcNow()});
}

void AddToPast(Account& account, int seat, const GameStory& story) {
    const int minutes = qCeil(story.members[seat].presentSeconds / 60);
    if (Seats::IsModerator(seat)) {
        ++account.profile.GodCount;
        account.profile.PlayTimeGod += minutes;
        return;
    }
    account.profile.PlayTime += minutes;
    const bool isNewer = GameMode::MayBeNewer(story.scenario);
    account.games.append(
        {.Id = account.profile.Win + account.profile.Loose,
         .Name = story.roomName,
         .Senario = story.scenario,
         .DateStart = story.started,
         .DateEnd = story.ended,
         .TotalViewerCount = story.mostViewers,
         .WinnerID = isNewer ? story.winner : RoleBook::WinnerId(story.scenario, RoleBook::Team(story.winner)),
         .Works = isNewer ? QString(R"({"Version":1,"ScenarioId":%1,"Works":[]})").arg(story.scenario) : QString()});
}

} // namespace

ResultsService::ResultsService(Services& services) : m_accounts(services.Accounts()) {
    services.State().Keep("results", m_reports);
    if (m_reports.isEmpty())
        m_reports = PastGames(m_accounts.Ready());
    connect(&services.Get<GameServers>(), &GameServers::roomOpened, this,
            [this](Room& room) { new GameWitness(room, [this](const GameStory& story) { Keep(story); }); });

    const auto serveGame = [&](const QByteArray& method, const QString& path,
                               std::function<Response(GameReport&, int userId, const Request&)> answer) {
        services.Serve(method, path, [this, answer](const Account& account, const Request& request) {
            GameReport* report = Find(request);
            return report ? answer(*report, account.profile.ID, request) : Response::Status(404);
        });
    };
    services.Serve("GET", "games/mine", std::bind_front(&ResultsService::History, this));
    serveGame("GET", "games/{id}/scoreboard", Scoreboard);
    serveGame("GET", "games/{id}/my-result", OwnResult);
    serveGame("GET", "game-ratings/{id}/my-vote", VoteState);
    serveGame("POST", "game-ratings/{id}", std::bind_front(&ResultsService::Vote, this));
}

/// It is saved with the game's winnings.
void ResultsService::Keep(const GameStory& story) {
    if (story.mostViewers == 0 && std::ranges::none_of(story.members, &GameStory::Member::isPerson))
        return;
    m_reports.append(GameReport(story));
    m_reports.last().id = m_reports.size();
    m_readyTimes[story.game] = Time::Real() + WorkSeconds;
    for (auto [seat, member] : story.members.asKeyValueRange()) {
        if (Account* account = member.isPerson ? m_accounts.ById(member.userId) : nullptr)
            AddToPast(*account, seat, story);
    }
    emit reported(m_reports.last());
}

GameReport* ResultsService::ReportOf(const QUuid& game) {
    const auto found =
        std::ranges::find(m_reports, game, [](const GameReport& report) { return report.board.Game.Id; });
    return found != m_reports.end() ? &*found : nullptr;
}

GameReport* ResultsService::Find(const Request& request) {
    GameReport* report = ReportOf(QUuid::fromString(request.Value("id")));
    return report && IsReady(*report) ? report : nullptr;
}

bool ResultsService::IsReady(const GameReport& report) const {
    return m_readyTimes.value(report.board.Game.Id) <= Time::Real();
}

Response ResultsService::History(const Account& account, const Request& request) const {
    using Results::HistoryPage;
    const int lastId = request.Number("lastId").value_or(-1);
    const int count = std::clamp(request.Number("count").value_or(HistoryPage::Size), 1, HistoryPage::Size);
    HistoryPage page{.ServerNowUtc = Time::UtcNow()};
    for (auto report = m_reports.crbegin(); report != m_reports.crend() && !page.HasMore; ++report) {
        const bool isPlayer = report->PlayerOf(account.profile.ID);
        if ((lastId > 0 && report->id >= lastId) || !IsReady(*report) ||
            (!isPlayer && !report->GodOf(account.profile.ID)))
            continue;
        page.HasMore = page.Items.size() == count;
        if (!page.HasMore)
            page.Items.append({report->id, GameNow(*report), isPlayer ? "player" : "god"});
    }
    if (page.HasMore)
        page.Next = page.Items.last().Cursor;
    return Ok(page);
}

/// The first vote stands, and whoever sends another is told of it.
Response ResultsService::Vote(GameReport& report, int userId, const Request& request) {
    const std::optional<Ballot> ballot = ParseRecord<Ballot>(QString::fromUtf8(request.body));
    if (!ballot)
        return Response::Status(400);
    if (report.PlayerOf(userId) && !report.VoteOf(userId)) {
        if (Time::UtcNow() > report.VoteDeadline())
            return Response::Status(409);
        report.votes.append({userId, ballot->requestId, ballot->value});
        m_accounts.Save();
    }
    return VoteState(report, userId, request);
}

} // namespace Dravelin::Local
