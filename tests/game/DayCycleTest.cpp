#include "game/actions/PromptPanels.h"
#include "game/board/ActionEchoes.h"
#include "game/board/GameSession.h"
#include "game/tools/UserPropertiesManager.h"
#include "localserver/rooms/Room.h"
#include "settings/Dal.h"
#include "settings/GameState.h"
#include "shell/audio/MusicPlayer.h"
#include "shell/audio/Narator.h"
#include "table/layout/DynamicRoomManager.h"
#include "tests/support/board/BoardTest.h"
#include "ui/dialogs/UiConfirmation.h"

#include <thread>

namespace Dravelin {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class DayCycle : public BoardTest {
protected:
    void SetUp() override { Play(); }
    QString Timer() { return textOf(Board().txtTimerGame); }
    QString Caption() { return textOf(Board().txtTimerDetailGame); }
};

TEST_F(DayCycle, PhasesSetCaptionLightAndTimer) {
    const struct {
        int phase;
        QString caption;
        bool night;
        QString timerAfterTwoSeconds;
    } phases[] = {
        {2, "شب می‌شود", true, "2"}, {3, "تایم گروه دراز", true, "2"}, {4, "تایم گروه شهروند", true, "2"},
        {1, "شروع روز", false, "0"},          {6, "روز آخر بازی", false, "2"},
    };
    for (const auto& expected : phases) {
        Board().GotChanleng = true;
        Receive({QString("stt`%1").arg(expected.phase)});
        Advance(2);
        EXPECT_EQ(Caption(), expected.caption);
        EXPECT_EQ(DynamicRoomManager::instance->isNight, expected.night) << expected.phase;
        EXPECT_EQ(Timer(), expected.timerAfterTwoSeconds) << expected.phase;
        EXPECT_FALSE(Board().GotChanleng);
    }
}

TEST_F(DayCycle, TheFirstDayIsTheIntroduction) {
    Receive({"nmd`1"});
    EXPECT_EQ(textOf(Board().txtNumberDayGame), "معارفه");
    Receive({"nmd`3"});
    EXPECT_EQ(textOf(Board().txtNumberDayGame), "2");
}

TEST_F(DayCycle, TheSpeakerComesToTheMiddleAndTheClockWaitsThreeSeconds) {
    Receive({"stt`1", "sel`5"});
    Advance(2);
    EXPECT_EQ(Timer(), "0");
    EXPECT_TRUE(IsOnSpeakingSpot(5));
    Advance(2);
    EXPECT_EQ(Timer(), "1") << "the phase change that came before must not stop this clock";

    Receive({"usl`5", "sel`6"});
    Advance(0.2);
    EXPECT_TRUE(IsAtHome(6)) << "moves play one after the other";
    Advance(2);
    EXPECT_TRUE(IsAtHome(5));
    EXPECT_TRUE(IsOnSpeakingSpot(6));
}

/// A table with a page and a floating window that can be opened over it.
class TableCalls : public BoardTest {
protected:
    TableCalls()
        : BoardTest(R"(
            Item { objectName: "page"; width: 1080; height: 1920; Page { layer: Page.OverRoom } BackHandler {} }
            Item { objectName: "chat"; width: 1080; Page { layer: Page.Floating; closedBy: Page.SignOut } BackHandler {} })") {
    }
};

