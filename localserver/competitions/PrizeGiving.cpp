/*
 * Carries a public competition's contest through its stages and tells the room and the game's
 * report of them. Begin creates the contest when the results service reports the game, and
 * resolves it at once unless a tie has to be judged. When the room leaves the Game phase, Wait
 * starts a countdown whose end calls Advance, which moves one stage on, tells, saves and waits
 * again until the contest is settled. The preparations come from the ledger, while m_countdowns
 * holds just the timers, so the constructor starts these anew for contests that the ledger already
 * has.
 */
#include "localserver/competitions/PrizeGiving.h"

#include "localserver/competitions/LocalResult.h"
#include "localserver/competitions/PrizeCards.h"
#include "localserver/competitions/PrizeLedger.h"
#include "localserver/results/ResultsService.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Room.h"

#include <QRandomGenerator>

namespace Dravelin::Local {

namespace {

using Stage = Contest::Stage;

/// Gives one made-up player the score of a neighbour, so that there is something to judge.
void MakeTie(GameReport& report, const Preparation& preparation) {
    QList<Results::ScoreRow*> rows;
    for (Results::ScoreRow& row : report.board.Players) {
        if (row.Winner || preparation.awardMode == Preparation::All)
            rows.append(&row);
    }
    // Looks at neighbours of whom the better is within the prizes, so that their order decides
    // about one. With fewer than two rows the bound is 0 or less and nothing happens.
    for (qsizetype place = 0; place < std::min(rows.size() - 1, preparation.prizes.size()); ++place) {
        Results::ScoreRow& better = *rows[place];
        Results::ScoreRow& worse = *rows[place + 1];
        // A row without a player's result is the one to change: the lower is raised to the upper,
        // or else the upper is brought down. Two rows that both have results are left alone, and
        // the next pair is tried.
        if (!report.PlayerOf(worse.UserId))
            worse.Score = better.Score;
        else if (!report.PlayerOf(better.UserId))
            better.Score = worse.Score;
        else
            continue;
        return report.Rank();
    }
}

/// The judges' ratings count among equal scores, and then the lot.
void Resolve(Contest& contest) {
    // Ratings and lots are fixed before the sort, since a lot drawn during the comparisons would
    // give them no consistent order. A contestant whom a sheet does not rate gets 0 from it.
    QHash<int, std::pair<int, quint32>> merits;
    for (const Contest::Contestant& contestant : std::as_const(contest.ranking)) {
        auto& [rating, lot] = merits[contestant.userId];
        for (const Contest::Sheet& sheet : std::as_const(contest.sheets))
            rating += sheet.ratings.value(contestant.userId);
        lot = QRandomGenerator::global()->generate();
    }
    // Pairs compare from left to right, so a rating counts only among equal scores and a lot only
    // among equal ratings: (50, (7, lot)) comes before (50, (4, lot)), but after (51, (0, lot)).
    std::ranges::sort(contest.ranking, std::greater(), [&](const Contest::Contestant& contestant) {
        return std::pair(contestant.score, merits[contestant.userId]);
    });
    contest.stage = Stage::ResultResolved;
}

} // namespace

PrizeGiving::PrizeGiving(Services& services)
    : m_services(services), m_games(services.Get<GameServers>()), m_ledger(services.Get<PrizeLedger>()),
      m_results(services.Get<ResultsService>()) {
    connect(&m_results, &ResultsService::reported, this, &PrizeGiving::Begin);
    connect(&m_games, &GameServers::roomOpened, this, [this](Room& room) {
        // The contest exists from the report on, but its countdown starts only when the room is
        // out of the Game phase.
        connect(&room, &Room::phaseChanged, this, [this, &room] {
            const Preparation* preparation = m_ledger.Find(room.Plan().record.roomIdentity);
            if (preparation && preparation->contest && room.CurrentPhase() != Phase::Game)
                Wait(preparation->room);
        });
    });
    for (const Preparation& preparation : m_ledger.All()) {
        if (preparation.contest)
            Wait(preparation.room);
    }
    ServeRooms();
}

void PrizeGiving::ServeRooms() {
    auto& desk = m_services.Get<CompetitionDesk>();
    using Step = std::function<Answer(const Preparation&, const Account&, const LobbyRequest&)>;
    const auto serve = [&](const QString& operation, Step step) {
        desk.ServeInRoom(operation, [=, this](Room& room, Peer& peer, const LobbyRequest& request) {
            const Preparation* preparation = m_ledger.Find(room.Plan().record.roomIdentity);
            return preparation ? step(*preparation, *peer.account, request) : Answer{"PermissionDenied"};
        });
    };
    serve("competition-state", [this](const Preparation& preparation, const Account&, const LobbyRequest&) {
        return Answer{.data = StageOf(preparation)};
    });
    serve("local-result", [this](const Preparation& preparation, const Account& reader, const LobbyRequest& request) {
        // Held back until Begin has made the contest, as MakeTie may still change scores before
        // that.
        const GameReport* report = preparation.contest ? m_results.ReportOf(preparation.room) : nullptr;
        return report ? Answer{.data = LocalResultPage(*report, preparation.competition, reader.profile.ID,
                                                       request.Body.at("page").get<int>())}
                      : Answer{"ResultNotReady"};
    });
    serve("judging-changed",
          [](const Preparation&, const Account&, const LobbyRequest&) { return Answer{.data = Json::object()}; });
}

Json PrizeGiving::StageOf(const Preparation& preparation) const {
    const Room* room = m_games.FindRoom(preparation.room);
    const bool isOver = !room || room->CurrentPhase() != Phase::Game;
    Json stage{{"gameGuid", ToJson(preparation.room)},
               {"competitionId", ToJson(preparation.competition)},
               {"resultReady", preparation.contest.has_value()},
               {"state", preparation.contest ? ToJson(preparation.contest->stage) : Json("Running")},
               {"narrationEnded", preparation.contest && isOver}};
    // There is a round only from the start of the judging, so a contest resolved without it never
    // has one.
    if (preparation.contest && !preparation.contest->round.isNull())
        stage["judgeRoundId"] = ToJson(preparation.contest->round);
    return stage;
}

void PrizeGiving::Tell(const Preparation& preparation) {
    if (Room* room = m_games.FindRoom(preparation.room))
        CompetitionDesk::Tell(*room, "competition-stage", StageOf(preparation));
    GameReport* report = m_results.ReportOf(preparation.room);
    if (!report)
        return;
    const Contest& contest = *preparation.contest;
    report->board.Game.PublicState = QString::fromStdString(ToJson(contest.stage));
    // Relies on the order of the stages: before ResultResolved the ranking may still change, so no
    // awards are written.
    if (contest.stage < Stage::ResultResolved)
        return;
    for (qsizetype place = 0; place < std::min(contest.ranking.size(), preparation.prizes.size()); ++place) {
        const auto row =
            std::ranges::find(report->board.Players, contest.ranking[place].userId, &Results::ScoreRow::UserId);
        const Prize& prize = preparation.prizes[place];
        row->GrantState = contest.stage == Stage::Settled ? "Granted" : "Pending";
        row->AwardRank = prize.rank;
        row->Award = Results::ScoreAward{.Title = prize.title, .Diamonds = prize.diamonds, .CardId = prize.cardId};
    }
}

void PrizeGiving::Begin(GameReport& report) {
    Preparation* preparation = m_ledger.Find(report.board.Game.Id);
    if (!preparation)
        return;
    // Comes before the ranking is copied from the board, so that both have the same scores.
    MakeTie(report, *preparation);
    report.board.Game.Kind = "public";
    report.board.Game.PublicCompetitionId = preparation->competition;
    Contest& contest = preparation->contest.emplace();
    for (const Results::ScoreRow& row : report.board.Players) {
        if (row.Winner || preparation->awardMode == Preparation::All)
            contest.ranking.append({row.UserId, row.Score});
    }
    for (const Results::GodResult& god : report.gods) {
        if (m_services.Accounts().ById(god.UserId))
            contest.sheets.append({.judge = god.UserId});
    }
    const bool isJudged = preparation->tieBreakMode == Preparation::ByJudges && !contest.sheets.isEmpty();
    // Resolving here skips AwaitingJudging and Judging altogether. Nothing is timed yet; that
    // waits for the room's change of phase.
    if (!isJudged || contest.Ties(preparation->prizes.size()).isEmpty())
        Resolve(contest);
    Tell(*preparation);
}

double PrizeGiving::SecondsLeft(const QUuid& game) const {
    const auto countdown = m_countdowns.find(game);
    return countdown != m_countdowns.end() ? countdown->second.end - Time::Real() : 0;
}

void PrizeGiving::Wait(const QUuid& game) {
    const Contest& contest = *m_ledger.Find(game)->contest;
    if (contest.stage == Stage::Settled) {
        m_countdowns.erase(game);
        return;
    }
    // Both later stages take this one second; the first two have their own times. Judging counts
    // from its stored start, so calling Wait again 20 seconds into it leaves 40 and does not begin
    // a new minute. Undisturbed, a judged contest takes 3 + 60 + 1 + 1 = 65 seconds, and one
    // resolved at once takes 2.
    double seconds = SettlingSeconds;
    if (contest.stage == Stage::AwaitingJudging)
        seconds = PauseSeconds;
    else if (contest.stage == Stage::Judging)
        seconds = JudgingSeconds - double(contest.started.msecsTo(Time::UtcNow())) / 1000;
    Countdown& countdown = m_countdowns[game];
    countdown.end = Time::Real() + seconds;
    // The callback takes its own copy of the id, as the reference may not outlive this call.
    countdown.timer.Start(seconds, [this, game] { Advance(game); });
}

void PrizeGiving::Advance(const QUuid& game) {
    Preparation& preparation = *m_ledger.Find(game);
    Contest& contest = *preparation.contest;
    switch (contest.stage) {
    case Stage::AwaitingJudging:
        contest.round = QUuid::createUuid();
        contest.started = Time::UtcNow();
        contest.stage = Stage::Judging;
        break;
    case Stage::Judging: Resolve(contest); break;
    case Stage::ResultResolved: contest.stage = Stage::SettlementPending; break;
    case Stage::SettlementPending: Settle(preparation); break;
    case Stage::Settled: return;
    }
    Tell(preparation);
    m_services.State().Save();
    Wait(game);
}

void PrizeGiving::Settle(Preparation& preparation) {
    Contest& contest = *preparation.contest;
    contest.firstAward = m_ledger.NumberAwards(preparation.prizes.size());
    for (qsizetype place = 0; place < std::min(contest.ranking.size(), preparation.prizes.size()); ++place) {
        const Prize& prize = preparation.prizes[place];
        // A prize of 500 gems with a card of 300 has a Price() of 800: the 500 are paid to the
        // winner, and the pool loses the other 300 below.
        m_ledger.Pay(preparation, contest.ranking[place].userId, prize.diamonds);
        // The card itself has its price.
        preparation.pool -= prize.Price() - prize.diamonds;
    }
    // What nobody has won.
    m_ledger.Pay(preparation, preparation.payer, preparation.pool);
    // Comes last, because AwardAt counts award numbers from firstAward as soon as it sees this
    // stage.
    contest.stage = Stage::Settled;
}

std::vector<Json> PrizeGiving::CardsOf(int userId) const {
    std::vector<Json> cards;
    for (const Preparation& preparation : m_ledger.All()) {
        if (!preparation.contest || preparation.contest->stage != Stage::Settled)
            continue;
        const QList<Contest::Contestant>& ranking = preparation.contest->ranking;
        // Someone who is not ranked gets the place ranking.size(), which the next test turns away
        // along with places beyond the prizes.
        const qsizetype place = std::ranges::find(ranking, userId, &Contest::Contestant::userId) - ranking.begin();
        const PrizeCards::Card* card = place < std::min(ranking.size(), preparation.prizes.size())
                                           ? PrizeCards::Find(preparation.prizes[place].cardId)
                                           : nullptr;
        if (!card)
            continue;
        cards.push_back(preparation.AwardAt(place));
        cards.back().update(
            {{"cardId", card->cardId}, {"cardName", card->name}, {"grantedAtUtc", ToJson(preparation.quoted)}});
    }
    return cards;
}

} // namespace Dravelin::Local
