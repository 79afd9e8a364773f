#include "account/CustomizationSessionCoordinator.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Room.h"
#include "net/profile/ClientProfileBridge.h"
#include "services/hub/ServiceHub.h"
#include "settings/Dal.h"
#include "settings/GameState.h"
#include "shell/UIManager.h"
#include "shell/audio/MusicPlayer.h"
#include "tests/support/net/RoomTest.h"

#include <thread>

namespace Dravelin {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

QStringList CodesOf(const QStringList& messages) {
    QStringList codes;
    for (const QString& message : messages)
        codes.append(message.section(u'^', 0, 0));
    return codes;
}

class RoomLink : public RoomTest {
public:
    RoomLink() { Start(); }

    void Start() {
        LoadNetworkScene("ServiceHub {} MorvaneService {}", "import Dravelin.Services");
        const auto note = [this](auto* events, auto signal, const char* name) {
            QObject::connect(events, signal, [this, name] { told.append(name); });
        };
        note(Network().roomEvents, &RoomEvents::lobbyEntered, "lobby");
        note(Network().roomEvents, &RoomEvents::left, "left");
        note(Network().roomEvents, &RoomEvents::liked, "like");
        note(Network().gameEvents, &GameEvents::gameStarted, "started");
        note(Network().gameEvents, &GameEvents::gameResumed, "resumed");
        QObject::connect(Network().gameEvents, &GameEvents::gameCommand,
                         [this](MessageGameType type, const QStringList& Params) {
                             told.append(MessageGame::Create(type, Params));
                         });
        QObject::connect(Network().roomEvents, &RoomEvents::memberLinkChanged, [this](int seat, bool isDown) {
            told.append(QString(isDown ? "down %1" : "up %1").arg(seat));
        });
    }

    static bool IsLoading() { return UIManager::instance->GetLoaderVisible(); }

    void ExpectNoReconnect() {
        room.Settle();
        int attempts = 0;
        QObject scope;
        QObject::connect(&room.Room(), &Local::FrameServer::peerOpened, &scope, [&] { ++attempts; });
        EXPECT_FALSE(RunUntil([&] { return attempts > 0; }, 3));
        EXPECT_FALSE(Network().roomConnection);
        EXPECT_FALSE(IsLoading());
    }