TEST_F(TableCalls, WhoeverIsToSpeakOrToVoteSeesTheTable) {
    Play();
    QQuickItem* page = findElement(stage->Scene(), "page");
    QQuickItem* chat = findElement(stage->Scene(), "chat");
    const QString notice = "بازی منتظر شماست!";
    hide(chat);
    for (const QString& call : {"sel`2", "sbv", "cib"}) {
        SCOPED_TRACE(call.toStdString());
        Receive({"usl`2", "sel`5"});
        show(page);
        Click("roleHelp");
        UserPropertiesManager::instnce->ShowPanelProperties(&Card(4), 4);
        Receive({"erl`4`10"});
        EXPECT_TRUE(isShown(page)) << "what is only told leaves it open";
        UiConfirmation::Ask(&Board(), "", "", [page] { return isShown(page); });
        Receive({call});
        Advance(0.1);
        EXPECT_FALSE(isShown(page) || FindShown("roleHelpText") || UserPropertiesManager::instnce->IsActive());
        EXPECT_FALSE(Shows(notice));

        Advance(7);
        show(chat);
        for (const bool isHigh : {false, true}) {
            chat->setHeight(isHigh ? 1200 : 100);
            Receive({"usl`2", call});
            Advance(0.1);
            EXPECT_EQ(Shows(notice), isHigh) << "it hides the table";
            Advance(7);
        }
        EXPECT_TRUE(isShown(chat));
        hide(chat);

        Card(4).Report();
        Receive({"usl`2", call});
        Advance(0.1);
        EXPECT_TRUE(ReportWindow::instance->IsActive() && Shows(notice));
        Click("انصراف");
        EXPECT_FALSE(ReportWindow::instance->IsActive()) << "the press was meant for it";
        Advance(7);
    }
    for (const bool isNight : {false, true}) {
        Receive({isNight ? "stt`4" : "stt`1", "cap"});
        show(page);
        Offer({{MessageGameType::QueryKaragah}});
        EXPECT_NE(isShown(page), isNight) << "a day's ability has time";
    }
}

TEST_F(TableCalls, APressThatWasMeantForAPageDoesNotVote) {
    Play();
    hide(findElement(stage->Scene(), "chat"));
    show(findElement(stage->Scene(), "page"));
    Receive({"sel`5", "sbv"});
    for (const bool isLate : {false, true}) {
        Click("رأی می‌دهم");
        EXPECT_EQ(Sent().size(), isLate);
        Advance(0.6);
    }
}

TEST_F(DayCycle, ANewerGameMovesAllCardsAtOnce) {
    Board().ApplyInteractionTurn(5);
    Advance(0.2);
    EXPECT_FALSE(IsAtHome(5));
    Board().ApplyInteractionTurn(6);
    Advance(0.2);
    EXPECT_FALSE(IsAtHome(5) || IsAtHome(6)) << "one returns while the other comes";
    Advance(2);
    EXPECT_TRUE(IsAtHome(5) && IsOnSpeakingSpot(6));
    Board().ApplyInteractionTurn(Seats::None);
    Advance(2);
    EXPECT_TRUE(IsAtHome(6));
}

TEST_F(DayCycle, CardsThatFallFarBehindCatchUp) {
    constexpr int turns = 500;
    QStringList flood;
    for (int turn = 0; turn < turns; ++turn)
        flood << "sel`5" << "usl`5";
    Receive(flood << "sel`6");

    // Played one after the other, these moves would take a quarter of an hour.
    Advance(90, 0.1);
    EXPECT_TRUE(IsAtHome(5));
    EXPECT_TRUE(IsOnSpeakingSpot(6));
}

TEST_F(DayCycle, TheOwnTurnPutsTheSwipePadAwayAndCanBeSkipped) {
    Receive({"sel`2", "usl`2"});
    EXPECT_FALSE(isShown(Board().SwipeUI));
    Receive({"era`True", "sel`2"});
    EXPECT_FALSE(isShown(Board().SwipeUI));
    Click("پایان نوبت");
    EXPECT_THAT(Sent(), ElementsAre("skp`2"));
    Receive({"usl`2"});
    EXPECT_TRUE(isShown(Board().SwipeUI));
    Receive({"sel`2", "era`False", "usl`2"});
    EXPECT_FALSE(isShown(Board().SwipeUI)) << "the night began during the turn";
}

