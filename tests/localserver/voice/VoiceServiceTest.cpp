#include "localserver/voice/VoiceService.h"

#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Room.h"
#include "localserver/service/Services.h"
#include "protocol/AccessType.h"
#include "tests/support/core/CoreTest.h"
#include "tests/support/guest/Guest.h"
#include "tests/voice/VoiceSamples.h"
#include "voice/link/SharedVoiceTransport.h"
#include "voice/wire/SharedVoiceReplies.h"

#include <QMessageAuthenticationCode>

namespace Dravelin::Local {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

const QHostAddress Localhost(FrameServer::Address);

struct Servers : Services {
    Servers() : Services({}) {
        Add<GameServers>();
        Add<VoiceService>();
    }
};

/// Does nothing by itself.
struct IdleGame : RoomGame {
    QMap<int, int> DealRoles() override { return {}; }
    void Begin() override {}
    void OnCommand(int, MessageGameType, const QStringList&) override {}
    void OnReturned(int) override {}
};

class VoiceServiceTest : public CoreTest {
public:
    /// Somebody at the room's link, with the client's own voice transport.
    struct Person {
        std::unique_ptr<Guest> guest;
        int id = Seats::None;
        SharedVoiceSession session;
        std::unique_ptr<SharedVoiceTransport> transport;
    };

    Person SignIn(const QString& name, int accessType = AccessType::Ordinary) {
        AccountStore& accounts = servers.Accounts();
        Account* account = accounts.ByUsername(name);
        if (!account)
            account = &accounts.Create(name, "secret", name);
        account->profile.AccType = accessType;
        Person person{std::make_unique<Guest>(*this, room.Port())};
        person.guest->Say("vcp^2");
        person.guest->Say("ath^" + name + '^' + accounts.IssueToken(*account) + "^device^100");
        person.guest->Hear("gau^");
        return person;
    }
    /// With `jtr` or `jav`.
    Person Enter(const QString& name, const QString& request = "jtr", int accessType = AccessType::Ordinary) {
        Person person = SignIn(name, accessType);
        person.guest->Say(QString("%1^%2^%3").arg(request).arg(room.Record().id).arg(request == "jtr" ? "^{}" : ""));
        person.id = LastField(person.guest->Hear(request == "jtr" ? "jra^" : "jvr^"));
        Talk(person);
        return person;
    }
    static int LastField(const QStringList& heard) { return heard.last().section('^', -1).toInt(); }

    VoiceSessionReply AskForSession(Person& person) {
        person.guest->Say("vcs^get");
        const QString answer = person.guest->Hear("vcs^").last();
        return ParseRecord<VoiceSessionReply>(answer.section('^', 1)).value_or(VoiceSessionReply());
    }
    /// Takes a session, and registers.
    void Talk(Person& person) {
        const VoiceSessionReply reply = AskForSession(person);
        ASSERT_TRUE(reply.session);
        person.session = *reply.session;
        person.transport = std::make_unique<SharedVoiceTransport>(*reply.session, Localhost);
        person.transport->Start();
        ASSERT_TRUE(WaitFor([&] { return person.transport->IsRegistered(); }));
    }
    /// Returns once the words are on their way.
    void Say(Person& person, const char* words) {
        const quint64 sent = person.transport->Snapshot().SentAudio;
        ASSERT_TRUE(person.transport->TrySendAudio(Payload(person.id, {words}), 1, Time::Steady()));
        ASSERT_TRUE(WaitFor([&] { return person.transport->Snapshot().SentAudio > sent; }));
    }
    /// What the listener hears up to these words.
    QStringList Hear(Person& listener, const QString& last) {
        QStringList heard;
        EXPECT_TRUE(WaitFor([&] {
            Advance(0.02);
            listener.transport->DrainReceived(64, [&](const SharedVoiceReceivedFrame& frame) {
                heard += QString("%1:%2").arg(frame.SpeakerSeat).arg(QString::fromUtf8(frame.Payload.sliced(6)));
            });
            return heard.contains(last);
        })) << last.toStdString();
        return heard;
    }

