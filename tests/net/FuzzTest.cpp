// Seeded, so that a failure repeats. They earn their keep in the builds with sanitizers; DRAVELIN_FUZZ_ROUNDS makes
// them longer.

#include "protocol/rooms/RoomServerRecived.h"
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

TEST(Fuzz, TheFrameReaderGivesTheSameInEverySplit) {
    Forger forger;
    for (int round = 0; round < Rounds(); ++round) {
        QByteArray bytes;
        for (int count = 1 + forger.Below(4); count > 0; --count)
            bytes += ZFrame::ToFrame(forger.RoomText());
        for (int count = forger.Below(3); count > 0; --count)
            bytes[forger.Below(bytes.size())] = char(forger.Below(256));

        const auto read = [&](qsizetype step) {
            ZFrame frames(4096);
            QList<std::optional<QString>> texts;
            frames.OnPacketRecived = [&](QByteArrayView body) { texts.append(ZFrame::Decode(body)); };
            bool isFramed = true;
            for (qsizetype at = 0; at < bytes.size(); at += step)
                isFramed = frames.FromFrame(bytes.mid(at, step));
            return std::pair(texts, isFramed);
        };
        ASSERT_TRUE(read(bytes.size()) == read(1 + forger.Below(40))) << round;
    }
}

TEST(Fuzz, WhatTheTranslatorsKnowTheyCanWriteAgain) {
    Forger forger;
    QStringList Params;
    for (int round = 0; round < Rounds(); ++round) {
        const QString message = forger.RoomText();
        if (const MessageType type = Message::TranslateMessage(message, Params); type != MessageType::Unknown)
            ASSERT_EQ(Message::Create(type, Params), message.contains(u'^') ? message : message + u'^');
        ASSERT_LE(Message::ForLog(message).size(), 2000);

        const QString command = forger.Damage(forger.Command()).remove(u'^');
        if (const MessageGameType type = MessageGame::TranslateMessage(command, Params);
            type != MessageGameType::Unknown)
            ASSERT_EQ(MessageGame::Create(type, Params), command);

        const QString offer = forger.Damage(RoomServerRecived{.Port = 1}.ToMessage());
        if (const auto parsed = MatchGrammar().Parse(offer, Sender::Server);
            parsed.type == MatchMessageType::JoinToRoom)
            RoomServerRecived::From(parsed);
        RoomDefenation::Parse(forger.Damage(RoomDefenation{.TcpPort = 1}.ToText()));
    }
}

using FuzzedLinks = RoomTest;

TEST_F(FuzzedLinks, TheMemberListStaysSoundWhateverTheServerSays) {
    LoadNetworkScene();
    room.OpenLobby();
    const RoomDetails target = room.OpenRoom({}).Record().ToDetails();
    Forger forger;
    for (int round = 0; round < Rounds(); ++round) {
        if (!Network().roomConnection || Network().roomConnection->terminalRoom.IsTerminal())
            Network().ConnectToRoom(GameType::CustomRoom, target);
        if (Network().LobbyState() == LinkState::Ended)
            Network().start();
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
        servers->Games().RemoveRoom(room.Room());
    }
}

} // namespace
} // namespace Dravelin
