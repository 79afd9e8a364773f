/*
 * Serves the judges of a competition: they read their sheet, send drafts and a final ballot, look
 * up an earlier submission and list their competitions; the result is open to any account.
 * Requests find their `Preparation` in the ledger, and the judge's `Sheet` inside its contest is
 * changed in place. `SheetFor` builds the state for both the single sheet and the list. `Submit`
 * is the one method that changes anything, and once all sheets are final it hands the room to
 * `PrizeGiving`.
 */
#include "localserver/competitions/JudgingCalls.h"

#include "localserver/competitions/PrizeGiving.h"
#include "localserver/competitions/PrizeLedger.h"

namespace Dravelin::Local {

namespace {

using Stage = Contest::Stage;

// Both the page size when the client names none and the most that it can ask for.
constexpr int MostListed = 50;

struct Ballot {
    struct Rating {
        int userId = 0;
        int value = 0;

        RECORD(userId, value | Within(1, 10))
    };

    QUuid judgeRoundId;
    // The revision of the sheet that the judge was looking at; `Submit` refuses the ballot if the
    // sheet has moved on since.
    int expectedDraftRevision = 0;
    QList<Rating> ratings;
    // Names this submission. Sending the same id again returns the first receipt instead of
    // counting twice.
    QUuid requestId;