TEST_F(DayCycle, TheNarratorsLineClearsAfterItsTime) {
    Receive({"txa`صبح شد``0`3000`"});
    Advance(2.9);
    EXPECT_TRUE(Shows("صبح شد"));
    Receive({"txp`2`نوبت شما``0`0`"});
    Advance(5);
    EXPECT_TRUE(Shows("نوبت شما")) << "an earlier line's time does not clear this one";
    Receive({"txm`شب شد``0`1000`"});
    Advance(1.1);
    EXPECT_FALSE(Shows("شب شد"));
    Receive({"txa`ظهر شد``0``"});
    Advance(5);
    EXPECT_TRUE(Shows("ظهر شد")) << "without a time it stays";
}

TEST_F(DayCycle, TimedMessagesAddUpAndKeepTheFirstOnesTime) {
    Receive({"txa`اول`راوی`1`5000`"});
    Advance(2);
    Receive({"txa`دوم`راوی`1`1000`"});
    Advance(4.9);
    EXPECT_TRUE(Shows("اول") && Shows("دوم") && Shows("راوی"));
    Advance(0.2);
    EXPECT_FALSE(Shows("اول"));

    Receive({"txa`بی‌زمان``1`0`"});
    Advance(30, 0.25);
    EXPECT_FALSE(FindShown("messageHeader"));
    Click("closeMessage");
    EXPECT_FALSE(Shows("بی‌زمان"));
}

TEST_F(DayCycle, ALongTextScrollsAndTheNewestIsInSight) {
    DeliverArt();
    const QString news =
        QString(
            "دیشب در شهر صدای تیر شنیده شد و همسایه‌ها تا صبح بیدار ماندند. ")
            .repeated(8);
    Receive({"txa`" + news + "`خبرهای دیشب از زبان راوی شهر`1`60000`", "txa`" + news + "`راوی`1`60000`",
             "txa`خبر تازه`راوی`1`60000`", "txa`" + news + "``0`60000`", "lba`" + news + "`4`False",
             "lba`پژواک تازه`4`False"});
    Look("game-long-texts");
    const auto isInSight = [&](const char* view, const QString& text) {
        return boundsOf(FindShown(view)).adjusted(-1, -1, 1, 1).contains(boundsOf(FindShown(text)));
    };
    EXPECT_TRUE(isInSight("messages", "خبر تازه"));
    EXPECT_TRUE(isInSight("echoes", "پژواک تازه"));

    QQuickItem* line = FindShown("narratorLine");
    EXPECT_FALSE(valueOf(line, "atYEnd").toBool());
    Wheel(centreOf(line), -20);
    Advance(1);
    EXPECT_TRUE(valueOf(line, "atYEnd").toBool());
}

TEST_F(DayCycle, TheServerChoosesTheMusicAndTheNarratorsLines) {
    Receive({"sfx`3", "txa`متن``0`0`[]"});
    EXPECT_EQ(MusicPlayer::instance->state, 3);
    EXPECT_FALSE(Narator::instance->player.IsPlaying());
    Receive({R"(txp`2`متن``0`0`["1","2"])"});
    EXPECT_TRUE(Narator::instance->player.IsPlaying());
}

TEST_F(DayCycle, ReactionsShowOnTheirCards) {
    const std::pair<QString, QPointer<QQuickItem> GameItem::*> markers[] = {
        {"lik`4", &GameItem::ActLike},    {"dlk`4", &GameItem::ActDisLike}, {"hdu`4", &GameItem::ActVote},
        {"spt`4", &GameItem::ActSupport}, {"hte`4", &GameItem::ActHate},
    };
    for (const auto& [command, marker] : markers) {
        Receive({command});
        EXPECT_TRUE(isShown(Card(4).*marker)) << command.toStdString();
        EXPECT_FALSE(isShown(Card(5).*marker));
    }
    Receive({"emj`4`1", "srl`True`4`8"});
    EXPECT_TRUE(Card(4).IsShowRoleActivated());
    Receive({"srl`False`4`8"});
    EXPECT_FALSE(Card(4).IsShowRoleActivated());
    EXPECT_FALSE(Logged("abandoned"));
}

