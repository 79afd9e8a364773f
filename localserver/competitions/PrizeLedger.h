#pragma once

#include "core/Time.h"
#include "localserver/competitions/CompetitionDesk.h"
#include "localserver/competitions/Preparation.h"

namespace Dravelin::Local {

class GameServers;

/// Keeps the pools of the public competitions, and answers what the lobby is asked about them. Gems move only together
/// with the record of why, in one write. docs/protocol/competitions.md has its rules, on which clients rely after a
/// lost answer.
class PrizeLedger : public QObject {
public:
    static constexpr int QuoteSeconds = 300;
    /// How long strict servers take for a refund.
    static constexpr double RefundSeconds = 3;

    explicit PrizeLedger(Services& services);

    QList<Preparation>& All() { return m_books.preparations; }
    /// By the room's identity, also after its end. Null when it is no public competition.
    Preparation* Find(const QUuid& room);
    /// What the lobby tells the asker of a room's competition; empty without one.
    Json InfoFor(const Account& asker, const QUuid& room);
    /// Moves gems from the pool into an account. Not saved yet.
    void Pay(Preparation& preparation, int userId, qint64 gems);
    /// The first of so many numbers for awards.
    int NumberAwards(qsizetype count) { return std::exchange(m_books.nextAward, m_books.nextAward + int(count)); }

private:
    using Answer = CompetitionDesk::Answer;
    using Step = Answer (PrizeLedger::*)(Account& sender, Preparation&, const LobbyRequest&);

    struct Books {
        QList<Preparation> preparations;
        int nextAward = 1000;

        RECORD(preparations, nextAward)
    };

    void ServeCreation();
    void ServeRoom();

    Answer Prepare(const Account& sender, const LobbyRequest& request);
    Answer Create(Account& sender, Preparation& preparation, const LobbyRequest& request);
    Answer Cancel(Account& sender, Preparation& preparation, const LobbyRequest& request);
    Answer QuoteEdit(Preparation& preparation, const LobbyRequest& request);
    Answer CommitEdit(Account& sender, Preparation& preparation, const LobbyRequest& request);
    /// The first answer to a request that moves gems is kept, and a repeated one gets it again.
    Answer Once(Step step, Account& sender, Preparation& preparation, const LobbyRequest& request);

    Preparation* FindOwn(const Account& sender, const QUuid& id);
    bool MayEdit(const Account& asker, const Preparation& preparation) const;
    bool IsOpenForChanges(const Preparation& preparation) const;
    /// The room has gone.
    void BeginRefund(Preparation& preparation);
    void Refund(Preparation& preparation);

    Services& m_services;
    GameServers& m_games;
    Books m_books;
    Timer m_refunds;
};

} // namespace Dravelin::Local
