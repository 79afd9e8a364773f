#include "game/board/GameSession.h"
#include "game/actions/NaghshUIBinder.h"
#include "game/actions/PromptPanels.h"
#include "game/board/BtnRoleViewAnimationmanager.h"
#include "localserver/rooms/Room.h"
#include "media/pictures/DeliveredSpriteView.h"
#include "settings/Dal.h"
#include "shell/UIManager.h"
#include "table/layout/DynamicRoomManager.h"
#include "tests/support/board/BoardTest.h"

namespace Dravelin {
namespace {

using testing::ElementsAre;
using Type = MessageGameType;

class Session : public BoardTest {
protected:
    static NaghshUIBinder& Reveal() { return *GameSession::instance->roleReveal; }
    static qsizetype FaceUpCards() {
        return std::ranges::count_if(Reveal().cards, [](QQuickItem* card) { return valueOf(card, "faceUp").toBool(); });
    }
    void ExpectNightWithDeadAndSpeaker() {
        EXPECT_EQ(Board().time, GameTime::DerazTeam);
        EXPECT_TRUE(DynamicRoomManager::instance->isNight);
        EXPECT_EQ(Board().dyeList, (QSet<int>{4, 9}));
        EXPECT_TRUE(Card(9).dye && isShown(Card(6).ActInternetState));
        EXPECT_EQ(Board().SelectdPlayer, 7);
        EXPECT_TRUE(IsOnSpeakingSpot(7));
        EXPECT_FALSE(Reveal().IsActive());
    }

