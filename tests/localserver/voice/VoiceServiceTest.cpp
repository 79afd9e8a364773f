#include "localserver/voice/VoiceService.h"

#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Room.h"
#include "localserver/service/Services.h"
#include "protocol/AccessType.h"
#include "tests/support/core/CoreTest.h"
#include "tests/support/guest/Guest.h"
#include "tests/voice/VoiceSamples.h"
#include "voice/capture/SharedVoicePacketizer.h"
#include "voice/link/SharedVoiceTransport.h"
#include "voice/wire/SharedVoiceReplies.h"

#include <QMessageAuthenticationCode>

#include <numeric>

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
    VoiceServiceTest() { Befall({}); }

    /// From then on. A machine that stands still for a second loses no word.
    void Befall(RelayFaults faults) {
        faults.oldestSpeech = std::chrono::minutes(1);
        servers.Get<VoiceService>().faults = faults;
    }

    /// Somebody at the room's link, with the client's own voice transport.
    struct Person {
        std::unique_ptr<Guest> guest;
        int id = Seats::None;
        SharedVoiceSession session;
        std::unique_ptr<SharedVoiceTransport> transport;
    };

    Person SignIn(const QString& name, int accessType = AccessType::Ordinary) { return SignIn(name, accessType, room); }
    Person SignIn(const QString& name, int accessType, const Room& at) {
        AccountStore& accounts = servers.Accounts();
        Account* account = accounts.ByUsername(name);
        if (!account)
            account = &accounts.Create(name, "secret", name);
        account->profile.AccType = accessType;
        Person person{std::make_unique<Guest>(*this, at.Port())};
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
    void Send(Person& person, const char* words) {
        const quint64 sent = person.transport->Snapshot().SentAudio;
        ASSERT_TRUE(person.transport->TrySendAudio(Payload(person.id, {words}), 1, Time::Steady()));
        ASSERT_TRUE(WaitFor([&] { return person.transport->Snapshot().SentAudio > sent; }));
    }
    /// Returns once the relay has dealt with the words.
    void Say(Person& person, const char* words) {
        Send(person, words);
        person.transport->RequestRegistration();
        ASSERT_TRUE(WaitFor([&] { return person.transport->IsRegistered(); }));
    }
    /// What the listener hears up to these words.
    QStringList Hear(Person& listener, const QString& last) {
        QStringList heard;
        // Longer than any delay, and than an arrival is held back; then the clock waits for a busy machine.
        double end = 0;
        std::optional<quint64> arrived;
        EXPECT_TRUE(WaitFor([&] {
            const quint64 accepted = listener.transport->Snapshot().AcceptedAudio;
            if (std::exchange(arrived, accepted) != accepted)
                end = Time::Real() + 0.2;
            if (Time::Real() < end)
                Advance(0.02);
            listener.transport->DrainReceived(64, [&](const SharedVoiceReceivedFrame& frame) {
                heard += QString("%1:%2").arg(frame.SpeakerSeat).arg(QString::fromUtf8(frame.Payload.sliced(6)));
            });
            return heard.contains(last);
        })) << last.toStdString();
        return heard;
    }

    Servers servers;
    Room& room =
        servers.Get<GameServers>().OpenRoom({.record = {.name = "room", .MaxUser = 10, .CreatorUsername = "first"}});
};

