#pragma once

#include "protocol/rooms/LobbyWire.h"

namespace Dravelin::Local {

struct Prize {
    enum Type { Card, Gems, CardAndGems };

    /// Its place in the list, from 1.
    int rank = 0;
    int prizeType = Gems;
    std::optional<int> cardId;
    int diamonds = 0;
    std::optional<QString> title;
    /// Only in a room.
    std::optional<QUuid> prizeItemId;

    /// In gems, with its card.
    qint64 Price() const;

    RECORD(rank, prizeType | Within(Card, CardAndGems), cardId, diamonds | AtLeast(0), title | UpTo(80), prizeItemId)
};

/// The code of what is wrong with a list of prizes; empty when nothing is.
QString Obstacle(const QList<Prize>& prizes, int playerCount);
qint64 PriceOf(const QList<Prize>& prizes);

/// How a competition ends, once its game is decided.
struct Contest {
    enum class Stage { AwaitingJudging, Judging, ResultResolved, SettlementPending, Settled };

    struct Contestant {
        int userId = 0;
        int score = 0;

        RECORD(userId, score)
    };
    struct Sheet {
        int judge = 0;
        int revision = 0;
        bool isFinal = false;
        QMap<int, int> ratings;

        RECORD(judge, revision, isFinal, ratings)
    };
    /// A judge's submission, and what it was answered.
    struct Submission {
        QUuid id;
        int judge = 0;
        Json receipt;

        RECORD(id, judge, receipt)
    };

    Stage stage = Stage::AwaitingJudging;
    /// Those who can win a prize, in the order in which they get them. Of equal scores, only the judging decides.
    QList<Contestant> ranking;
    QUuid round;
    QDateTime started;
    /// One for each judge.
    QList<Sheet> sheets;
    QList<Submission> submissions;
    /// Of the first award; the others follow.
    int firstAward = 0;

    Sheet* SheetOf(int judge) {
        const auto found = std::ranges::find(sheets, judge, &Sheet::judge);
        return found != sheets.end() ? &*found : nullptr;
    }

    /// Groups of one score in which the order decides about a prize.
    QList<QList<Contestant>> Ties(qsizetype prizeCount) const;

    RECORD(stage, ranking, round, started, sheets, submissions, firstAward)
};

constexpr std::array<std::string_view, 5> NamesOf(Contest::Stage) {
    return {"AwaitingJudging", "Judging", "ResultResolved", "SettlementPending", "Settled"};
}

/// A competition from its quote to its last prize, with all requests that could move its gems.
struct Preparation {
    enum class State { Quoted, RoomReady, RefundPending, Refunded, Abandoned };
    enum AwardMode { All, Winners };
    enum TieBreakMode { ByLot, ByJudges };

    /// A money request and its first answer.
    struct Operation {
        QUuid id;
        bool isAccepted = false;
        QString code;
        Json data;

        RECORD(id, isAccepted, code, data)
    };
    struct EditQuote {
        QUuid id;
        QList<Prize> prizes;
    };

    QUuid id;
    QUuid competition = QUuid::createUuid();
    int payer = 0;
    QDateTime quoted;
    LobbyDefinition definition;
    int awardMode = All;
    int tieBreakMode = ByLot;
    QList<Prize> prizes;

    State state = State::Quoted;
    /// A creation was refused, and there will be no other.
    bool isRejected = false;
    /// The payer's gems that it holds.
    qint64 pool = 0;
    /// The room's identity, which is also its game's.
    QUuid room;
    int prizeVersion = 1;
    QList<Operation> operations;
    std::optional<Contest> contest;
    /// The latest.
    std::optional<EditQuote> edit;

    /// What the winner of that place gets, as clients see it.
    Json AwardAt(qsizetype place) const;

    RECORD(id, competition, payer, quoted, definition, awardMode, tieBreakMode, prizes, state, isRejected, pool, room,
           prizeVersion, operations, contest)
};

constexpr std::array<std::string_view, 5> NamesOf(Preparation::State) {
    return {"Quoted", "RoomReady", "RefundPending", "Refunded", "Abandoned"};
}

} // namespace Dravelin::Local