TEST_F(DayCycle, AGrantedChallengeIsRememberedUntilTheNextDay) {
    const auto ask = [&] {
        Advance(3.1, 0.1);
        Swipe({200, 0});
        return Sent();
    };
    Receive({"nmd`3", "era`True", "sel`5"});
    EXPECT_THAT(ask(), ElementsAre("wlg`5`2"));
    Receive({"wlg`5`2", "clg`5`2"});
    EXPECT_TRUE(isShown(Card(2).ImageGetChalesh));
    EXPECT_TRUE(Board().GotChanleng);
    const auto stored = Dal::GetLastChalenge();
    ASSERT_TRUE(stored);
    EXPECT_EQ(stored->lastChalengeDay, 3);
    EXPECT_EQ(QUuid(stored->guidRoom), Network().roomConnection->roomDetail.roomIdentity);

    Receive({"stt`1"});
    EXPECT_THAT(ask(), IsEmpty());
    EXPECT_TRUE(Shows("شما امروز چالش دریافت کرده اید"));
    Receive({"nmd`4"});
    EXPECT_THAT(ask(), ElementsAre("wlg`5`2"));

    Receive({"clg`5`2", "awd`[]"});
    room.Push({"gsl^", "uri^3", "gst^[0,1,2]"});
    GameSession::instance->RoleViewFinished();
    Receive({"nmd`4", "era`True", "sel`5"});
    EXPECT_THAT(ask(), ElementsAre("wlg`5`2")) << "the room's next game";

    Network().roomConnection->roomDetail.roomIdentity = {};
    Receive({"clg`5`2", "stt`1"});
    EXPECT_THAT(ask(), ElementsAre("wlg`5`2")) << "rooms without an identity are not all the same one";
}

TEST_F(DayCycle, AVoteGoesToTheSpeakerOnce) {
    Receive({"sel`5", "sbv", "usl`5", "sel`2", "sbv"});
    EXPECT_FALSE(FindShown("رأی می‌دهم")) << "nobody votes on their own case";
    EXPECT_TRUE(Shows("دیگران دربارهٔ شما رأی می‌دهند"));
    EXPECT_FALSE(Shows("نوبت شماست") || FindShown("پایان نوبت")) << "to be voted on is no turn";
    Receive({"usl`2", "sel`6", "sbv", "usl`6", "sel`7", "sbv"});
    EXPECT_EQ(Caption(), "رأی‌گیری");
    Click("رأی می‌دهم");
    EXPECT_THAT(Sent(), ElementsAre("vot`7`True"));
    EXPECT_FALSE(FindShown("رأی می‌دهم"));
}

TEST_F(DayCycle, VoteCountersShowForTheNamedSeatsOrForAll) {
    Receive({"swc`True`[1,3]"});
    EXPECT_TRUE(isShown(Card(3).ActVoteCount));
    EXPECT_FALSE(isShown(Card(4).ActVoteCount));
    Receive({"swc`True`[]", "vcn`4`6`true`TRUE"});
    EXPECT_TRUE(isShown(Card(5).ActVoteCount));
    EXPECT_EQ(textOf(Card(4).ActVoteCount), "6");
    Receive({"swc`False`[1]"});
    EXPECT_FALSE(isShown(Card(4).ActVoteCount));
}

TEST_F(DayCycle, TheDeadMayLeaveAndTheRevivedMayNot) {
    Receive({"era`True", "die`2", "era`True", "sdp`3"});
    EXPECT_TRUE(Card(2).dye && Card(3).dye);
    EXPECT_FALSE(isShown(Board().SwipeUI));
    EXPECT_TRUE(FindShown("خروج از بازی"));

    Receive({"slp`2"});
    EXPECT_EQ(Board().dyeList, QSet<int>{3});
    EXPECT_FALSE(FindShown("خروج از بازی"));

    Receive({"die`2"});
    Click("خروج از بازی");
    EXPECT_FALSE(Network().roomConnection);
    EXPECT_THAT(Board().PlayerInstantiated, IsEmpty());
}