TEST_F(VoiceServiceTest, TellsHowTheRoomTalksBeforeTheLogin) {
    struct Case {
        bool hasOlderVoice;
        bool isStrict;
        QString mode;
    };
    // A server that is merely old says nothing.
    for (const auto& [hasOlderVoice, isStrict, mode] : {Case{false, false, "SharedPorts"},
                                                        {false, true, "SharedPorts"},
                                                        {true, false, "PerStream"},
                                                        {true, true, ""}}) {
        servers.Get<GameServers>().isStrict = isStrict;
        Guest guest(*this, servers.Get<GameServers>().OpenRoom({.hasOlderVoice = hasOlderVoice}).Port());
        guest.Say("vcp^2");
        guest.Say("ath^nobody^^device^100");
        const QString answer = guest.Hear("are^").first();
        const auto reply = ParseRecord<VoiceCapabilityReply>(answer.section("vcp^", 1));
        EXPECT_EQ(reply.value_or(VoiceCapabilityReply()).mode, mode);
    }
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

TEST_F(VoiceServiceTest, NothingIsPassedOnWithoutTheRightOrTheSession) {
    Person first = Enter("first");
    Person second = Enter("second");
    Person third = Enter("third");
    first.guest->Say("mcd^1");
    third.guest->Hear("mcd^1");
    Say(second, "muted");
    first.guest->Say("mca^1");
    third.guest->Hear("mca^1");
    Say(second, "free");
    EXPECT_THAT(Hear(third, "1:free"), ElementsAre("1:free"));

    // A move ends the session, and a new one the last.
    first.guest->Say("cse^1^5");
    second.guest->Hear("yni^5");
    Send(second, "from the old seat");
    EXPECT_EQ(AskForSession(first).session->sessionId.toInt(), third.session.sessionId.toInt() + 1);
    Send(first, "with the old session");
    second.id = 5;
    Talk(second);
    Say(second, "moved");
    EXPECT_THAT(Hear(third, "5:moved"), ElementsAre("5:moved"));
    EXPECT_GT(second.session.sessionId.toInt(), third.session.sessionId.toInt() + 1);
}

TEST_F(VoiceServiceTest, AMemberWhoComesBackHearsWhetherTheRightHolds) {
    Person first = Enter("first");
    const auto comeBack = [&] {
        Person second = Enter("second");
        second.guest->HangUp();
        first.guest->Hear("dcn^");
        second = SignIn("second");
        second.guest->Say(QString("jtr^%1^^{}").arg(room.Record().id));
        return second.guest->Hear("mc").last();
    };
    EXPECT_EQ(comeBack(), "mca^1");
    first.guest->Say("mcd^1");
    first.guest->Hear("mcd^1");
    EXPECT_EQ(comeBack(), "mcd^1");
}

TEST_F(VoiceServiceTest, AnAdministratorListensWithoutAPlace) {
    Person speaker = Enter("speaker");
    Person administrator = SignIn("administrator", AccessType::GameManager);
    const auto ask = [](Person& person, const QString& request) {
        person.guest->Say("lt2^" + request);
        return person.guest->Hear("lr2^").last().split('^');
    };
    EXPECT_EQ(AskForSession(administrator).status, "no-membership");
    EXPECT_EQ(ask(speaker, "a^True")[2], "-1");
    const QStringList grant = ask(administrator, "b^True");
    EXPECT_THAT(grant.mid(0, 3), ElementsAre("lr2", "b", "1"));
    EXPECT_EQ(grant[4].size(), 64);
    EXPECT_EQ(ask(administrator, "b^True"), grant) << "a renewal";

    Talk(administrator);
    EXPECT_FALSE(administrator.session.canTransmit);
    EXPECT_EQ(administrator.session.seat, grant[3].toInt());
    room.Confine(QSet<int>{});
    Say(speaker, "in private");
    EXPECT_THAT(Hear(administrator, "0:in private"), ElementsAre("0:in private"));

    // With another kind of listening, and without renewal, the session is over.
    ask(administrator, "c^True^public");
    Say(speaker, "still in private");
    Talk(administrator);
    Say(speaker, "and again");
    room.Confine({});
    Say(speaker, "in public");
    EXPECT_THAT(Hear(administrator, "0:in public"), ElementsAre("0:in public"));
    Advance(26, 0.5);
    EXPECT_EQ(AskForSession(administrator).status, "no-membership");
    EXPECT_EQ(ask(administrator, "c^False")[2], "0");
}

TEST_F(VoiceServiceTest, ItsFaultsAreThoseThatATestAsksFor) {
    Person speaker = Enter("speaker");
    Person listener = Enter("listener");
    const auto received = [&] { return listener.transport->Snapshot().ReceivedDatagrams; };
    const auto send = [&](const QList<const char*>& words, quint64 datagrams) {
        const quint64 before = received();
        for (const char* word : words)
            Send(speaker, word);
        EXPECT_TRUE(WaitFor([&] { return received() >= before + datagrams; }));
    };
    Befall({.duplicates = 1});
    send({"twice"}, 2);
    EXPECT_THAT(Hear(listener, "0:twice"), ElementsAre("0:twice"));
    Befall({.reordering = 1});
    send({"one", "two"}, 2);
    EXPECT_THAT(Hear(listener, "0:two"), ElementsAre("0:one", "0:two"));
    EXPECT_EQ(listener.transport->Snapshot().ReplayDrops, 1u) << "of the duplicate alone";

    Befall({.delaySeconds = 0.1});
    const double sent = Time::Real();
    Send(speaker, "late");
    EXPECT_THAT(Hear(listener, "0:late"), ElementsAre("0:late"));
    EXPECT_GE(Time::Real(), sent + 0.1);

    for (const RelayFaults& outage : {RelayFaults{.loss = 1}, RelayFaults{.isSilent = true}}) {
        const auto areRegistered = [&](bool expected) {
            return speaker.transport->IsRegistered() == expected && listener.transport->IsRegistered() == expected;
        };
        Befall(outage);
        ASSERT_TRUE(RunUntil([&] { return areRegistered(false); }));
        Befall({});
        ASSERT_TRUE(RunUntil([&] { return areRegistered(true); }));
        Say(speaker, "back");
        EXPECT_THAT(Hear(listener, "0:back"), ElementsAre("0:back"));
    }
}

TEST_F(VoiceServiceTest, ASimulatedMemberSpeaksAloud) {
    Person listener = Enter("listener");
    room.SeatSimulated();
    emit room.said(1, "بازی خوبی بود؛ موفق باشید.");
    EXPECT_EQ(listener.guest->Hear("mc").last(), "mco^1");

    SharedOpusDecoder decoder;
    std::array<float, SharedVoicePacketizer::FrameSamples> samples;
    double loudness = 0;
    int frames = 0;
    const auto hear = [&](const SharedVoiceReceivedFrame& packet) {
        QByteArrayView rest = SharedVoiceWire::FramesOf(packet.Payload);
        while (const auto frame = SharedVoiceWire::TakeFrame(rest)) {
            EXPECT_EQ(decoder.Decode(*frame, samples), samples.size());
            loudness += std::inner_product(samples.begin(), samples.end(), samples.begin(), 0.0) / samples.size();
            ++frames;
        }
    };
    for (quint64 packets = 1; packets <= 50; ++packets) {
        Advance(0.04);
        ASSERT_TRUE(WaitFor([&] { return listener.transport->Snapshot().AcceptedAudio >= packets; }));
        listener.transport->DrainReceived(64, hear);
    }
    EXPECT_NEAR(frames, 100, 4);
    EXPECT_GT(std::sqrt(loudness / frames), 0.03);
    Advance(2);
    EXPECT_EQ(listener.guest->Hear("mcc^").last(), "mcc^1");
}

TEST_F(VoiceServiceTest, TheOlderVoiceHasTwoPortsForEverySeat) {
    Room& older =
        servers.Get<GameServers>().OpenRoom({.record = {.name = "older", .MaxUser = 10}, .hasOlderVoice = true});
    const RoomDefenation record = older.Record();
    const auto enter = [&](const QString& name, int accessType = AccessType::Ordinary) {
        Person person = SignIn(name, accessType, older);
        EXPECT_EQ(AskForSession(person).status, "legacy");
        return person;
    };
    std::vector<Person> people;
    for (const char* name : {"first", "second"}) {
        people.push_back(enter(name));
        people.back().guest->Say(QString("jtr^%1^^{}").arg(record.id));
        people.back().guest->Hear("jra^");
    }
    Person administrator = enter("administrator", AccessType::GameManager);
    administrator.guest->Say("lt2^a^True");
    const QStringList grant = administrator.guest->Hear("lr2^").last().split('^');
    EXPECT_EQ(grant[5], "0,1,2,3,4,5,6,7,8,9,10,11,12,13,14,15,16,17");

    const UdpEndpoint speech{Localhost, quint16(record.UdpReciverPort)};
    const UdpEndpoint relay{Localhost, quint16(record.UdpSenderPort)};
    const auto hear = [&](UdpSocket& socket) {
        QByteArray heard;
        EXPECT_TRUE(WaitFor([&] {
            if (const auto received = socket.Receive()) {
                EXPECT_EQ(received->source, relay);
                heard = received->bytes.toByteArray();
            }
            return !heard.isEmpty();
        }));
        return heard;
    };
    const QByteArray registrations[] = {"cnn,    1", "cnn,   -1", ("cn2," + grant[3] + ',' + grant[4]).toLatin1()};
    UdpSocket ears[] = {UdpSocket(Localhost), UdpSocket(Localhost), UdpSocket(Localhost)};
    for (size_t index = 0; index < std::size(ears); ++index) {
        ears[index].Send("cnn,    7", relay);
        ears[index].Send("cn2,10000,guess", relay);
        ears[index].Send(registrations[index], relay);
        EXPECT_EQ(hear(ears[index]), "cno");
    }

    UdpSocket mouth(Localhost);
    const QByteArray words = QByteArray::fromHex("0000 0200 0200 6869 0100 21");
    mouth.Send("cno", speech);
    mouth.Send(words.chopped(1), speech);
    mouth.Send(QByteArray(words).replace(0, 1, "\1"), speech);
    mouth.Send(words, speech);
    for (UdpSocket& ear : ears)
        EXPECT_EQ(hear(ear), words);
    older.LetSpeak(0, false);
    mouth.Send(words, speech);
    ears[0].Send(registrations[0], relay);
    EXPECT_EQ(hear(ears[0]), "cno");
}

/// The ids of those who hear the speaker.
QString Ears(Room& room, int speaker) {
    QStringList ears;
    for (const int id : {0, 1, 2, 3, 16, 100}) {
        if (room.IsHeard(speaker, {id}))
            ears += QString::number(id);
    }
    return ears.join(' ');
}

TEST_F(VoiceServiceTest, TheRoomDecidesWhoSpeaksAndWhoHears) {
    const Person owner = Enter("first");
    const auto say = [&](const char* request) {
        owner.guest->Say(request);
        owner.guest->Hear(request);
    };
    for (const int seat : {1, 2, 16})
        room.SeatSimulated({.IdInRoom = seat, .Username = QString::number(seat)});
    EXPECT_EQ(Ears(room, 1), "0 2 3 16 100");
    EXPECT_EQ(Ears(room, 3), "") << "nobody sits there";
    EXPECT_EQ(Ears(room, 100), "") << "a viewer";
    say("lkm^True");
    EXPECT_EQ(Ears(room, 1), "");
    EXPECT_EQ(Ears(room, 0), "1 2 3 16 100") << "the owner";
    EXPECT_EQ(Ears(room, 16), "0 1 2 3 100") << "a moderator";
    say("avg^1");
    say("avg^2");
    say("evg^");
    say("lkm^False");
    EXPECT_EQ(Ears(room, 1), "2");
    EXPECT_EQ(Ears(room, 0), "1 2 3 16 100") << "outside the group";
    say("dvg^");
    say("lkm^True");

    owner.guest->Say("mco^0");
    ASSERT_TRUE(room.StartGame([](Room&) { return std::make_unique<IdleGame>(); }));
    Advance(Room::LoadingSeconds + 0.1);
    owner.guest->Hear("mcc^0");
    EXPECT_EQ(Ears(room, 0) + Ears(room, 1), "") << "no player has the floor";
    EXPECT_EQ(Ears(room, 16), "0 1 2 3 100");
    room.LetSpeak(1, true);
    EXPECT_EQ(Ears(room, 1), "0 2 3 16 100");
    room.Confine(QSet{1, 2});
    EXPECT_EQ(Ears(room, 1), "2 16");
    EXPECT_TRUE(room.IsHeard(1, {10'000, true})) << "a full listener";
    room.FinishGame();
    EXPECT_EQ(Ears(room, 0), "1 2 3 16 100");
}

} // namespace
} // namespace Dravelin::Local
