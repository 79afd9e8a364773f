#pragma once

#include "localserver/rooms/Peer.h"
#include "protocol/rooms/LobbyWire.h"

#include <QPointer>

namespace Dravelin::Local {

struct Account;
class Room;
class Services;

/// Takes the requests about competitions that come over the lobby's and the rooms' links, and has the services that
/// serve an operation answer them.
class CompetitionDesk : public QObject {
public:
    struct Answer {
        QString code = "Ok";
        /// Null for a refusal.
        Json data;
    };
    using LobbyHandler = std::function<Answer(Account& asker, const LobbyRequest&)>;
    using RoomHandler = std::function<Answer(Room&, Peer& asker, const LobbyRequest&)>;

    /// A way to misbehave, for tests.
    struct Fault {
        enum class Kind { Dropped, Lost, Late, Answered };

        Kind kind;
        Answer answer;

        /// The request is not carried out, and gets no answer.
        static Fault Dropped() { return {Kind::Dropped, {}}; }
        /// The request is carried out without an answer.
        static Fault Lost() { return {Kind::Lost, {}}; }
        /// The request is carried out; its answer waits for `ReleaseLateAnswers`.
        static Fault Late() { return {Kind::Late, {}}; }
        /// This answer is given and the request is not carried out.
        static Fault Refused(const QString& code, Json data = {}) { return {Kind::Answered, {code, std::move(data)}}; }
    };

    explicit CompetitionDesk(Services& services);

    /// Without it the servers know nothing of competitions, and no request gets an answer.
    bool isOpen = true;
    /// What the lobby tells of itself.
    Json capabilities;

    /// Errors in a request's body leave the handler as a JsonError.
    void Serve(const QString& operation, LobbyHandler handler) { m_lobby[operation] = std::move(handler); }
    void ServeInRoom(const QString& operation, RoomHandler handler) { m_rooms[operation] = std::move(handler); }
    /// Tells everybody in the room without being asked.
    static void Tell(Room& room, const QString& operation, const Json& data);

    /// Spoils the next requests of that operation.
    void SetFault(const QString& operation, const Fault& fault, int times = 1);
    void ReleaseLateAnswers();
    /// How many requests of that operation have arrived, spoilt ones too.
    int CountOf(const QString& operation) const { return m_counts.value(operation); }

private:
    struct LateAnswer {
        QPointer<Peer> peer;
        QString message;
    };

    /// None when the operation is unknown there.
    using Carrier = std::function<std::optional<Answer>(const LobbyRequest&)>;

    void Receive(Peer& peer, const QString& encoded, const Carrier& carryOut);
    static Answer CarryOut(const LobbyRequest& request, const Carrier& carryOut);

    QHash<QString, LobbyHandler> m_lobby;
    QHash<QString, RoomHandler> m_rooms;
    QHash<QString, QList<Fault>> m_faults;
    QHash<QString, int> m_counts;
    QList<LateAnswer> m_lateAnswers;
};

} // namespace Dravelin::Local