    QList<RoomUser> m_members;
    const QString nightSnapshot = "csp`2`3`2`7`[4,9]`[6]`2";
};

TEST_F(Session, ThePickedCardShowsTheRoleForTenSeconds) {
    DeliverArt();
    Start({.role = 4});
    Look("game-reveal-pick");
    Click("btnCardSelectRole5");
    Reveal().GotoCenter(Reveal().cards[0]);
    EXPECT_FALSE(isShown(Reveal().txtTiem));
    Advance(1);
    Look("game-reveal-role");
    EXPECT_EQ(FaceUpCards(), 1);
    EXPECT_TRUE(Reveal().element()->isAncestorOf(FindShown("پزشک")));
    EXPECT_TRUE(valueOf(Reveal().cards[5], "faceUp").toBool()) << "a second pick is ignored";
    const auto* picture = componentInChildren<DeliveredSpriteView>(Reveal().cards[5]);
    QObject::connect(Network().roomEvents, &RoomEvents::membersListed, picture,
                     [=] { EXPECT_TRUE(picture->IsLoaded()) << "it blinks"; });
    room.Push("gau^" + ToWireJson(Network().users));

    Advance(8);
    EXPECT_TRUE(Reveal().IsActive());
    Advance(1);
    EXPECT_FALSE(Reveal().IsActive());
    EXPECT_TRUE(FindShown("پزشک"));
}

TEST_F(Session, ACoveredRoleStaysCoveredUntilATapOrTheNextRoom) {
    DeliverArt();
    Play({.role = 4});
    Click("turnRole");
    EXPECT_FALSE(FindShown("پزشک"));
    Look("game-role-covered");
    Click("turnRole");
    EXPECT_TRUE(FindShown("پزشک"));

    Click("turnRole");
    room.Cut();
    room.Reconnect();
    EXPECT_FALSE(FindShown("پزشک"));
    Network().LeftRoom();
    Play({.role = 4});
    EXPECT_TRUE(RunUntil([&] { return FindShown("پزشک"); }));
}

TEST_F(SceneTest, TheOwnRoleCardFlips) {
    Load(R"(import Dravelin.Game
        Item {
            BtnRoleViewAnimationmanager { controllerFront: front; controllerBack: back }
            Item { id: front; property bool isFront }
            Item { id: back; property bool isFront }
        })");
    auto* flip = Find<BtnRoleViewAnimationmanager>();
    EXPECT_FALSE(flip->controllerBack->isEnabled());
    flip->Switch();
    EXPECT_FALSE(flip->controllerFront->isEnabled());
    EXPECT_TRUE(valueOf(flip->controllerBack, "isFront").toBool());
}

TEST_F(Session, AViewersLineIsEchoedOnTheBoardForAWhile) {
    Play();
    room.Push({"stm^100^<size=200>آفرین", "stm^4^از یک بازیکن"});
    EXPECT_TRUE(FindShown("آفرین"));
    EXPECT_FALSE(Shows("از یک بازیکن"));
    Picture("game-viewer-chat");
    Advance(8);
    EXPECT_FALSE(Shows("آفرین"));
}

TEST_F(Session, WithoutAPickACardIsDrawnAndCommandsWorkMeanwhile) {
    Start({});
    Receive({"die`4", "sel`5"});
    Advance(9);
    EXPECT_EQ(FaceUpCards(), 0);
    Advance(2);
    EXPECT_EQ(FaceUpCards(), 1);
    EXPECT_TRUE(Card(4).dye && IsOnSpeakingSpot(5));
}

TEST_F(Session, SeatsThatAreArrangedOnlyAfterTheStartHaveTheirPlayers) {
    Start({.players = 6, .freeSeats = {1}});
    QList<RoomUser> members = Network().users;
    int seat = int(members.size());
    for (RoomUser& member : members)
        member.IdInRoom = --seat;
    room.Push("gau^" + ToWireJson(members));
    EXPECT_EQ(Board().Cards().size(), members.size());
    for (const RoomUser& member : std::as_const(members))
        EXPECT_EQ(Board().CardAt(member.IdInRoom).usr->Username, member.Username);
}

TEST_F(Session, ANewRoleReplacesTheOldOneOnTheRevealAndOnTheBoard) {
    DeliverArt();
    Start({.role = 4});
    Click("btnCardSelectRole5");
    Advance(1);
    room.Push("uri^8");
    Frames(2);
    EXPECT_TRUE(Reveal().element()->isAncestorOf(FindShown("رئیس دراز")));

    Advance(10);
    room.Push("uri^2");
    Frames(2);
    EXPECT_TRUE(FindShown("کارآگاه"));
    EXPECT_EQ(Dal::GetLastGameRoleIndex(), 2);
}

TEST_F(Session, ARevealOutlivesACut) {
    DeliverArt();
    Start({.role = 4});
    room.Cut();
    room.Reconnect();
    Click("btnCardSelectRole5");
    Advance(1);
    EXPECT_TRUE(Reveal().element()->isAncestorOf(FindShown("پزشک")));
}

TEST_F(Session, AGameThatIsPastItsIntroductionEndsTheReveal) {
    Start({});
    Receive({"csp`1`1`1`-1`[]`[]`1"});
    EXPECT_TRUE(Reveal().IsActive());
    Receive({"csp`2`1`1`-1`[]`[]`2"});
    EXPECT_FALSE(Reveal().IsActive());
    EXPECT_TRUE(GameSession::instance->IsBoardShown());
}

TEST_F(Session, AnInterruptedRevealLeavesNothingBehind) {
    Start({});
    QQuickItem* card = Reveal().cards[1];
    const QPointF home = card->position();
    Click(card);
    Advance(2);
    Network().LeftRoom();

    Start({});
    EXPECT_EQ(FaceUpCards(), 0);
    EXPECT_EQ(card->position(), home);
    EXPECT_EQ(card->scale(), 1);
    Advance(11);
    EXPECT_EQ(FaceUpCards(), 1);
}

TEST_F(Session, TheAwardsEndTheGameAndTheNextOneKnowsNothingOfIt) {
    Play();
    int resultsShown = 0;
    QObject::connect(GameSession::instance, &GameSession::resultsShown, [&] { ++resultsShown; });
    Offer({{Type::FireDeraz}, {Type::FireRoozReal}});
    Drop(Type::FireDeraz, 5);
    show(UIManager::instance->emojiPanel);
    Receive({"nmd`4", "stt`3", "sel`6", "die`2", "mqs", "txa`پیام`سر`1`0`", "txa`خط``0`0`", "lba`پژواک`1`False",
             "win`1", R"(wks`{"-1":[],"3":[{"action":5,"targetId":1,"Succeed":true}]})",
             R"(awd`[{"roomIdNumber":3,"RoleID":4,"countGem":7,"countCup":2,"later":1}])"});
    EXPECT_EQ(resultsShown, 1);
    EXPECT_EQ(Network().phase, Phase::Resault);
    EXPECT_EQ(Board().WinnerID, 1);
    ASSERT_EQ(Board().awards.size(), 1);
    EXPECT_EQ(Board().awards[0].countGem, 7);
    EXPECT_EQ(Board().WorksList.value(3).value(0).action, Type::RescuePezeshk);
    EXPECT_FALSE(Dal::GetBackToGameActivated());

    Network().LeftRoom();
    Play({.players = 8});
    EXPECT_TRUE(Board().WinnerID == -1 && Board().awards.isEmpty() && Board().WorksList.isEmpty());
    EXPECT_EQ(Board().Cards().size(), 8);
    EXPECT_FALSE(Card(2).dye || Board().isLocalPlayerDye || DynamicRoomManager::instance->isNight);
    EXPECT_FALSE(Token(Type::FireDeraz) || Token(Type::FireRoozReal));
    EXPECT_TRUE(IsAtHome(6));
    for (const char* text : {"محافظ", "پیام", "خط", "پژواک", "خروج از بازی", "تایم گروه دراز", "یک ایموجی"})
        EXPECT_FALSE(Shows(text)) << text;
}

TEST_F(Session, CardsMoveAgainAfterAKickInMidMove) {
    Play();
    Receive({"sel`5", "usl`5", "sel`6", "cib"});
    room.Room().Remove(Dal::GetUserName());
    room.Settle();
    EXPECT_FALSE(isShown(UIManager::instance->panelGame));

    Play();
    Receive({"sel`7"});
    Advance(1.5);
    EXPECT_TRUE(IsOnSpeakingSpot(7) && IsAtHome(6));
}

TEST_F(Session, ALinkCutInMidNightComesBackToTheRunningGame) {
    DeliverArt();
    Play({.role = 8, .freeSeats = {1}});
    Offer({{Type::FireDeraz}, {Type::FireRoozReal}});
    Receive({"die`3", "sel`5"});
    room.commandsOnReturn = {nightSnapshot, R"(tac`[{"action":0,"limits":[]}])", "sbv"};
    room.Push("mco^6");
    EXPECT_TRUE(isShown(Card(6).imgSpeak));
    room.Cut();
    EXPECT_TRUE(isShown(GameSession::instance->panelReconnecting));
    room.Reconnect();
    EXPECT_FALSE(isShown(GameSession::instance->panelReconnecting));
    EXPECT_FALSE(isShown(Card(6).imgSpeak)) << "fell silent while the link was down";

    ExpectNightWithDeadAndSpeaker();
    EXPECT_TRUE(IsAtHome(5));
    Advance(0.3);
    EXPECT_TRUE(FindShown("رئیس دراز")) << "the own role shows again";
    EXPECT_FALSE(Card(3).dye) << "revived while the link was down";
    EXPECT_TRUE(Token(Type::FireDeraz)) << "the snapshot clears the tray before the offer that follows it";
    EXPECT_FALSE(Token(Type::FireRoozReal));
    room.TakeSent();
    Click("رأی می‌دهم");
    EXPECT_THAT(Sent(), ElementsAre("vot`7`True"));
}

TEST_F(Session, AServerThatStaysAwayDoesNotHoldThePlayer) {
    Play();
    emit Network().roomEvents->ownLinkChanged(true);
    Advance(14, 0.25);
    EXPECT_FALSE(FindShown("خروج از بازی"));
    Advance(2, 0.25);
    EXPECT_TRUE(FindShown("خروج از بازی"));
    emit Network().roomEvents->ownLinkChanged(false);
    EXPECT_TRUE(FindShown("خروج از بازی")) << "a link alone is no game";
    Receive({nightSnapshot});
    EXPECT_FALSE(FindShown("خروج از بازی"));
}

TEST_F(Session, OnlyARoomThatAnswersNothingMoreOffersTheWayOut) {
    Play();
    const auto beQuiet = [&] {
        for (int ping = 0; ping < 6; ++ping) {
            Advance(NetworkManager::PingSeconds + 0.1, 0.3);
            room.Settle();
        }
    };
    beQuiet();
    EXPECT_FALSE(FindShown("خروج از بازی"));
    room.roomAnswers = false;
    beQuiet();
    EXPECT_TRUE(Network().IsRoomLinkUp());
    EXPECT_TRUE(FindShown("خروج از بازی") && Shows("پاسخی از سرور نمی‌رسد"));
    Picture("game-silent");
    room.Push("lik^0");
    EXPECT_FALSE(FindShown("خروج از بازی") || Shows("پاسخی از سرور نمی‌رسد"));

    beQuiet();
    room.Cut();
    // What a server can do comes before it accepts the login.
    Network().roomConnection->Do(u"~*!%vcp^");
    EXPECT_TRUE(Shows("ارتباط قطع شد")) << "the link is still down";
}

TEST_F(Session, OnlyTheModeratorOfARunningGameIsAskedBeforeLeaving) {
    QQuickItem wayBack(stage->Scene());
    UIManager::instance->panelBackToGame = &wayBack;
    wayBack.setVisible(false);
    const auto saysGoodbye = [&] { return !room.TakeSent().filter("dcn^").isEmpty(); };
    Play({.ownSeat = 16});
    Click("خروج از بازی");
    Picture("game-moderator-leaves");
    Click("no");
    EXPECT_TRUE(Network().roomConnection);
    Click("خروج از بازی");
    Click("yes");
    EXPECT_FALSE(Network().roomConnection);
    EXPECT_TRUE(wayBack.isVisible());
    EXPECT_FALSE(saysGoodbye()) << "it could cost the seat";

    for (const bool isModerator : {true, false}) {
        wayBack.setVisible(false);
        Play({.ownSeat = isModerator ? 16 : 2});
        isModerator ? room.Push("gfn^") : Receive({"die`2"});
        Click("خروج از بازی");
        EXPECT_FALSE(Network().roomConnection || wayBack.isVisible()) << isModerator;
        EXPECT_TRUE(saysGoodbye()) << isModerator;
    }
}

TEST_F(Session, AReturnIntoALobbyOffersTheWayOutAndTakingItForgetsTheGame) {
    const auto returnIntoLobby = [&] {
        room.Push({"jra^2", "gau^" + ToWireJson(m_members)});
        Advance(14, 0.25);
        EXPECT_FALSE(Shows("به اتمام رسیده"));
        Advance(2, 0.25);
        EXPECT_TRUE(Shows("به اتمام رسیده") && FindShown("خروج از بازی"));
        EXPECT_TRUE(Dal::GetBackToGameActivated()) << "the server may only be slow";
    };
    Play({.role = 4});
    m_members = Network().users;
    room.roomAnswers = false;
    room.Cut();
    room.Reconnect();
    returnIntoLobby();
    Picture("game-over-meanwhile");
    Receive({nightSnapshot});
    EXPECT_FALSE(FindShown("خروج از بازی"));

    Restart();
    LoadRoomScene();
    room.SignIn();
    Network().BackToLastGame();
    room.Settle();
    returnIntoLobby();
    Click("خروج از بازی");
    EXPECT_FALSE(Dal::GetBackToGameActivated());
    EXPECT_FALSE(isShown(UIManager::instance->panelGame));
}

TEST_F(Session, AStartThatWasLostWithTheLinkStillLeadsIntoTheGame) {
    room.SitDown({.simulated = 10});
    // The room has told of the start, and takes the link for a good one.
    const auto lose =
        QObject::connect(&room.Room(), &Local::Room::phaseChanged, [] { Network().roomConnection->Disconnect(); });
    room.commandsOnReturn = {"stt`2", "sfx`3", nightSnapshot};
    room.StartGame(4);
    QObject::disconnect(lose);
    room.Reconnect();
    EXPECT_TRUE(isShown(UIManager::instance->panelCustomRoomLobbye));
    EXPECT_EQ(Board().time, GameTime::None);
    EXPECT_FALSE(DynamicRoomManager::instance->isNight);

    Advance(RoomConnection::StartSeconds);
    room.Settle();
    ExpectNightWithDeadAndSpeaker();
    EXPECT_TRUE(Dal::GetBackToGameActivated());
    Offer({{Type::Natoii}});
    Drop(Type::Natoii, 5);
    EXPECT_TRUE(FindShown("پزشک")) << "a guess needs roles to choose from";
    Picture("game-missed-start");
}

TEST_F(Session, AStateInARoomThatIsStillOpenTakesNobodyOutOfItsLobby) {
    room.OpenLobby();
    room.SitDown();
    room.Cut();
    room.Reconnect();
    Receive({nightSnapshot});
    Advance(3 * RoomConnection::StartSeconds, 0.25);
    EXPECT_EQ(Network().phase, Phase::lobby);
    EXPECT_TRUE(Network().isJoined());
}

TEST_F(Session, TheSnapshotMarksEveryLostLinkThatHasACard) {
    Play({.ownSeat = 16});
    Receive({"csp`1`3`1`-1`null`[15,16,999,4]`0"});
    EXPECT_TRUE(isShown(Card(16).ActInternetState) && isShown(Card(4).ActInternetState));
    Receive({"csp`1`3`1`-1`null`[5]`0"});
    EXPECT_FALSE(isShown(Card(16).ActInternetState) || isShown(Card(4).ActInternetState));
    EXPECT_TRUE(isShown(Card(5).ActInternetState));
    Receive({"csp`1`3`1`-1`null`[4]`"});
    EXPECT_TRUE(isShown(Card(4).ActInternetState)) << "also without the music";
}

TEST_F(Session, ASnapshotTakesBackTheVoteAndRevivesNobodyWithoutAList) {
    Play();
    Receive({"swc`True`[]", "vcn`5`3`False`True", "die`2", "die`4", "csp`2`3`1`-1`null`[]`2"});
    EXPECT_FALSE(isShown(Card(5).ActVoteCount));
    EXPECT_TRUE(Card(4).dye && Board().isLocalPlayerDye);
}

TEST_F(Session, ADayShotOutlastsALostLinkButNotItsDay) {
    Play();
    const ActionList shot{Type::FireRoozReal, {{ActionLimit::LimitType::LimitByRoleID, "3"}}};
    Receive({"nmd`2", "stt`1"});
    Offer({shot});
    Drop(Type::FireRoozReal, 5);
    const QString snapshot = "csp`1`2`1`-1`[]`[]`0";
    Receive({snapshot});
    Confirm(Type::FireRoozReal);
    EXPECT_THAT(Sent(), ElementsAre("fdr`5"));

    Offer({shot});
    Receive({snapshot});
    Offer({shot});
    EXPECT_EQ(Board().parentActionDay->childItems().size(), 1) << "not a second one";
    Receive({"csp`1`3`1`-1`[]`[]`0"});
    EXPECT_FALSE(Token(Type::FireRoozReal));
}

TEST_F(Session, WhoeverCameBackWhileTheOwnLinkWasDownIsNotShownAsAway) {
    Play();
    room.Push("dcn^" + Card(6).usr->Username);
    EXPECT_TRUE(isShown(Card(6).ActInternetState));
    room.commandsOnReturn = {"csp`1`2`1`-1`[]`[]`0"};
    room.Cut();
    room.Reconnect();
    EXPECT_FALSE(isShown(Card(6).ActInternetState));

    const RoomUser member = *Card(6).usr;
    room.Push({"dcn^" + member.Username, "ujn^" + member.Username, "uar^" + ToWireJson(member)});
    EXPECT_FALSE(isShown(Card(6).ActInternetState)) << "sat down anew";
}

TEST_F(Session, AClientThatIsStartedAgainComesBackToTheRunningGame) {
    Play({.role = 4});
    room.commandsOnReturn = {nightSnapshot};
    Restart();
    LoadRoomScene();
    room.SignIn();
    Network().BackToLastGame();
    room.Settle();
    Frames(2);

    ExpectNightWithDeadAndSpeaker();
    EXPECT_EQ(Board().rolesInGame.size(), 10);
    EXPECT_EQ(textOf(Board().txtNumberDayGame), "2");
}

TEST_F(Session, AViewerSeesTheGameAndMayOnlyLeave) {
    room.OpenRoom({.simulated = 10});
    room.StartGame();
    room.commandsOnReturn = {nightSnapshot};
    room.SignIn();
    Network().WatchGame(room.Room().Record().ToDetails());
    room.Settle();
    Receive({"era`True", "sbv"});

    ExpectNightWithDeadAndSpeaker();
    EXPECT_FALSE(isShown(Board().SwipeUI) || FindShown("رأی می‌دهم"));
    EXPECT_TRUE(FindShown("خروج از بازی"));

    Dal::SetBackToGameActivated(true);
    Receive({"awd`[]"});
    EXPECT_EQ(Network().phase, Phase::Resault);
    EXPECT_TRUE(Dal::GetBackToGameActivated()) << "the viewer's own game is another";
}

TEST_F(Session, TheChaosSnapshotGivesTheLivingTheirPadAndMicrophone) {
    Play();
    QList<int> allowed;
    QObject::connect(Network().roomEvents, &RoomEvents::microphoneRightChanged, [&](int id) { allowed << id; });
    Receive({"csp`1`3`6`-1`null``0"});
    EXPECT_TRUE(isShown(Board().SwipeUI));
    EXPECT_EQ(Board().time, GameTime::Day);
    Receive({"csp`1`3`6`-1`[2]`null`0"});
    EXPECT_FALSE(isShown(Board().SwipeUI));
    EXPECT_THAT(allowed, ElementsAre(2));
}

TEST_F(Session, AFullTableAndAFullTrayStayWithinReach) {
    DeliverArt();
    Play({.players = 16, .role = 8});
    Receive({"stt`1", "nmd`1", "era`True", "swc`True`[]", "sel`15",
             "txa`یک پیام بدون سرخط که در چند سطر می‌آید``1`0`"});
    Offer({{Type::FireRoozReal},
           {Type::Silencer},
           {Type::FaceOff},
           {Type::KhalSelah},
           {Type::Relive},
           {Type::MagicJack},
           {Type::InquestBazpors}});
    Drop(Type::FireRoozReal, 0);
    Drop(Type::InquestBazpors, 7);
    Look("game-crowded");
    Confirm(Type::FireRoozReal);
    Confirm(Type::InquestBazpors);
    EXPECT_THAT(Sent(), ElementsAre("fdr`0", "iqb`7"));
}

TEST_F(Session, TheBoardSaysWhatOneMayDoByDayInTheVoteAndAtNight) {
    DeliverArt();
    Play({.players = 12, .role = 8});
    Receive({"nmd`3", "stt`1", "die`9", "era`True", "sel`5", "txa`نوبت بازیکن شماره ۶ است``0`9000`"});
    Advance(7);
    Receive({"lik`1", "wlg`5`7", "dlk`10"});
    Look("game-day");

    Receive({"usl`5", "sel`2", "dcl`1", "wlg`2`7", "wlg`2`0"});
    Advance(2);
    Look("game-own-turn");
    EXPECT_TRUE(Shows("نوبت شماست"));

    Receive(
        {"dcl`-1", "usl`2", "era`False", "swc`True`[]", "vcn`3`5`False`True", "sel`6", "sbv", "vcn`6`2`False`False"});
    Advance(2);
    Receive({"hdu`0", "hdu`8"});
    Look("game-vote");

    Receive({"cap", "usl`6", "swc`False", "stt`3", "srl`True`7`7",
             "lba`گروگان‌گیر بازیکن ۲ را گرفت`7`True"});
    Offer({{Type::FireDeraz}, {Type::NegotitateMozakerekonande}, {Type::RescuePezeshk}});
    Drop(Type::FireDeraz, 4);
    Look("game-night");
    EXPECT_TRUE(Shows("تأیید کنید"));

    Receive({"cap", "stt`1", "die`2", "txa`دیشب یک نفر از شهر رفت: بازیکن شماره ۳. شهر بیدار شود.`صبح بخیر`1`5000`"});
    Look("game-dead");
}

} // namespace
} // namespace Dravelin
