#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Room.h"
#include "tests/support/guest/Guest.h"
#include "tests/support/net/RoomTest.h"

namespace Dravelin {
namespace {

using testing::ElementsAre;

class LocalRoom : public RoomTest {
public:
    LocalRoom() { LoadNetworkScene(); }

    std::unique_ptr<Guest> Admit() {
        Local::AccountStore& accounts = servers->Accounts();
        Local::Account* account = accounts.ByUsername("sara");
        const QString token = accounts.IssueToken(account ? *account : accounts.Create("sara", "secret", "سارا"));
        auto guest = std::make_unique<Guest>(*this, room.Room().Port());
        guest->Say("ath^sara^" + token + "^device^100");
        guest->Hear("gau^");
        return guest;
    }

    QString JoinRequest() { return QString(R"(jtr^%1^^{"Username":"boss","AccType":5})").arg(room.Room().Record().id); }
};

TEST_F(LocalRoom, HearsNothingBeforeALoginAndBelievesNoClaim) {
    room.SitDown();
    Guest stranger(*this, room.Room().Port());
    stranger.Say(JoinRequest());
    stranger.Say("ath^player^guess^device^100");
    EXPECT_THAT(stranger.Hear("are^"), ElementsAre("are^-1^0"));

    const auto guest = Admit();
    guest->Say(JoinRequest());
    guest->Hear("gau^");
    for (const char* overreach : {"stm^3^in your name", "urr^player", "sgm^", "lkm^True", "mcc^3"}) {
        guest->Say(overreach);
        EXPECT_THAT(guest->Hear(""), ElementsAre("acb^")) << overreach;
    }
    room.Settle();
    EXPECT_EQ(Network().MemberAt(4)->Username, "sara");
    EXPECT_EQ(Network().MemberAt(4)->AccType, 0);
}

TEST_F(LocalRoom, ABanIsNoRevokedSignIn) {
    room.OpenRoom({});
    Local::Account& account = servers->Accounts().Create("banned", "secret", "محروم");
    account.profile.LastState =
        WriteRecord(UserStateDB{.state = UserStateDB::State::Block, .BlockTill = Time::UtcNow().addSecs(3600)});
    Guest guest(*this, room.Room().Port());
    guest.Say("ath^banned^" + servers->Accounts().IssueToken(account) + "^device^100");
    EXPECT_THAT(guest.Hear("are^"), ElementsAre("are^0^0"));
}

TEST_F(LocalRoom, AServiceTakesPartInEveryRoom) {
    QStringList seen;
    QObject service;
    QObject::connect(&Games(), &Local::GameServers::seating, &service,
                     [](const Local::Account&, RoomUser& user) { user.GroupName = "سیمرغ"; });
    QObject::connect(&Games(), &Local::GameServers::roomOpened, &service, [&](Local::Room& opened) {
        opened.AnswerHello(MessageType::VoiceTransportCapabilities, [](Local::Peer& peer, const RoomMessage&) {
            peer.Send(Message::CreateMessageVoiceTransportCapabilities());
            return true;
        });
        opened.Answer(MessageType::HandUp, [&](Local::Peer&, const RoomMessage& request) {
            seen += "hand " + request.Text(0);
            return request.Text(0) == "1";
        });
        QObject::connect(&opened, &Local::Room::told, &service, [&](int, const QString& command) { seen += command; });
        QObject::connect(&opened, &Local::Room::membersChanged, &service,
                         [&] { seen += QString("%1 seated").arg(opened.PlayerSeats().size()); });
    });
    room.SitDown({.simulated = 0});
    const QString token = servers->Accounts().IssueToken(servers->Accounts().Create("sara", "secret", "سارا"));
    Guest guest(*this, room.Room().Port());
    guest.Say("vcp^2");
    guest.Say("ath^sara^" + token + "^device^100");
    EXPECT_THAT(guest.Hear("are^"), ElementsAre("vcp^2", "are^1^0"));

    guest.Hear("gau^");
    guest.Say(JoinRequest());
    EXPECT_TRUE(guest.Hear("gau^").last().contains("سیمرغ"));
    seen.clear();
    guest.Say("hdu^1");
    guest.Say("hdu^0");
    EXPECT_THAT(guest.Hear(""), ElementsAre("acb^")) << "the room's own answer to what the service left";
    room.Room().TellAll("sel`0");
    guest.HangUp();
    ASSERT_TRUE(WaitFor([&] { return seen.size() == 4; }));
    EXPECT_THAT(seen, ElementsAre("hand 1", "hand 0", "sel`0", "2 seated"));
}

TEST_F(LocalRoom, TwoPeopleMeetAndTheOwnerKeepsOrder) {
    room.SitDown({.simulated = 0, .seats = 2, .isOwn = true});
    auto guest = Admit();
    guest->Say(JoinRequest());
    guest->Hear("gau^");
    Network().SendTextMessage("سلام");
    Network().SendMicState(true);
    EXPECT_THAT(guest->Hear("mco^"), ElementsAre("stm^0^سلام", "mco^0"));

    guest->Say("mcc^1^state");
    EXPECT_THAT(guest->Hear(""), ElementsAre("mcc^1^echo"));
    const auto isShownOpen = [] { return Network().MemberAt(1)->IsMicOpen; };
    guest->Say("mco^1");
    ASSERT_TRUE(WaitFor(isShownOpen));
    Network().SendToRoom(Message::CreateMessageMicClose(1));
    guest->Hear("mcc^1");
    guest->Say("mcc^1^state");
    EXPECT_TRUE(WaitFor(std::not_fn(isShownOpen))) << "the owner who closed it is told, too";
    guest->Hear("mcc^1^echo");
    Network().SendToRoom(Message::CreateMessageBlockSendTextMessage(1, true));
    guest->Hear("bsm^1^True");
    guest->Say("stm^1^still here");
    EXPECT_THAT(guest->Hear(""), ElementsAre("acb^"));

    Network().SendToRoom(Message::CreateMessageUserBanned("sara", 1));
    guest->Hear("sru^sara^1");
    guest = Admit();
    guest->Say(JoinRequest());
    EXPECT_TRUE(guest->Hear("")[0].contains("محروم"));
}

TEST_F(LocalRoom, ASimulatedPlayerFallsSilentWhenItsMicrophoneIsClosed) {
    room.SitDown({.simulated = 1, .isOwn = true});
    const auto isShownOpen = [] { return Network().MemberAt(0)->IsMicOpen; };
    emit room.Room().said(0, "من شهروندم، خیالتان راحت.");
    ASSERT_TRUE(WaitFor(isShownOpen));
    Network().SendToRoom(Message::CreateMessageMicClose(0));
    EXPECT_TRUE(WaitFor(std::not_fn(isShownOpen)));
}

TEST_F(LocalRoom, APrivateRoomsTalkIsHeardOnlyWithItsPassword) {
    room.SitDown({.simulated = 0, .isOwn = true, .password = "sesame"});
    const auto guest = Admit();
    Network().SendTextMessage("between us");
    Network().SendToRoom(Message::Create(MessageType::ModeratorMessage, "and this"));
    room.Settle();
    guest->Say(QString("jav^%1^sesame").arg(room.Room().Record().id));
    EXPECT_THAT(guest->Hear("jvr^"), ElementsAre("jvr^100"));

    Network().SendTextMessage("welcome");
    EXPECT_EQ(guest->Hear("stm^").last(), "stm^0^welcome");
}

TEST_F(LocalRoom, ASeatIsKeptForAWhileAndAFullRoomRefuses) {
    room.OpenRoom({.simulated = 1, .seats = 2});
    const auto guest = Admit();
    guest->Say(JoinRequest());
    guest->Hear("jra^1");
    guest->HangUp();
    room.Enter();
    const auto join = [&] {
        Network().JoinRoom(room.Room().Record().id, {});
        room.Settle();
        return Network().isJoined();
    };
    EXPECT_FALSE(join());
    EXPECT_TRUE(Shows("ظرفیت اتاق تکمیل است"));
    Advance(Local::Room::KeptSeatSeconds + 1, 0.25);
    EXPECT_TRUE(join());
}

TEST_F(LocalRoom, TheCrowdComesTalksAndGoesButLeavesRoom) {
    room.SitDown({.simulated = 0, .seats = 8, .isOwn = true});
    QSet<QString> seen;
    QObject::connect(Network().roomEvents, &RoomEvents::memberAdded, [&] { seen.insert("came"); });
    QObject::connect(Network().roomEvents, &RoomEvents::chatReceived, [&] { seen.insert("talked"); });
    QObject::connect(Network().roomEvents, &RoomEvents::liked, [&] { seen.insert("reacted"); });
    QObject::connect(Network().roomEvents, &RoomEvents::memberRemoved, [&] { seen.insert("went"); });
    room.Room().InviteCrowd();
    Advance(300, 0.25);
    room.Settle();
    EXPECT_EQ(seen.size(), 4);
    EXPECT_GE(room.Room().FreeSeatCount(), 2);
    EXPECT_EQ(Network().users.size(), room.Room().PlayerSeats().size());
}

TEST_F(LocalRoom, TheSimulationKeepsItsRoomsOpen) {
    Games().StartSimulation();
    room.OpenLobby();
    const qsizetype count = Network().rooms.size();
    ASSERT_GT(count, 3);
    Games().RemoveRoom(*Games().Rooms().first());
    Advance(11, 0.25);
    room.Settle();
    EXPECT_EQ(Network().rooms.size(), count);
}

} // namespace
} // namespace Dravelin