    Servers servers;
    Room& room = servers.Get<GameServers>().OpenRoom({.record = {.name = "room", .MaxUser = 10}});
};

TEST_F(VoiceServiceTest, TellsHowTheRoomTalksBeforeTheLogin) {
    Guest guest(*this, room.Port());
    guest.Say("vcp^2");
    const auto reply = ParseRecord<VoiceCapabilityReply>(guest.Hear("vcp^").last().section('^', 1));
    ASSERT_TRUE(reply);
    EXPECT_EQ(reply->mode, "SharedPorts");
    EXPECT_TRUE(reply->required && reply->supported && reply->orderedSessionIds && reply->microphoneCloseEcho);
}

TEST_F(VoiceServiceTest, EverybodyHearsWhoeverSpeaksOnASeat) {
    Person first = Enter("first");
    Person second = Enter("second");
    Person viewer = Enter("viewer", "jav");
    EXPECT_TRUE(first.session.canTransmit);
    EXPECT_FALSE(viewer.session.canTransmit);
    Say(first, "hello");
    Say(second, "there");
    EXPECT_THAT(Hear(first, "1:there"), ElementsAre("1:there"));
    EXPECT_THAT(Hear(second, "0:hello"), ElementsAre("0:hello"));
    EXPECT_THAT(Hear(viewer, "1:there"), ElementsAre("0:hello", "1:there"));
}

TEST_F(VoiceServiceTest, DatagramsAreReadAndWrittenAsTheyStandInTheFormat) {
    Person other = Enter("other");
    Person person = SignIn("person");
    person.guest->Say(QString("jtr^%1^^{}").arg(room.Record().id));
    person.guest->Hear("jra^1");
    const SharedVoiceSession session = *AskForSession(person).session;

    const auto number = [](auto value) {
        value = qToLittleEndian(value);
        return QByteArray(reinterpret_cast<const char*>(&value), sizeof value);
    };
    const QUuid epoch(session.roomEpoch);
    // Signed with that session's key; `sender` is another's in relayed speech.
    const auto datagram = [&](char kind, quint64 sequence, quint64 anchor = 0, qint64 offset = 0,
                              const QByteArray& payload = {}, const SharedVoiceSession* sender = nullptr) {
        const SharedVoiceSession& named = sender ? *sender : session;
        const QByteArray head = QByteArray("DRV2\2") + kind + QByteArray(2, '\0') + number(epoch.data1) +
                                number(epoch.data2) + number(epoch.data3) +
                                QByteArray(reinterpret_cast<const char*>(epoch.data4), 8) +
                                number(named.sessionId.toULongLong()) + number(qint32(named.seat)) + number(sequence) +
                                number(quint16(payload.size())) + number(quint16(payload.isEmpty() ? 0 : 1)) +
                                number(anchor) + number(offset);
        const QByteArray signature = QMessageAuthenticationCode::hash(
            head + payload, QByteArray::fromBase64(session.key.toLatin1()), QCryptographicHash::Sha256);
        return head + signature.first(16) + payload;
    };

    UdpSocket socket(Localhost);
    const UdpEndpoint relay{Localhost, quint16(session.port)};
    const auto hear = [&] {
        QByteArray heard;
        EXPECT_TRUE(WaitFor([&] {
            if (const auto received = socket.Receive())
                heard = received->bytes.toByteArray();
            return !heard.isEmpty();
        }));
        return heard;
    };
    socket.Send(datagram(1, 1), relay);
    EXPECT_EQ(hear(), datagram(2, 1));
    socket.Send(datagram(5, 2), relay);
    EXPECT_EQ(hear(), datagram(6, 2));

    Advance(0.05);
    const quint64 sequence = other.transport->Snapshot().SentControl + 1;
    Say(other, "hi");
    const QByteArray speech = QByteArray::fromHex("0000 0100 0200 6869");
    EXPECT_EQ(hear(), datagram(4, sequence, 2, 50'000, speech, &other.session));
    socket.Send(datagram(3, 3, 2, 0, QByteArray::fromHex("0100 0100 0200 796f")), relay);
    EXPECT_THAT(Hear(other, "1:yo"), ElementsAre("1:yo"));
}

} // namespace
} // namespace Dravelin::Local
