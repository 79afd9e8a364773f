#include "competitions/judging/CompetitionJson.h"

namespace Dravelin::Competitions::CompetitionJson {

namespace {

constexpr UpTo StageLength(40);

struct ReplyFields {
    QString code;
    Json data;
    RECORD(code | UpTo(80), data | OrDefault())
};

struct Candidate {
    int userId = 0;
    RECORD(userId | AtLeast(1))
};

struct TieGroup {
    int score = 0;
    QList<Candidate> players;
    RECORD(score, players | UpTo(16))

    std::string_view Contradiction() const { return players.size() < 2 ? "has nobody to be tied with" : ""; }
};

struct JudgingFields {
    QUuid competitionId;
    QUuid gameGuid;
    std::optional<QUuid> judgeRoundId;
    QString currentState;
    int myDraftRevision = 0;
    int requiredJudgeCount = 0;
    int receivedFinalCount = 0;
    bool canJudge = false;
    bool myFinalState = false;
    QDateTime serverNowUtc;
    std::optional<QDateTime> judgingStartedAtUtc;
    std::optional<QDateTime> deadlineUtc;
    QList<TieGroup> tieGroups;
    QList<JudgeRating> myRatings;
    RECORD(competitionId | Filled(), gameGuid | Filled(), judgeRoundId | Filled(), currentState | StageLength,
           myDraftRevision | AtLeast(0), requiredJudgeCount | Within(0, 32), receivedFinalCount | Within(0, 32),
           canJudge, myFinalState, serverNowUtc, judgingStartedAtUtc, deadlineUtc, tieGroups | OrDefault() | UpTo(16),
           myRatings | UpTo(16) | Distinct(&JudgeRating::userId))

    std::string_view Contradiction() const {
        if (receivedFinalCount > requiredJudgeCount)
            return "has more sheets than judges";
        if (!canJudge)
            return "";
        const bool isOpen = currentState == Stage::Judging && !myFinalState && judgeRoundId;
        const bool isTimed = judgingStartedAtUtc && deadlineUtc && *deadlineUtc > serverNowUtc &&
                             judgingStartedAtUtc->msecsTo(*deadlineUtc) == 1000 * JudgeState::RoundSeconds;
        return isOpen && isTimed ? "" : "can be judged without an open round";
    }
};

struct JudgedCompetition {
    QString currentState;
    bool canJudge = false;
    RECORD(currentState | OrDefault(), canJudge | OrDefault())
};

struct MinePage {
    QList<Json> items;
    bool hasMore = false;
    RECORD(items | OrDefault() | UpTo(50), hasMore)
};

} // namespace

Reply Envelope(const QString& text) {
    const auto reply = Answers.Read<ReplyFields>(text);
    return {reply.code, reply.data};
}

JudgeState Judging(const Json& data, QUuid competition) {
    const auto fields = Answers.ReadPart<JudgingFields>(data);
    Require(fields.competitionId == competition, "The sheet is for another competition.");
    JudgeState state{.Competition = competition,
                     .Game = fields.gameGuid,
                     .Round = fields.judgeRoundId.value_or(QUuid()),
                     .State = fields.currentState,
                     .Revision = fields.myDraftRevision,
                     .Required = fields.requiredJudgeCount,
                     .FinalCount = fields.receivedFinalCount,
                     .CanJudge = fields.canJudge,
                     .Final = fields.myFinalState,
                     .Now = fields.serverNowUtc,
                     .Started = fields.judgingStartedAtUtc,
                     .Deadline = fields.deadlineUtc};
    for (const TieGroup& group : fields.tieGroups) {
        for (const Candidate& candidate : group.players) {
            Require(!state.Candidates.contains(candidate.userId), "A player is tied twice.");
            state.Candidates[candidate.userId] = group.score;
        }
    }
    Require(state.Candidates.size() <= 16, "There are more candidates than seats.");
    for (const JudgeRating& rating : fields.myRatings) {
        Require(state.Candidates.contains(rating.userId), "Somebody is rated who is not tied.");
        state.Ratings[rating.userId] = rating.value;
    }
    return state;
}

AwardResult Result(const Json& data, QUuid competition) {
    AwardResult result = Answers.ReadPart<AwardResult>(data);
    Require(result.Competition == competition, "The prizes are of another competition.");
    return result;
}

JudgingPage Mine(const Json& data) {
    const auto page = Answers.ReadPart<MinePage>(data);
    JudgingPage result;
    for (const Json& item : page.items) {
        const auto competition = Answers.ReadPart<JudgedCompetition>(item);
        if (competition.currentState == Stage::Judging && competition.canJudge) {
            result.Open = Answers.ReadPart<JudgeInvitation>(item);
            return result;
        }
    }
    if (page.hasMore)
        result.Next = Answers.Member<QUuid>(data, "nextLastId", Filled());
    return result;
}

} // namespace Dravelin::Competitions::CompetitionJson