TEST_F(DayCycle, AManagerCanBeCalled) {
    Click("callManager");
    EXPECT_THAT(room.TakeSent(), ElementsAre("arq^"));
    room.Push("dok^");
    EXPECT_TRUE(Shows("ناظر را صدا زدید."));

    Network().SendMicState(false);
    room.Push("dok^");
    EXPECT_TRUE(Shows("انجام شد.")) << "something else was done";
}

TEST_F(DayCycle, AnEchoCountsDownOnlyWhenItIsToClose) {
    Receive({"lba`شلیک کرد`4`True", "lba`نجات داد`5`False"});
    Advance(7.9);
    EXPECT_TRUE(Shows("شلیک کرد"));
    Advance(0.2);
    EXPECT_FALSE(Shows("شلیک کرد"));
    Click("closeEcho");
    EXPECT_FALSE(Shows("نجات داد"));
}

TEST_F(DayCycle, EchoesThatNobodyClosesDoNotPileUp) {
    const auto elements = [&] { return componentsInChildren<PanelActionLoopBack>(stage->Scene()).size(); };
    Receive(QStringList{"lba`نخستین`4`False"} + QStringList(100, "lba`بعدی`4`False") +
            QStringList{"lba`آخرین`4`False"});
    Frames(2);
    EXPECT_EQ(Board().parentLoopBack->rows->rowCount(), ActionEchoes::MostEchoes);
    EXPECT_TRUE(Shows("آخرین"));
    EXPECT_THAT(elements(), testing::AllOf(testing::Ge(3), testing::Lt(20))) << "only those in sight are drawn";

    Receive(QStringList(500, "lba`بسته می‌شود`4`True"));
    Advance(8.1);
    EXPECT_EQ(elements(), 0);
}

TEST_F(DayCycle, ViewersWhoWriteOnAndOnPushOutNoDeed) {
    Receive({"lba`شلیک کرد`4`False"});
    room.Push(QStringList(ActionEchoes::MostEchoes, QString("stm^%1^سلام").arg(Seats::FirstViewer)));
    EXPECT_EQ(Board().parentLoopBack->rows->rowCount(), ActionEchoes::MostEchoes);
    Advance(8.1);
    EXPECT_TRUE(Shows("شلیک کرد"));
}

TEST_F(DayCycle, AFloodFillsTheBoardOnlySoFar) {
    const auto tokens = [] { return Board().parentAction->childItems().size(); };
    const struct {
        QStringList commands;
        std::function<qsizetype()> size;
        qsizetype most;
    } floods[] = {
        {{R"(tac`[{"action":0,"limits":[]}])"}, tokens, 64},
        {{R"(tac`[{"action":12,"limits":[]}])"}, [] { return Board().parentActionDay->childItems().size(); }, 64},
        {{"tac`" +
          WriteRecord(QList<ActionList>{{MessageGameType::FireDeraz, {{ActionLimit::LimitType::LimitByRoleID, "3"}}}})},
         [] { return Board().limitsIdInRoom["FireDeraz"].size(); },
         1},
        {{"sbv"}, tokens, 64},
        {{"dcl`1"}, tokens, 64},
        {{"cap", "dcl`2"}, [] { return Board().ActionTalk.size(); }, 2},
        {{QString("txa`%1``1`60000`").arg(QString(99, 'x'))},
         [] { return Board().panels->panelMessage->bodies.size(); },
         PanelMessage::MostMessages},
    };
    for (const auto& [commands, size, most] : floods) {
        SCOPED_TRACE(commands.join(' ').toStdString());
        QStringList flood{"cap", "cad"};
        for (int round = 0; round < 70; ++round)
            flood += commands;
        Receive(flood);
        EXPECT_THAT(size(), testing::AllOf(testing::Gt(0), testing::Le(most)));
    }
}

