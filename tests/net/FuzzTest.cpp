// Seeded, so that a failure repeats. They earn their keep in the builds with sanitizers; DRAVELIN_FUZZ_ROUNDS makes
// them longer.

#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Room.h"
#include "tests/support/net/RoomTest.h"

#include <QRandomGenerator>

namespace Dravelin {
namespace {

int Rounds() {
    return std::max(3000, qEnvironmentVariableIntValue("DRAVELIN_FUZZ_ROUNDS"));
}

/// Makes messages that are nearly right, since only those get past the first check.
class Forger {
public:
    int Below(qsizetype limit) { return random.bounded(int(limit)); }

    QString Fields(char16_t separator) {
        static const QStringList values{
            "",
            "0",
            "1",
            "3",
            "16",
            "52",
            "100",
            "-1",
            "2147483647",
            "-2147483648",
            "9999999999999",
            "True",
            "false",
            "player",
            "guest #5",
            "echo",
            "null",
            "[]",
            "[0,1]",
            "[{}]",
            "{",
            "ش🙂",
            QString(QChar(0xD800)),
            QString(200, u'['),
            R"({"IdInRoom":2,"Username":"a"})",
            R"([{"IdInRoom":17,"Username":"player"},{"IdInRoom":17,"Username":"b"},{"IdInRoom":-4}])",
            RoomDefenation{.TcpPort = 1}.ToText()};
        QString fields;
        for (int count = Below(8) ? 1 + Below(2) : Below(26); count > 0; --count)
            fields += separator + values[Below(values.size())];
        return fields;
    }

    QString Command() { return GameCodes()[Below(GameCodes().size())].text + Fields(u'`'); }

    QString RoomText() {
        return Damage(Below(6) ? "~*!%" + (RoomCodes()[Below(RoomCodes().size())].text + Fields(u'^'))
                               : "~*!%gcm^" + Command());
    }

    QString Damage(QString text) {
        if (Below(8) == 0)
            text[Below(text.size())] = QChar(Below(Below(2) ? 128 : 0x10000));
        return Below(16) ? text : text.left(Below(text.size()));
    }

    QRandomGenerator random{2026};
};

using FuzzedLinks = RoomTest;

TEST_F(FuzzedLinks, TheMemberListStaysSoundWhateverTheServerSays) {
    LoadNetworkScene();
    room.OpenLobby();
    const RoomDetails target = room.OpenRoom({}).Record().ToDetails();
    Forger forger;
    for (int round = 0; round < Rounds(); ++round) {
        if (Network().LobbyState() == LinkState::Ended)
            Network().start();
        if (!Network().roomConnection || Network().roomConnection->terminalRoom.IsTerminal())
            Network().ConnectToRoom(GameType::CustomRoom, target);
        const QString message = forger.RoomText();
        Network().serverConnection->Do(message);
        Network().roomConnection->Do(message);

        QSet<int> seats;
        for (const RoomUser& member : Network().users + Network().gods) {
            ASSERT_TRUE(Seats::IsSeat(member.IdInRoom) && !seats.contains(member.IdInRoom)) << message.toStdString();
            seats.insert(member.IdInRoom);
        }
        if (round % 100 == 0)
            Frames();
    }
}

TEST_F(FuzzedLinks, ALocalRoomSurvivesWhateverItsOwnerSays) {
    LoadNetworkScene();
    Forger forger;
    for (int round = 0; round < Rounds() / 100; ++round) {
        room.SitDown({.isOwn = true});
        for (int count = 0; count < 100; ++count)
            Network().roomConnection->SendAsyncFrame(forger.RoomText());
        room.Settle();
        QSet<int> seats;
        for (const Local::Room::Member& member : room.Room().Members())
            seats.insert(member.user.IdInRoom);
        ASSERT_EQ(seats.size(), qsizetype(room.Room().Members().size()));
        Network().end();
        Games().RemoveRoom(room.Room());
    }
}

} // namespace
} // namespace Dravelin