    RECORD(judgeRoundId, expectedDraftRevision, ratings | UpTo(16) | Distinct(&Rating::userId), requestId | Filled())
};

Response Ok(const Json& data) {
    return Response::FromJson({{"code", "Ok"}, {"data", data}});
}

Response Refused(int status, const char* code) {
    return Response::FromJson({{"code", code}}, status);
}

Json RatingsOf(const Contest::Sheet& sheet) {
    Json ratings = Json::array();
    for (const auto [userId, value] : sheet.ratings.asKeyValueRange())
        ratings.push_back({{"userId", userId}, {"value", value}});
    return ratings;
}

Json ResultOf(const Preparation& preparation) {
    const Contest& contest = *preparation.contest;
    Json awards = Json::array();
    // Before the result is resolved the list stays empty. Afterwards the shorter list decides: 5
    // ranked players and 3 prizes give 3 awards, and 2 players and 3 prizes give 2.
    const qsizetype count =
        contest.stage < Stage::ResultResolved ? 0 : std::min(contest.ranking.size(), preparation.prizes.size());
    for (qsizetype place = 0; place < count; ++place)
        awards.push_back(preparation.AwardAt(place));
    return {{"competitionId", ToJson(preparation.competition)},
            {"gameGuid", ToJson(preparation.room)},
            {"currentState", ToJson(contest.stage)},
            {"awards", awards}};
}

} // namespace

JudgingCalls::JudgingCalls(Services& services)
    : m_services(services), m_ledger(services.Get<PrizeLedger>()), m_competitions(services.Get<PrizeGiving>()) {
    const auto serve = [&](const QByteArray& method, const QString& path, AccountHandler answer) {
        services.Serve(method, "public-competitions/" + path, answer);
    };
    // A preparation without a contest counts as not found, so callers may dereference `contest`
    // unchecked.
    const auto find = [this](const Request& request) -> Preparation* {
        const auto found =
            std::ranges::find(m_ledger.All(), QUuid::fromString(request.Value("id")), &Preparation::competition);
        return found != m_ledger.All().end() && found->contest ? &*found : nullptr;
    };
    const auto serveJudge = [&](const QByteArray& method, const QString& path, JudgeHandler answer) {
        // Captures by value, because `find` and `answer` are locals of the constructor and the
        // handler is called long after it has ended.
        serve(method, path, [=](const Account& judge, const Request& request) {
            Preparation* preparation = find(request);
            Contest::Sheet* sheet = preparation ? preparation->contest->SheetOf(judge.profile.ID) : nullptr;
            // An unknown competition and one that the account does not judge get the same refusal.
            return sheet ? answer(*preparation, *sheet, request) : Refused(403, "PermissionDenied");
        });
    };
    serveJudge("GET", "{id}/judging",
               [this](const Preparation& preparation, const Contest::Sheet& sheet, const Request&) {
                   return Ok(SheetFor(preparation, sheet));
               });
    // Draft and final ballot share all their checks and differ only in the flag.
    for (const bool isFinal : {false, true})
        serveJudge("POST", isFinal ? "{id}/judging/finalize" : "{id}/judging/draft",
                   [=, this](Preparation& preparation, Contest::Sheet& sheet, const Request& request) {
                       return Submit(preparation, sheet, request, isFinal);
                   });
    serve("GET", "{id}/result", [=](const Account&, const Request& request) {
        const Preparation* preparation = find(request);
        return preparation ? Ok(ResultOf(*preparation)) : Refused(404, "CompetitionNotFound");
    });
    // Lets a judge who missed the answer to a ballot fetch its receipt by request id. Another
    // judge's submission is answered as if it did not exist.
    serve("GET", "operations/{operation}", [this](const Account& judge, const Request& request) {
        const QUuid id = QUuid::fromString(request.Value("operation"));
        for (const Preparation& preparation : m_ledger.All()) {
            for (const Contest::Submission& known :
                 preparation.contest ? preparation.contest->submissions : QList<Contest::Submission>()) {
                if (known.id == id && known.judge == judge.profile.ID)
                    return Ok(known.receipt);
            }
        }
        return Refused(404, "OperationNotFound");
    });
    serve("GET", "judging/mine", std::bind_front(&JudgingCalls::ListOwn, this));
}

Json JudgingCalls::SheetFor(const Preparation& preparation, const Contest::Sheet& sheet) const {
    const Contest& contest = *preparation.contest;
    Json ties = Json::array();
    for (const QList<Contest::Contestant>& tie : contest.Ties(preparation.prizes.size())) {
        Json players = Json::array();
        for (const Contest::Contestant& player : tie)
            players.push_back({{"userId", player.userId}});
        ties.push_back({{"score", tie.first().score}, {"players", players}});
    }
    Json state{{"competitionId", ToJson(preparation.competition)},
               {"gameGuid", ToJson(preparation.room)},
               {"currentState", ToJson(contest.stage)},
               {"myDraftRevision", sheet.revision},
               {"requiredJudgeCount", contest.sheets.size()},
               {"receivedFinalCount", std::ranges::count(contest.sheets, true, &Contest::Sheet::isFinal)},
               {"canJudge", contest.stage == Stage::Judging && !sheet.isFinal},
               {"myFinalState", sheet.isFinal},
               {"serverNowUtc", ToJson(Time::UtcNow())},
               {"tieGroups", ties},
               {"myRatings", RatingsOf(sheet)}};
    // Without a round there are no times to tell, and the three fields below are left out.
    if (contest.round.isNull())
        return state;
    const QDateTime deadline = contest.started.addSecs(PrizeGiving::JudgingSeconds);
    state.update({{"judgeRoundId", ToJson(contest.round)},
                  {"judgingStartedAtUtc", ToJson(contest.started)},
                  {"deadlineUtc", ToJson(deadline)}});
    // While judging runs, the time is worked back from the room's own clock, so that deadline
    // minus now is what the clock has left, even if it differs from the wall clock. With 12.3405
    // seconds left, the time given is 12341 ms before the deadline.
    if (contest.stage == Stage::Judging)
        state["serverNowUtc"] = ToJson(deadline.addMSecs(-qCeil(1000 * m_competitions.SecondsLeft(preparation.room))));
    return state;
}

Response JudgingCalls::Submit(Preparation& preparation, Contest::Sheet& sheet, const Request& request, bool isFinal) {
    Contest& contest = *preparation.contest;
    const std::optional<Ballot> ballot = ParseRecord<Ballot>(QString::fromUtf8(request.body));
    if (!ballot)
        return Refused(400, "InvalidRequest");
    // Has to come before the checks of stage and revision: the first arrival has already raised
    // the revision and may have ended the judging, so a repeat would be refused there.
    const auto known = std::ranges::find(contest.submissions, ballot->requestId, &Contest::Submission::id);
    if (known != contest.submissions.end())
        return known->judge == sheet.judge ? Ok(known->receipt) : Refused(403, "PermissionDenied");
    if (contest.stage != Stage::Judging || ballot->judgeRoundId != contest.round || sheet.isFinal)
        return Refused(409, "JudgingClosed");
    // Keeps two windows of one judge from overwriting each other. If both have revision 2, the
    // first ballot makes it 3 and the second gets the conflict.
    if (ballot->expectedDraftRevision != sheet.revision)
        return Refused(409, "DraftRevisionConflict");
    // Only players in a tie can be rated. A single rating for someone else refuses the whole
    // ballot, before the sheet has been touched.
    QSet<int> candidates;
    for (const QList<Contest::Contestant>& tie : contest.Ties(preparation.prizes.size())) {
        for (const Contest::Contestant& player : tie)
            candidates.insert(player.userId);
    }
    if (!std::ranges::all_of(ballot->ratings,
                             [&](const Ballot::Rating& rating) { return candidates.contains(rating.userId); }))
        return Refused(400, "InvalidRating");

    // A ballot replaces the earlier ratings as a whole; a player left out of it loses the rating
    // from the last draft.
    sheet.ratings.clear();
    for (const Ballot::Rating& rating : ballot->ratings)
        sheet.ratings[rating.userId] = rating.value;
    ++sheet.revision;
    sheet.isFinal = isFinal;
    const Json receipt{{"competitionId", ToJson(preparation.competition)},
                       {"judgeRoundId", ToJson(contest.round)},
                       {"draftRevision", sheet.revision},
                       {"isFinal", isFinal},
                       {"ratings", ToJson(ballot->ratings)}};
    // Noted before the step below, so that the submission is already known when the state is saved
    // or the contest advances.
    contest.submissions.append({ballot->requestId, sheet.judge, receipt});
    // A draft never gets into the first branch, since it has just set its own sheet to not final.
    // The answer uses the local receipt, so nothing of the contest is read after `Advance`.
    if (std::ranges::all_of(contest.sheets, &Contest::Sheet::isFinal))
        m_competitions.Advance(preparation.room);
    else
        m_services.State().Save();
    return Ok(receipt);
}

Response JudgingCalls::ListOwn(const Account& judge, const Request& request) {
    QList<Preparation*> own;
    for (Preparation& preparation : m_ledger.All()) {
        // Prepending turns the ledger's order round, so the preparation added last is listed
        // first.
        if (preparation.contest && preparation.contest->SheetOf(judge.profile.ID))
            own.prepend(&preparation);
    }
    // Never below 1, so whenever more remains, the page has a last item to take `nextLastId` from.
    // A count of 0 becomes 1, and 200 becomes 50.
    const int count = std::clamp(request.Number("count").value_or(MostListed), 1, MostListed);
    const auto last = std::ranges::find(own, QUuid::fromString(request.Value("lastId")), &Preparation::competition);
    // Starts after the competition that the client has last; an id that is not in the list starts
    // from the beginning.
    const QList<Preparation*> rest = last != own.end() ? own.mid(last - own.begin() + 1) : own;
    Json items = Json::array();
    for (Preparation* preparation : rest.mid(0, count)) {
        // Taken from the full sheet, so that the list and the sheet agree on stage and `canJudge`.
        // The round is null as long as the sheet names none.
        const Json sheet = SheetFor(*preparation, *preparation->contest->SheetOf(judge.profile.ID));
        items.push_back({{"currentState", sheet["currentState"]},
                         {"canJudge", sheet["canJudge"]},
                         {"competitionId", sheet["competitionId"]},
                         {"gameGuid", sheet["gameGuid"]},
                         {"judgeRoundId", sheet.value("judgeRoundId", Json())}});
    }
    Json page{{"items", items}, {"hasMore", rest.size() > count}};
    if (rest.size() > count)
        page["nextLastId"] = items.back()["competitionId"];
    return Ok(page);
}

} // namespace Dravelin::Local
