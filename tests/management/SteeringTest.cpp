#include "game/actions/GamePlaySwipeManager.h"
#include "game/actions/ItemMoveSelect.h"
#include "game/actions/PromptPanels.h"
#include "game/board/ActionPanels.h"
#include "game/board/GamePlayManager.h"
#include "game/board/GameSession.h"
#include "game/tools/UserPropertiesManager.h"
#include "localserver/rooms/Room.h"
#include "protocol/AccessType.h"
#include "table/cards/GameItem.h"
#include "tests/management/ManagedRoomTest.h"

#include <private/qquickwindow_p.h>

namespace Dravelin::RoomManagementClient {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// A classic game on the shared kernel, whose every state and command comes from the test.
class SteeringTest : public ManagedRoomTest {
public:
    SteeringTest() {
        Tap("joinRoom");
        Expect("a seat", [] { return Network().isJoined(); });
        driver.StartGame();
        GameSession::instance->RoleViewFinished();
        room->Answer(MessageType::RoomManagementRequest, [this](Local::Peer& peer, const RoomMessage& message) {
            requests += NewScenariosClient::InteractionCodec::Decode<RoomManagement::RoomManagementRequest>(
                message.Text(0), RoomManagement::MaximumCommandBytes);
            peer.Send(Packet(
                MessageType::RoomManagementReceipt,
                RoomManagement::RoomManagementReceipt{.RequestId = requests.last().RequestId, .Accepted = true}));
            return true;
        });
        state = *Bridge().Current();
        state.SharedKernel = true;
        state.CanManageGame = true;
        state.Phase = "game";
        state.Game = {.GameId = QUuid::createUuid(), .WindowId = 7, .TotalMs = 40'000, .RemainingMs = 30'000};
    }

    RoomManagementGameState& Game() { return *state.Game; }
    void Tell() {
        ++state.Sequence;
        ++state.Revision;
        Send(state);
        Frames(2);
    }
    void Command(const QStringList& commands) {
        driver.PushCommands(commands);
        Frames();
    }
    /// Opens the panel on that seat's player, and confirms the action.
    void Choose(const QString& action, int seat) {
        Click(Board().CardAt(seat).element());
        Click(action);
        Click("confirmManagement");
        driver.Settle();
        Key(Qt::Key_Escape);
    }
    static GamePlayManager& Board() { return *GamePlayManager::instance; }