    QStringList told;
};

TEST_F(RoomLink, SaysHelloSignsInAndOnlyThenAnythingElse) {
    room.SignIn();
    Network().ConnectToRoom(GameType::CustomRoom, room.OpenRoom({}).Record().ToDetails());
    EXPECT_TRUE(IsLoading());
    Network().roomConnection->SendAsyncFrame(Message::CreateMessageLike(0));

    const QStringList sent = room.TakeSent();
    ASSERT_THAT(CodesOf(sent), ElementsAre("vcp", "rmcap", "ath", "cps"));
    EXPECT_EQ(sent[2], QString("ath^player^%1^%2^%3")
                           .arg(Dal::GetTokenDB(), phone->Identifier())
                           .arg(GameState::instance->BuildVersion()));
    EXPECT_THAT(told, ElementsAre("lobby"));
    EXPECT_EQ(Network().users.size(), 3);
    EXPECT_FALSE(IsLoading());
}

TEST_F(RoomLink, AWrongPasswordLeavesThePlayerInTheLobbyToTryAgain) {
    const int id = room.OpenRoom({.password = "باز شو"}).Record().id;
    room.Enter();
    Network().JoinRoom(id, "wrong");
    room.Settle();
    EXPECT_TRUE(Shows("رمز اتاق اشتباه است!"));
    EXPECT_FALSE(IsLoading());

    room.TakeSent();
    Network().JoinRoom(id, "a^b");
    EXPECT_THAT(room.TakeSent(), IsEmpty());

    Network().JoinRoom(id, "باز شو");
    room.Settle();
    EXPECT_EQ(Network().MyIdInRoom(), 3);
    EXPECT_EQ(Dal::GetLastGameInfo()->roomDetail, Network().roomConnection->roomDetail);
}

TEST_F(RoomLink, WithoutClientProfilesTheJoinWaitsForTheOwnAppearance) {
    Games().hasClientProfiles = false;
    bool isKnown = false;
    Network().roomSelfAppearance = [&](RoomUser& self) {
        self.AvatarIndex = 41;
        return isKnown;
    };
    const int id = room.OpenRoom({}).Record().id;
    room.Enter();
    Network().JoinRoom(id, {});
    EXPECT_TRUE(Shows("هنوز آماده نیست"));

    isKnown = true;
    Network().JoinRoom(id, {});
    room.Settle();
    EXPECT_EQ(Network().MemberAt(3)->AvatarIndex, 41);
    EXPECT_FALSE(Network().MemberAt(3)->ClientProfile);
}

TEST_F(RoomLink, AProfileStaysTheSameObjectUntilItChanges) {
    const int seat = room.SitDown();
    const auto mine = Network().MemberAt(seat)->ClientProfile;
    const auto other = Network().MemberAt(0)->ClientProfile;
    ASSERT_TRUE(mine && other);

    servers->Accounts().Ready().profile.ClanId = 7;
    ClientProfileBridge::NotifyClanSnapshot(7);
    EXPECT_FALSE(ClientProfileBridge::IsClanChangePending());
    const LoginData& account = *GameState::instance->CashUserData;
    ServiceHub::Instance->Customization()->BeginSession("realm", account.ID, account.Token);
    ClientProfileBridge::NotifyClanSnapshot(7);
    EXPECT_TRUE(ClientProfileBridge::IsClanChangePending());
    room.Settle();
    EXPECT_FALSE(ClientProfileBridge::IsClanChangePending());
    EXPECT_EQ(Network().MemberAt(seat)->ClientProfile->ClanId, 7);
    EXPECT_EQ(Network().MemberAt(0)->ClientProfile, other);
}

TEST_F(RoomLink, FollowsMembersThroughMovesAndDepartures) {
    const int seat = room.SitDown({.isOwn = true});
    const QString first = Network().MemberAt(0)->Username;
    const QString second = Network().MemberAt(1)->Username;

    Network().SendToRoom(Message::CreateMessageChangeSeat(seat, 0));
    Network().SendToRoom(Message::CreateMessageSetAsGod(second, {}));
    room.Settle();
    EXPECT_EQ(Network().MyIdInRoom(), 0);
    EXPECT_EQ(Network().MemberAt(seat)->Username, first);
    ASSERT_EQ(Network().gods.size(), 1);
    EXPECT_EQ(Network().gods[0].Username, second);

    told.clear();
    room.Push({"dcn^" + first, "uar^" + ToWireJson(*Network().MemberAt(seat))});
    EXPECT_THAT(told, ElementsAre("down 3", "up 3"));

    Network().SendToRoom(Message::CreateMessageUserBanned(first, 1));
    Network().SendToRoom(Message::CreateMessageUnjoin("player"));
    room.Settle();
    EXPECT_EQ(Network().users.size(), 1);
    EXPECT_FALSE(Network().isJoined());
    EXPECT_TRUE(Network().IsRoomLinkUp());
}

TEST_F(RoomLink, ChatLosesItsSeparatorsAndRefusesForbiddenWords) {
    room.SitDown();
    EXPECT_TRUE(Network().SendTextMessage(" a^b|c~*~*!%!% علي "));
    EXPECT_FALSE(Network().SendTextMessage("^|"));
    EXPECT_FALSE(Network().SendTextMessage("you IDI^OTS"));
    EXPECT_FALSE(Network().SendTextMessage("عوضي"));
    EXPECT_TRUE(Shows("توهین و عبارت"));
    EXPECT_THAT(room.TakeSent(), ElementsAre("stm^3^abc علی"));
}

TEST_F(RoomLink, WhoeverIsMovedToASeatWhoseChatWasBlockedMayWrite) {
    room.SitDown();
    room.Push({"bsm^3^True", "bsm^5^True"});
    EXPECT_FALSE(Network().SendTextMessage("سلام"));
    room.Push("yni^5");
    EXPECT_TRUE(Network().SendTextMessage("سلام"));
}

TEST_F(RoomLink, PingsEveryFiveSecondsWhileJoined) {
    room.OpenRoom({});
    room.Enter();
    const auto framesIn = [&](double seconds) {
        const qint64 before = Network().roomConnection->FrameCounts().sent;
        Advance(seconds);
        return Network().roomConnection->FrameCounts().sent - before;
    };
    EXPECT_EQ(framesIn(6), 0);
    Network().JoinRoom(room.Room().Record().id, {});
    room.Settle();
    EXPECT_EQ(framesIn(11), 3) << "two pings, and a question to the silent room";
}

TEST_F(RoomLink, EverythingTakesEffectInTheOrderOfArrival) {
    room.SitDown();
    told.clear();
    room.Push({"lik^0", "uri^4", "gst^[0,4]", "gcm^stt`1", "gcm^sel`2", "lik^1", "gcm^stt`2"});
    EXPECT_THAT(told, ElementsAre("like", "started", "stt`1", "sel`2", "like", "stt`2"));
}

TEST_F(RoomLink, ABadMessageCostsOnlyItself) {
    room.SitDown();
    const QList<RoomUser> before = Network().users;
    const qint64 epoch = Network().roomConnection->InteractionConnectionEpoch;
    QObject::connect(Network().roomEvents, &RoomEvents::handRaised,
                     [] { throw std::runtime_error("a screen failed"); });
    told.clear();

    Local::Peer& peer = *room.Room().Peers().first();
    for (const QByteArray body : {"~*!%stm^0^\xffz", "~*!%stm^0^\xd8"}) {
        peer.SendBytes(char(body.size()) + QByteArray(3, 0) + body);
        ++peer.framesSent;
    }
    room.Push({"xyz^1", "lik^", "lik^x^2", "lik^-1", "lik^99999999999", "jra^53", "gau^[{", "gau^7", "uar^{}",
               R"(uar^{"IdInRoom":100,"Username":"x"})", "gst^null", "gcm^zzz`1", "cps^AAAA", "lkm^maybe",
               "ath^a^b^c^d", "cnn^", "hdu^0", "lik^2"});

    EXPECT_THAT(told, ElementsAre("like"));
    EXPECT_EQ(Network().users, before);
    EXPECT_EQ(Network().roomConnection->InteractionConnectionEpoch, epoch);
    EXPECT_TRUE(Logged("Dropped message 18"));
}

TEST_F(RoomLink, NoNameIsLongerThanAnyTableCanShow) {
    room.SitDown();
    const QString name = QString("😀").repeated(8000);
    const RoomUser member{.IdInRoom = 5, .Username = "x", .DisplayName = name, .GroupName = name};
    for (const QString& message : {"gau^" + WriteRecord(QList{member}), "uar^" + WriteRecord(member)}) {
        room.Push(message);
        EXPECT_EQ(Network().MemberAt(5)->DisplayName, name.left(60) + "…");
        EXPECT_EQ(Network().MemberAt(5)->GroupName, name.left(60) + "…");
    }
}

TEST_F(RoomLink, CutAtAnyByteItComesBackAndJoinsAgain) {
    const int seat = room.SitDown({.simulated = 0, .password = "key"});
    std::optional<qint64> cut;
    QObject::connect(&room.Room(), &Local::FrameServer::peerOpened, [&](Local::Peer& peer) {
        if (cut)
            peer.CutAfter(*std::exchange(cut, std::nullopt));
    });
    // Every byte of greeting and login, then through the member list, the profiles and the answer to the join.
    for (qint64 bytes = 0; bytes < 900; bytes += bytes < 40 ? 1 : 43) {
        SCOPED_TRACE(bytes);
        cut = bytes;
        room.Cut();
        ASSERT_TRUE(RunUntil([&] { return !cut && Network().IsRoomLinkUp(); }));
        room.Settle();
        room.Reconnect();
        ASSERT_EQ(Network().MyIdInRoom(), seat);
        ASSERT_TRUE(room.Room().MemberAt(seat)->peer);
    }
    EXPECT_THAT(told, ElementsAre("lobby"));
}

TEST_F(RoomLink, NothingQueuedForTheOldConnectionRunsOnTheNew) {
    room.SitDown();
    told.clear();
    Network().roomConnection->EnqueueClientAction([&] { told.append("stale"); });
    QObject::connect(Network().roomEvents, &RoomEvents::liked, [] { Network().roomConnection->Disconnect(); });
    Network().roomConnection->Do(u"~*!%lik^0");
    room.Reconnect();
    Network().roomConnection->EnqueueClientAction([&] { told.append("fresh"); });
    Frames();
    EXPECT_THAT(told, ElementsAre("like", "fresh"));
}

TEST_F(RoomLink, ARefusedLoginDoesNotReconnect) {
    room.SignIn();
    Dal::SetTokenDB("stolen");
    room.OpenRoom({});
    room.Enter();
    EXPECT_TRUE(Shows("ورود شما را نپذیرفت"));
    EXPECT_TRUE(Logged("cannot be used: It refuses the sign-in."));
    ExpectNoReconnect();
}

TEST_F(RoomLink, ARemovedPlayerDoesNotReconnect) {
    room.SitDown();
    room.StartGame();
    told.clear();
    room.Room().Remove("PLAYER");
    ExpectNoReconnect();
    EXPECT_THAT(told, ElementsAre("left"));
    EXPECT_FALSE(Dal::GetBackToGameActivated());
    EXPECT_THAT(Network().users, IsEmpty());
}

TEST_F(RoomLink, OnlyTheRemovalOfItsOwnRoomEndsIt) {
    room.SitDown();
    Network().roomConnection->removalNotice = "لغو شد";
    room.StartGame();
    room.Push({"rrd^" + GuidText(QUuid::createUuid()), "rrd^nonsense"});
    EXPECT_TRUE(Network().IsRoomLinkUp());
    room.Push("rrd^" + GuidText(room.Room().Record().roomIdentity));
    EXPECT_TRUE(Shows("این اتاق حذف شد!")) << "The game was not cancelled before it began.";
    ExpectNoReconnect();
}

TEST_F(RoomLink, ARoomThatIsGoneFromItsAddressAndFromTheLobbyEnds) {
    room.OpenLobby();
    room.SitDown();
    room.StartGame();
    room.Room().Stop();
    EXPECT_FALSE(RunUntil([&] { return !Network().roomConnection; }, 20)) << "the lobby still has it";
    Games().RemoveRoom(room.Room());
    EXPECT_TRUE(RunUntil([&] { return !Network().roomConnection; }));
    EXPECT_TRUE(Shows("این اتاق حذف شد!"));
    EXPECT_FALSE(Dal::GetBackToGameActivated());
}

TEST_F(RoomLink, NoLoaderStaysUp) {
    room.SignIn();
    const RoomDetails closed = room.OpenRoom({}).Record().ToDetails();
    room.Room().Stop();
    Network().ConnectToRoom(GameType::CustomRoom, closed);
    ASSERT_TRUE(WaitFor([] { return !Network().roomConnection; }));
    EXPECT_FALSE(IsLoading());

    room.OpenRoom({}).intercept = [](auto&, auto&) { return true; };
    Network().ConnectToRoom(GameType::CustomRoom, room.Room().Record().ToDetails());
    ASSERT_TRUE(WaitFor([] { return Network().roomConnection->isConnected; }));
    Advance(Deadline::Seconds + 1, 0.25);
    EXPECT_FALSE(Network().roomConnection);
    EXPECT_FALSE(IsLoading());

    room.OpenRoom({});
    room.Enter();
    room.roomAnswers = false;
    Network().JoinRoom(room.Room().Record().id, {});
    EXPECT_TRUE(IsLoading());
    Advance(Deadline::Seconds + 1, 0.25);
    EXPECT_TRUE(Shows("پاسخی از سرور نرسید"));
    EXPECT_FALSE(IsLoading());
}

TEST_F(RoomLink, ADropInAGameBringsTheSnapshotAndNoSecondStart) {
    room.SitDown();
    room.StartGame();
    room.commandsOnReturn = {"csp`2`1`1`-1`[]`[]`2"};
    room.Cut();
    told.clear();
    EXPECT_FALSE(Network().SendGameCommand(MessageGame::CreateMessageSkip(3)));
    room.Reconnect();
    EXPECT_EQ(told, room.commandsOnReturn);
    EXPECT_THAT(room.TakeCommands(), IsEmpty());
}

TEST_F(RoomLink, TheMusicOfAGameEndsWhenTheRoomsNextOneIsAboutToBegin) {
    room.SitDown();
    room.StartGame();
    Network().phase = Phase::Resault;
    constexpr int finale = 6;
    MusicPlayer::instance->SetState(finale);
    Frames();
    EXPECT_EQ(MusicPlayer::instance->state, finale);
    room.Push("gsl^");
    EXPECT_EQ(MusicPlayer::instance->state, MusicPlayer::Silence);
}

TEST_F(RoomLink, AStartMissedDuringADropIsMadeUp) {
    room.SitDown();
    room.Cut();
    room.StartGame(4);
    room.Reconnect();
    EXPECT_EQ(Network().phase, Phase::Game);
    EXPECT_EQ(Network().RoleIndex, 4);
}

TEST_F(RoomLink, AClientStartedAgainComesBackToItsGameUntilThatIsOver) {
    const int seat = room.SitDown({.password = "key"});
    room.Push("csn^" + QString::number(GameMode::Bazpors));
    room.StartGame(4, {8, 2});
    room.commandsOnReturn = {"csp`2`1`1`-1`[]`[]`2"};
    const auto comeBack = [&] {
        Restart();
        Start();
        room.SignIn();
        told.clear();
        ASSERT_TRUE(Dal::GetBackToGameActivated());
        Network().BackToLastGame();
        room.Settle();
    };

    comeBack();
    EXPECT_THAT(told, ElementsAre("resumed", room.commandsOnReturn[0]));
    EXPECT_EQ(Network().MyIdInRoom(), seat);
    EXPECT_EQ(Network().RoleIndex, 4);
    EXPECT_THAT(Network().rolesInGame, ElementsAre(0, 2, 4, 8));
    EXPECT_EQ(Network().gameMode, GameMode::Bazpors);
    EXPECT_FALSE(IsLoading());

    room.roomAnswers = false;
    comeBack();
    room.Push("jra^" + QString::number(seat));
    EXPECT_THAT(told, ElementsAre("resumed")) << "without a second member list";
    comeBack();
    room.Push("jrf^بازی به اتمام رسیده است!");
    EXPECT_FALSE(Dal::GetBackToGameActivated());
    ExpectNoReconnect();
}

TEST_F(RoomLink, AGameThatCannotBeReachedIsOfferedAgainUntilTheBackendSaysThatItIsOver) {
    room.SitDown();
    room.StartGame();
    Restart();
    Start();
    room.SignIn();
    QQuickItem offer(stage->Scene());
    UIManager::instance->panelBackToGame = &offer;
    room.Room().Stop();
    Network().BackToLastGame();
    EXPECT_FALSE(offer.isVisible());
    ASSERT_TRUE(WaitFor([] { return !Network().roomConnection; }));
    EXPECT_TRUE(offer.isVisible());

    Games().RemoveRoom(room.Room());
    Network().BackToLastGame();
    EXPECT_TRUE(RunUntil([] { return !Dal::GetBackToGameActivated(); }));
    EXPECT_FALSE(offer.isVisible());
    EXPECT_TRUE(Shows("بازی به اتمام رسیده است!"));
}

TEST_F(RoomLink, AViewerGetsAnIdAndTheRunningGame) {
    room.SignIn();
    room.OpenRoom({.password = "key"});
    room.StartGame();
    room.commandsOnReturn = {"csp`1`2`1`0`[]`[]`1"};
    Network().WatchGame(room.Room().Record().ToDetails());
    room.Settle();
    EXPECT_THAT(told, ElementsAre("resumed", room.commandsOnReturn[0]));
    EXPECT_TRUE(Network().ViewGameMode);
    EXPECT_EQ(Network().roomConnection->MyViewerId, 100);
    EXPECT_FALSE(Dal::GetBackToGameActivated());
}

TEST_F(RoomLink, AViewerNeedsNoSecondMemberListAndARefusalEndsTheLink) {
    room.SignIn();
    room.OpenRoom({});
    room.StartGame();
    room.roomAnswers = false;
    const auto watch = [&](const QString& answer) {
        Network().WatchGame(room.Room().Record().ToDetails());
        room.Settle();
        room.Push(answer);
        EXPECT_FALSE(IsLoading());
    };

    watch("jvr^100");
    EXPECT_THAT(told, ElementsAre("resumed"));
    watch("acb^");
    EXPECT_TRUE(Shows("شما دسترسی برای انجام این کار را ندارید!"));
    ExpectNoReconnect();
}

TEST_F(RoomLink, OnlyASeatInAnotherRoomEndsTheOfferToComeBack) {
    room.SitDown();
    room.StartGame();
    Network().LeftRoom();
    EXPECT_TRUE(Dal::GetBackToGameActivated());

    const RoomDetails match = room.OpenRoom({}).Record().ToDetails();
    room.roomAnswers = false;
    Network().ConnectToRoom(GameType::MatchMaker, match);
    room.Settle();
    Network().JoinRoom(match.id, {});
    room.Push("jrf^ظرفیت اتاق تکمیل است!");
    EXPECT_FALSE(Network().roomConnection);
    EXPECT_TRUE(Dal::GetBackToGameActivated());

    room.roomAnswers = true;
    room.SitDown();
    EXPECT_FALSE(Dal::GetBackToGameActivated());
}

TEST_F(RoomLink, ABannedAccountIsToldWhyAndDoesNotReconnect) {
    room.SitDown();
    room.Push("ybl^24^توهین");
    EXPECT_TRUE(Shows("24 ساعت") && Shows("توهین"));
    ExpectNoReconnect();
}

TEST_F(RoomLink, ABanIsToldOnTheResultsPageToo) {
    room.SitDown();
    room.StartGame();
    Network().phase = Phase::Resault;
    room.Push("ybl^24^توهین");
    EXPECT_TRUE(Shows("24 ساعت") && Shows("توهین"));
}

TEST_F(RoomLink, TheResultsOutliveTheRoom) {
    room.SitDown();
    room.StartGame();
    room.Room().FinishGame();
    room.Settle();
    Network().phase = Phase::Resault;
    EXPECT_FALSE(Dal::GetBackToGameActivated());
    told.clear();
    Games().RemoveRoom(room.Room());
    room.Settle();
    EXPECT_THAT(told, IsEmpty());
    EXPECT_EQ(Network().users.size(), 4);
}

struct Scenarios : ScenarioNeighbour {
    bool CanAdvertiseInteractions() const override { return true; }
    void BeginRoomConnection(RoomConnection& link) override {
        link.SendOnceAccepted(Message::CreateMessageInteractionCapabilities(9, false));
    }
    void ReceiveGame(RoomConnection&, MessageGameType, const QString& payload) override { payloads += payload; }
    QStringList payloads;
};

TEST_F(RoomLink, AnOversizedScenarioStateDropsTheConnection) {
    const auto scenarios = std::make_shared<Scenarios>();
    Network().neighbours.scenarios = scenarios;
    room.SitDown();
    room.PushCommands({"ixs`fine", "ixa`too`many"});
    EXPECT_TRUE(Network().IsRoomLinkUp());

    room.PushCommand("ixs`" + QString(2'100'000, u'A'));
    EXPECT_FALSE(Network().IsRoomLinkUp());
    EXPECT_THAT(scenarios->payloads, ElementsAre("fine"));
    room.Reconnect();
    EXPECT_THAT(CodesOf(room.TakeSent()), ElementsAre("vcp", "rmcap", "icp", "ath", "cps", "icp", "jtr"))
        << "what is asked before the login is accepted waits for that";
}

TEST_F(RoomLink, AClosedClientKeepsItsPlaceOnlyInAGame) {
    struct Told : ScenarioNeighbour {
        void LeaveRoom(RoomConnection& link) override { rooms.append(link.roomDetail.id); }
        QList<int> rooms;
    };
    for (const bool isPlaying : {false, true}) {
        const auto scenarios = std::make_shared<Told>();
        Network().neighbours.scenarios = scenarios;
        room.SitDown();
        if (isPlaying)
            room.StartGame();
        Restart();
        EXPECT_THAT(scenarios->rooms, ElementsAre(room.Room().Record().id));
        ASSERT_TRUE(WaitFor([&] { return room.Room().Peers().isEmpty(); }));
        EXPECT_EQ(room.Room().MemberNamed("player") != nullptr, isPlaying);
        Start();
    }
}

TEST_F(RoomLink, AModeratorMayBoostThePlayersMicrophone) {
    const int seat = room.SitDown();
    room.Push("sbm^1^0");
    EXPECT_EQ(Dal::GetAutoGainIndex(), 0);
    room.Push(QString("sbm^1^%1").arg(seat));
    EXPECT_EQ(Dal::GetAutoGainIndex(), 1);
    room.Push(QString("sbm^0^%1").arg(seat));
    EXPECT_EQ(Dal::GetAutoGainIndex(), 0);
}

struct Voice : VoiceNeighbour {
    CaptureHold HoldCaptureForRoomMessage() override {
        return [this]() -> std::shared_ptr<void> {
            ++holds;
            return {this, [](Voice* voice) { --voice->holds; }};
        };
    }
    void CaptureControlFailed(RoomConnection&) override { ++failures; }
    std::atomic<int> holds = 0;
    int failures = 0;
};

TEST_F(RoomLink, CaptureIsHeldUntilAllThatCameOfAMessageWasRun) {
    const auto voice = std::make_shared<Voice>();
    Network().neighbours.voice = voice;
    room.SitDown();
    room.StartGame();
    QList<int> holds;
    const auto note = [&] { holds.append(voice->holds); };
    Action consequence = [&] { Network().AddToMainThread(note); };
    QObject::connect(Network().gameEvents, &GameEvents::gameCommand, [&] {
        note();
        Network().AddToMainThread(consequence);
    });
    for (const char* command : {"sel`3", "die`3"}) {
        room.PushCommand(command);
        Frames(2);
    }
    EXPECT_THAT(holds, ElementsAre(0, 0, 1, 1));
    EXPECT_EQ(voice->holds, 0);

    consequence = [] { throw std::runtime_error("broken"); };
    room.PushCommand("die`3");
    Frames(2);
    EXPECT_EQ(voice->failures, 1);
    consequence = [&] {
        Network().AddToMainThread(note);
        Network().QueueMainThread.Clear();
    };
    room.PushCommand("die`3");
    Frames(2);
    EXPECT_EQ(voice->failures, 2) << "what came of it was discarded";
    EXPECT_EQ(voice->holds, 0);
}

} // namespace
} // namespace Dravelin