TEST_F(DayCycle, QueuedCommandsKeepTheirOrderAcrossThreadsAndCanBeCleared) {
    std::jthread([&] { Board().Do(MessageGameType::Die, {"4"}); }).join();
    Receive({"slp`4"});
    EXPECT_FALSE(Card(4).dye);

    bool applicationActionRan = false;
    Network().AddToMainThread([&] { applicationActionRan = true; });
    Board().Do(MessageGameType::Die, {"4"});
    Board().ClearQueueMainThread();
    Board().Do(MessageGameType::Die, {"5"});
    Frames();
    EXPECT_EQ(Board().dyeList, QSet<int>{5});
    EXPECT_TRUE(applicationActionRan);
}

TEST_F(DayCycle, ADamagedCommandCostsOnlyItself) {
    const QStringList fields{"",
                             "-1",
                             "15",
                             "99999",
                             "2147483647",
                             "-2147483648",
                             "x",
                             "True",
                             "[",
                             "[99,-7]",
                             "null",
                             "{\"a\":1}",
                             "[{\"action\":9999,\"limits\":[{\"limitType\":0,\"limit\":\"x\"}]}]"};
    for (int type = 0; type <= int(MessageGameType::PresentationReset); ++type) {
        if (MessageGameType(type) == MessageGameType::Award)
            continue;
        for (const QString& field : fields)
            for (const int count : {0, 1, 2, 3, 5, 7})
                Board().Do(MessageGameType(type), QStringList(count, field));
        Frames();
    }
    Receive({"awd`[{", "die`12", "sel`12", "die`4"});
    EXPECT_EQ(Network().phase, Phase::Game);
    EXPECT_EQ(Board().dyeList, QSet<int>{4});
    EXPECT_EQ(Board().SelectdPlayer, -1);
}

using Moderating = BoardTest;

TEST_F(Moderating, AStreamingModeratorSeesNoEchoesAtNightAndKeepsThoseOfTheDay) {
    Play({.ownSeat = 16});
    GameState::instance->StreamMode = true;
    Receive({"stt`3", "lba`در شب`4`True", "stt`1", "lba`در روز`4`True", "lik`16"});
    EXPECT_TRUE(isShown(Card(16).ActLike));
    Advance(9);
    EXPECT_FALSE(Shows("در شب"));
    EXPECT_TRUE(Shows("در روز"));
}

TEST_F(Moderating, AStreamingWatcherSeesNoEchoesAtNight) {
    room.OpenRoom({.simulated = 10});
    room.StartGame();
    room.SignIn();
    Network().WatchGame(room.Room().Record().ToDetails());
    room.Settle();
    GameState::instance->StreamMode = true;
    Receive({"stt`3", "lba`در شب`4`False", "stt`1", "lba`در روز`4`False"});
    EXPECT_FALSE(Shows("در شب"));
    EXPECT_TRUE(Shows("در روز"));
}

TEST_F(Moderating, ThePadLeavesTheTextsInSight) {
    DeliverArt();
    Play({.ownSeat = 16});
    const QString news =
        QString("دیشب در شهر صدای تیر شنیده شد و همسایه‌ها بیدار ماندند. ")
            .repeated(8);
    Receive({"txa`" + news + "`خبرهای دیشب از زبان راوی شهر`1`60000`", "txa`" + news + "``0`60000`"});
    for (int echo = 0; echo < 6; ++echo)
        Receive({QString("lba`شلیک کرد %1`4`False").arg(echo)});
    Look("game-moderator-texts");
    EXPECT_LE(boundsOf(FindShown("echoes")).bottom(), boundsOf(Board().SwipeUI).top() + 1);
}

TEST_F(Moderating, PausesAndResumes) {
    DeliverArt();
    Play({.ownSeat = 16});
    EXPECT_TRUE(isShown(Board().SwipeUI));
    Click("pauseGame");
    Click("resumeGame");
    EXPECT_THAT(Sent(), ElementsAre(MessageGame::CreateMessagePauseGame(), MessageGame::CreateMessageResumeGame()));
    Picture("game-moderator");
}

} // namespace
} // namespace Dravelin