    RoomManagementState state;
    QList<RoomManagement::RoomManagementRequest> requests;
};

TEST_F(SteeringTest, TheModeratorLimitsAPlayerAndLiftsIt) {
    Game().AllowedActions = QStringList{
        "game.ability.add-day", "game.ability.clear", "game.vote.add-day", "game.vote.clear", "game.kill-night.add",
        "game.time.add",        "game.time.subtract", "game.section.skip", "game.phase.next", "game.kill-night.remove"};
    Tell();
    Click(Board().CardAt(2).element());
    Look("steer-player");
    Click("game.vote.add-day");
    Look("steer-confirm");
    EXPECT_TRUE(Shows("افزودن یک روز محدودیت رأی — بازیکن شماره 3"));
    Click("confirmManagement");
    driver.Settle();
    ASSERT_EQ(requests.size(), 1);
    EXPECT_EQ(requests[0].Action, "game.vote.add-day");
    EXPECT_EQ(requests[0].TargetSeat, 2);
    EXPECT_EQ(requests[0].GameId, Game().GameId);
    EXPECT_EQ(requests[0].WindowId, 7);
    Key(Qt::Key_Escape);

    Click("gameLimits");
    EXPECT_TRUE(Shows("محدودیت یا خروج برنامه‌ریزی‌شده‌ای وجود ندارد."));
    Game().Limits = {{.Seat = 4, .KillNightPending = true}, {.Seat = 2, .AbilityDays = 2, .VoteDays = 1}};
    Tell();
    Look("steer-limits");
    Click("بازیکن 3 — رأی: 1 روز؛ رفع");
    EXPECT_FALSE(FindShown("بازیکن 5 — خروج پایان شب؛ لغو")->isEnabled());
    driver.Settle();
    EXPECT_EQ(requests.last().Action, "game.vote.clear");
    EXPECT_EQ(requests.last().TargetSeat, 2);
    Click("بازیکن 5 — خروج پایان شب؛ لغو");
    driver.Settle();
    EXPECT_EQ(requests.last().Action, "game.kill-night.remove");
    state.CanManageGame = false;
    Tell();
    EXPECT_FALSE(FindShown("gameLimits") || Shows("خروج پایان شب"));
}

TEST_F(SteeringTest, WhatAModeratorLosesLeavesNoHoleInThePlayerPanel) {
    const auto height = [&] {
        Click(Board().CardAt(2).element());
        Advance(0.5);
        const qreal panel = UserPropertiesManager::instnce->panelAge->parentItem()->height();
        Key(Qt::Key_Escape);
        return panel;
    };
    const qreal before = height();
    Game().AllowedActions = QStringList{"game.time.add", "game.phase.next"};
    Tell();
    EXPECT_GT(height(), before);
    Game().AllowedActions.clear();
    Tell();
    EXPECT_EQ(height(), before);
}

TEST_F(SteeringTest, AClockThatStartsOrEndsMovesNothingUnderTheModeratorsFinger) {
    const auto ageForm = [&] {
        Tell();
        Click(Board().CardAt(2).element());
        Advance(0.5);
        const QPointF place = UserPropertiesManager::instnce->panelAge->mapToScene({});
        Key(Qt::Key_Escape);
        return place;
    };
    Game().AllowedActions =
        QStringList{"game.ability.add-day", "game.ability.clear", "game.vote.add-day", "game.vote.clear",
                    "game.kill-night.add",  "game.section.skip",  "game.phase.next"};
    const QPointF before = ageForm();
    Game().AllowedActions += {"game.time.add", "game.time.subtract"};
    EXPECT_EQ(ageForm(), before);
}

TEST_F(SteeringTest, WhomAModeratorPutsIntoTheVoiceGroupCanBeLeftToIt) {
    state.AccessType = AccessType::Observer;
    Tell();
    const auto press = [&](const QString& tile) {
        Click(Board().CardAt(2).element());
        Click(tile);
        driver.Settle();
    };
    room->LetSpeak(2, true);
    press("ورود به گروه صدا");
    EXPECT_TRUE(room->IsHeard(2, {.id = 3}));
    press("گروه صدا");
    EXPECT_FALSE(room->IsHeard(2, {.id = 3}));
    Look("steer-voice-group");
    EXPECT_TRUE(valueOf(FindShown("gameVoiceGroup"), "lit").toBool());
}

TEST_F(SteeringTest, AtNightAPlayerReadsThatTheAbilitiesAreBlocked) {
    Command({"stt`2"});
    EXPECT_TRUE(Shows("شهر در خواب است"));
    Game().SelfAbilitiesBlocked = true;
    Tell();
    EXPECT_TRUE(Shows("گرداننده قابلیت‌های شما را بسته است"));
    Look("steer-abilities-blocked");
}

TEST_F(SteeringTest, ACommandForAnEarlierMomentIsNotSent) {
    Game().AllowedActions = QStringList{"game.time.subtract", "game.phase.next"};
    Tell();
    Click(Board().CardAt(2).element());
    Click("game.phase.next");
    Game().WindowId = 8;
    Game().RemainingMs = 10'000;
    Tell();
    EXPECT_FALSE(FindShown("confirmManagement"));
    EXPECT_FALSE(FindShown("game.time.subtract")->isEnabled()) << "no more than one step is left";
    EXPECT_THAT(requests, IsEmpty());
}

TEST_F(SteeringTest, TheRoomsClockStandsInForTheTimer) {
    const auto shown = [] { return textOf(Board().txtTimerGame); };
    const auto share = [] { return valueOf(Board().imageTimeRemaining, "share").toDouble(); };
    Board().StartTimer(3);
    Tell();
    EXPECT_EQ(shown(), "30");
    EXPECT_NEAR(share(), 0.75, 0.03);
    Look("steer-clock");
    Advance(10, 0.1);
    EXPECT_EQ(shown(), "20");
    EXPECT_NEAR(share(), 0.5, 0.03);
    Game().ClockPaused = true;
    Tell();
    Advance(10);
    EXPECT_EQ(shown(), "30");
    Look("steer-paused");
    Advance(5);
    EXPECT_TRUE(RunUntil([&] {
        const bool isStill = !QQuickWindowPrivate::get(stage->Window())->dirtyItemList;
        stage->Window()->grabWindow();
        return isStill;
    })) << "a still board draws nothing";
    driver.Cut();
    Frames();
    EXPECT_GT(Board().timerVal, 20) << "it went on unseen";
    EXPECT_EQ(shown(), QString::number(qRound(Board().timerVal)));
    EXPECT_EQ(share(), 0);
}

TEST_F(SteeringTest, WhatTheRoomBlocksLeavesTheBoard) {
    using enum MessageGameType;
    const auto tokens = [] {
        QList<MessageGameType> types;
        for (const ItemMoveSelect* token : componentsInChildren<ItemMoveSelect>(Board().parentAction))
            types += token->ActionType;
        return types;
    };
    const auto votes = [] { return componentsInChildren<Dravelin::Vote>(Board().parentAction).size(); };
    const QString offer = "tac`" + WriteRecord(QList<ActionList>{{FireDeraz}, {RescuePezeshk, {{{}, "1"}}}});
    const QStringList questions{offer, "sbv", "mqs", "vnc`1`2", "rpq`2`1`5"};
    const PromptPanels& panels = *Board().panels;
    const auto open = [&] {
        return QList<bool>{panels.mohafezQuestion->IsActive(), panels.voteNotcompleteManager->IsActive(),
                           panels.reportAnswer->IsActive()};
    };

    Tell();
    Command(questions);
    EXPECT_THAT(tokens(), ElementsAre(FireDeraz, RescuePezeshk));
    EXPECT_EQ(votes(), 1);
    EXPECT_THAT(open(), ElementsAre(true, true, true));

    Game().SelfAbilitiesBlocked = Game().SelfVotesBlocked = true;
    Game().SelfCommonActions = QStringList{"FireDeraz", "VoteIs"};
    Game().SelfChallengeRequestAllowed = false;
    for (const char* moment : {"shown already", "asked anew"}) {
        Tell();
        EXPECT_THAT(tokens(), ElementsAre(FireDeraz)) << moment;
        EXPECT_EQ(votes(), 0) << moment;
        EXPECT_THAT(open(), ElementsAre(false, true, false)) << moment;
        Command({"cap"});
        Command(questions);
    }
    const auto* pad = componentOf<GamePlaySwipeManager>(Board().SwipeUI);
    EXPECT_FALSE(pad->EnableSwipeRight);
    Game().SelfChallengeRequestAllowed.reset();
    Tell();
    EXPECT_TRUE(pad->EnableSwipeRight);
}

TEST_F(SteeringTest, APlayerDoesNotReactAtNightNorAModeratorSkipWhatMayNotBeSkipped) {
    Command({"era`True", "sel`" + QString::number(Network().MyIdInRoom())});
    Tell();
    driver.TakeSent();
    EXPECT_FALSE(FindShown("پایان نوبت")->isEnabled());
    Board().SkipTurnME();
    Game().AllowedActions = QStringList{"game.turn.skip"};
    Tell();
    Click("پایان نوبت");
    EXPECT_EQ(driver.TakeCommands().size(), 1);

    Command({"usl`" + QString::number(Network().MyIdInRoom()), "era`True"});
    EXPECT_TRUE(isShown(Board().SwipeUI));
    Game().Phase = "Night";
    Tell();
    EXPECT_FALSE(isShown(Board().SwipeUI));

    // The day's commands may come before the room's state of the day, and its first turn may be the player's own.
    Command({"era`False", "stt`1", "era`True"});
    Command({"sel`" + QString::number(Network().MyIdInRoom())});
    Game().Phase = "Day";
    Tell();
    Command({"usl`" + QString::number(Network().MyIdInRoom())});
    EXPECT_TRUE(isShown(Board().SwipeUI));
}

TEST_F(SteeringTest, TheSharedKernelReplacesMessagesAndResetsWhatPasses) {
    const QStringList messages{"txa`first``1`5000`", "txa`second``1`5000`"};
    const PanelMessage& panel = *Board().panels->panelMessage;
    state.SharedKernel = false;
    Tell();
    Command(messages);
    EXPECT_THAT(panel.bodies, ElementsAre("first", "second"));
    Command({"prs"});
    EXPECT_TRUE(panel.IsActive());
    state.SharedKernel = true;
    Tell();
    Command(messages);
    EXPECT_THAT(panel.bodies, ElementsAre("second"));
    Command({"prs"});
    EXPECT_FALSE(panel.IsActive());
}

} // namespace
} // namespace Dravelin::RoomManagementClient
