#include "game/board/GameSession.h"
#include "game/tools/UserPropertiesManager.h"
#include "interaction/feedback/InteractionResultView.h"
#include "interaction/offers/GenericOfferPresenter.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/rooms/Room.h"
#include "settings/Dal.h"
#include "settings/GameState.h"
#include "shell/UIManager.h"
#include "talk/room/MicrophoneRight.h"
#include "tests/support/interaction/NewerGameTest.h"

namespace Dravelin::NewScenariosClient {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

const QString IsOver = "این فرصت پایان یافته است.";
const QString MissedStart = "بدون شما شروع شده";
const QString IsComing = "در حال دریافت وضعیت بازی؛ کمی صبر کنید.";

class ScenarioBridge : public NewerGameTest {
protected:
    InteractionProjection NextWith(const QList<InteractionOffer>& offers) {
        InteractionProjection state = Next();
        state.Private->Domain.Offers = offers;
        return state;
    }
    static InteractionOffer Offer(const QString& ability, const QList<int>& targets = {}) {
        InteractionOffer offer = SampleOffer(ability, targets.isEmpty() ? OfferMode::Action : OfferMode::Player);
        offer.AbilityId = ability;
        offer.AllowedTargets = targets;
        return offer;
    }
    static InteractionControls Controls(const QStringList& commands) {
        return {.Id = 3, .Revision = 1, .Commands = commands};
    }
    bool HasExit() const { return isShown(Board().btnExitGame); }
    void Leave() {
        Network().LeftRoom();
        Frames();
    }
};

TEST_F(ScenarioBridge, OnlyTheRoomsAnswerMakesItsGameANewerOne) {
    struct Case {
        int scenario;
        InteractionCapabilityResponse answer;
        bool isNewer;
        bool hasSettings;
    };
    InteractionCapabilityResponse olderSettings = SampleAnswer({3}, {"pilot-settings"});
    olderSettings.SettingsOnly = true;
    olderSettings.RequestedScenarioId = 3;
    const InteractionCapabilityResponse refusal{.Error = "ConfigurationUnavailable"};
    for (const auto& [scenario, answer, isNewer, hasSettings] : {
             Case{8, SampleAnswer({8}), true, true},
             {8, SampleAnswer({9}), false, false},
             {12, SampleAnswer({9, 12}), true, true},
             {12, refusal, false, false},
             {3, SampleAnswer({12}, {"pilot-settings"}), false, false},
             {3, olderSettings, false, true},
             {4, olderSettings, false, false},
         }) {
        room.SitDown({.scenario = GameMode::Takavar});
        room.roomAnswers = false;
        room.Push("csn^" + QString::number(scenario));
        room.Push("icr^" + Encoded(answer));
        EXPECT_EQ(Scenarios().NewProtocolRoom(), isNewer) << scenario;
        EXPECT_EQ(NewScenarioClientBridge::ConfigurableRoom(), hasSettings) << scenario;
        room.roomAnswers = true;
        Leave();
        EXPECT_FALSE(Scenarios().NewProtocolRoom() || NewScenarioClientBridge::ConfigurableRoom());
    }
}

TEST_F(ScenarioBridge, AgreesWithTheRoomAnewAfterACutAndAChange) {
    room.SitDown({.scenario = 12, .isOwn = true});
    EXPECT_TRUE(Scenarios().NewProtocolRoom());
    room.Cut();
    EXPECT_TRUE(Scenarios().NewProtocolRoom());
    room.Reconnect();
    EXPECT_TRUE(Scenarios().NewProtocolRoom());

    for (const int scenario : {15, 2, 18}) {
        Network().DoChangeSenario(scenario);
        room.Settle();
        EXPECT_EQ(Scenarios().NewProtocolRoom(), scenario >= GameMode::FirstNewer);
        EXPECT_TRUE(NewScenarioClientBridge::ConfigurableRoom());
        EXPECT_TRUE(ScenarioCatalogState::Combined().IsConfigurable(scenario));
    }
}

TEST_F(ScenarioBridge, HoldsBackWhatIsShownOnceUntilTheRolesAreDealt) {
    StartNewer();
    EXPECT_FALSE(Find<GenericOfferPresenter>());
    InteractionProjection state = Next();
    state.Notice = InteractionNotice{
        .Id = 1, .Category = "info", .Header = "خبر", .Body = "یک نفر از بازی رفت", .DurationMs = 20'000};
    Send(state);
    EXPECT_FALSE(Find<GenericOfferPresenter>());
    GameSession::instance->RoleViewFinished();
    Frames();
    EXPECT_TRUE(Find<GenericOfferPresenter>());
    Leave();
    EXPECT_FALSE(Find<GenericOfferPresenter>());
}

TEST_F(ScenarioBridge, TheRoleCardsCoverNoGameThatGoesOn) {
    const GameSession& session = *GameSession::instance;
    StartNewer();
    Send(Next());
    EXPECT_FALSE(session.IsBoardShown()) << "the first day waits for them";
    InteractionProjection state = NextWith({});
    state.PublicState.Cycle = 2;
    Send(state);
    EXPECT_FALSE(session.IsBoardShown()) << "a game may begin with a night";
    state = NextWith({Offer("doctor.heal", {3})});
    Send(state);
    EXPECT_TRUE(session.IsBoardShown());
    Leave();

    StartNewer();
    state = Next();
    state.PublicState.Day = 2;
    Send(state);
    EXPECT_TRUE(session.IsBoardShown());
    Leave();

    room.SitDown({.scenario = 12});
    state = SampleState(12, 1);
    state.PublicState.Day = 2;
    room.PushCommand("ixs`" + Encoded(state));
    room.Push({"uri^4", "gst^[0,4]"});
    EXPECT_TRUE(session.IsBoardShown()) << "the state came before the start";
    EXPECT_TRUE(Find<GenericOfferPresenter>());
}

TEST_F(ScenarioBridge, AFloodBeforeTheBoardIsShownBringsANewLink) {
    StartNewer();
    for (int count = 0; count <= ScenarioGame::MostDeferred; ++count) {
        EXPECT_TRUE(Network().IsRoomLinkUp());
        InteractionProjection state = Next();
        state.OneShot = InteractionOneShot{.Id = count + 1};
        Send(state);
    }
    EXPECT_FALSE(Network().IsRoomLinkUp());
    room.Reconnect();
    Send(Next());
    EXPECT_TRUE(Network().IsRoomLinkUp());
}

TEST_F(ScenarioBridge, ADecisionOutlivesACutAndIsTakenOnce) {
    PlayNewer();
    const InteractionOffer skip = Offer("day.skip");
    Send(NextWith({skip}));
    Board().SkipTurnME();
    const QList<InteractionReply> sent = TakeReplies();
    ASSERT_THAT(sent, SizeIs(1));
    Board().SkipTurnME();
    EXPECT_THAT(TakeReplies(), IsEmpty());

    room.Cut();
    room.Reconnect();
    Board().SkipTurnME();
    EXPECT_THAT(TakeReplies(), IsEmpty()) << "nothing is known before the snapshot";
    Send(Next());
    const QList<InteractionReply> again = TakeReplies();
    ASSERT_THAT(again, SizeIs(1));
    EXPECT_EQ(again[0].CommandId, sent[0].CommandId);
    Settle(sent[0].CommandId, true);
    Advance(20, 0.5);
    EXPECT_THAT(TakeReplies(), IsEmpty());
}

TEST_F(ScenarioBridge, ATurnGoesOnWhenTheRoomRepeatsItsLastStateAfterACut) {
    PlayNewer();
    InteractionProjection state = NextWith({Offer("day.skip")});
    state.Private->MicrophoneAllowed = true;
    Send(state);
    room.Cut();
    room.Reconnect();
    EXPECT_FALSE(MicrophoneRight::instance->IsAllowed());
    Send(state);
    EXPECT_TRUE(MicrophoneRight::instance->IsAllowed());
    Board().SkipTurnME();
    EXPECT_THAT(TakeReplies(), SizeIs(1));
}

TEST_F(ScenarioBridge, ADecisionClosesWhatHidesTheTableFromThePlayer) {
    PlayNewer();
    Send(NextWith({}));
    for (const QString& page : {"roleHelp", "gameDetails"}) {
        Click(page);
        Advance(1);
        Send(NextWith({SampleOffer("over " + page, OfferMode::Choice)}));
        Advance(0.2);
        // An earlier answer goes out again for as long as the game has not taken it.
        TakeReplies();
        Click("بله");
        EXPECT_THAT(TakeReplies(), IsEmpty()) << "the press was meant for " << page.toStdString();
        Advance(0.4);
        Picture("bridge-decision-after-" + page);
        Click("بله");
        EXPECT_THAT(TakeReplies(), SizeIs(1)) << page.toStdString();
    }
    UserPropertiesManager& member = *UserPropertiesManager::instnce;
    member.ShowPanelProperties(&Card(4), 4);
    show(UIManager::instance->emojiPanel);
    Send(NextWith({SampleOffer("vote", OfferMode::Choice)}));
    EXPECT_FALSE(member.IsActive() || isShown(UIManager::instance->emojiPanel));

    Advance(0.6);
    Click("gameDetails");
    Advance(0.3);
    EXPECT_TRUE(FindShown("detailsList")) << "the player may look something up before they decide";
    Key(Qt::Key_Back);
    Click("بله");
    EXPECT_THAT(TakeReplies(), SizeIs(1));
}

TEST_F(ScenarioBridge, ADoubleTapAnswersOneQuestion) {
    PlayNewer();
    for (const bool isNextThere : {true, false}) {
        const InteractionOffer first = SampleOffer(isNextThere ? "vote" : "shot", OfferMode::Choice);
        const InteractionOffer next = SampleOffer(isNextThere ? "pact" : "shield", OfferMode::Choice);
        Send(NextWith(isNextThere ? QList{first, next} : QList{first}));
        Advance(1);
        TakeReplies();
        const QPointF yes = centreOf(FindShown("بله"));
        Click(yes);
        Send(NextWith({next}));
        Click(yes);
        EXPECT_THAT(TakeReplies(), SizeIs(1)) << isNextThere;
        Click("بله");
        EXPECT_THAT(TakeReplies(), SizeIs(1)) << isNextThere;
    }
}

TEST_F(ScenarioBridge, NewsAreReadBesideADecisionAndComeBackAfterIt) {
    PlayNewer();
    InteractionProjection state = NextWith({SampleOffer("vote", OfferMode::Choice)});
    state.Presentation =
        InteractionPresentationMessage{.Body = "رستم به شیرین شلیک کرد!", .Header = "شلیک", .Position = 1};
    Send(state);
    Picture("bridge-decision-beside-news");
    const QQuickItem* words = FindShown("wordsBelow");
    ASSERT_TRUE(words);
    EXPECT_THAT(SeatsBehind(words), IsEmpty());
    Key(Qt::Key_Back);
    EXPECT_FALSE(FindShown("closePanel") || FindShown("wordsBelow")) << "the question is in front";
    Click("closeMessageWindow");
    EXPECT_FALSE(Shows("شلیک کرد"));

    Send(NextWith({SampleOffer("pact", OfferMode::Choice)}));
    ASSERT_TRUE(FindShown("closePanel"));
    Leave();
    PlayNewer();
    InteractionProjection next = NextWith({});
    next.Presentation = state.Presentation;
    Send(next);
    EXPECT_TRUE(Shows("شلیک کرد") && !FindShown("wordsBelow")) << "the last game's question is gone";
}

TEST_F(ScenarioBridge, ATurnAndAVoteCloseWhatHidesTheTableFromThePlayer) {
    PlayNewer();
    InteractionProjection turn = NextWith({});
    turn.PublicState.Turn = 2;
    Click("gameDetails");
    Send(turn);
    EXPECT_FALSE(FindShown("detailsList"));
    Advance(1);
    Click("gameDetails");
    Send(NextWith({Offer("day.guest.volunteer")}));
    EXPECT_TRUE(FindShown("detailsList")) << "it is only an invitation";
    Send(NextWith({Offer("day.vote")}));
    EXPECT_FALSE(FindShown("detailsList"));
    Send(NextWith({Offer("day.vote")}));
    EXPECT_TRUE(FindShown("رأی می‌دهم"));
}

TEST_F(ScenarioBridge, AReplyWithoutAReceiptIsSentAgainThreeTimes) {
    PlayNewer();
    Send(NextWith({Offer("day.skip")}));
    Board().SkipTurnME();
    Advance(30, 0.5);
    EXPECT_THAT(TakeReplies(), SizeIs(1 + ScenarioGame::MostRetries));
}

TEST_F(ScenarioBridge, WhoseReplyGetsNoReceiptAtAllIsToldOnce) {
    PlayNewer();
    Send(NextWith({Offer("day.skip")}));
    Board().SkipTurnME();
    const QString notice = "پاسخی از بازی نرسید";
    EXPECT_FALSE(Shows(notice));
    ASSERT_TRUE(RunUntil([&] { return Shows(notice); }, 10));
    EXPECT_THAT(TakeReplies(), SizeIs(1 + ScenarioGame::MostRetries));
    Advance(10, 0.5);
    EXPECT_FALSE(Shows(notice));
}

TEST_F(ScenarioBridge, ARefusedPageOfTheResultsIsAskedForAFewTimesWithoutAWord) {
    PlayNewer();
    InteractionProjection state = Next();
    state.PublicState.Finished = true;
    state.Result = InteractionGameResult{.Winner = "Deraz", .WinnerId = 1, .PageCount = 3};
    for (int count = 0; count < 2; ++count) {
        Send(state);
        QSet<QUuid> requests;
        for (int step = 0; step < 60; ++step) {
            Advance(0.5);
            for (const InteractionReply& request : TakeReplies()) {
                Settle(request.CommandId, false, "Gone");
                requests += request.CommandId;
            }
            EXPECT_FALSE(Shows("این انتخاب پذیرفته نشد"));
        }
        EXPECT_EQ(requests.size(), InteractionResultView::MostRequests);
        EXPECT_FALSE(Shows("دریافت عملکردها…"));
        state = Next();
    }
}

TEST_F(ScenarioBridge, AnUnreadableStateOrReceiptDropsTheLinkAndTheGameGoesOn) {
    PlayNewer();
    for (const char* command : {"ixs`bm9uc2Vuc2U=", "ixa`bm9uc2Vuc2U="}) {
        room.PushCommand(command);
        EXPECT_FALSE(Network().IsRoomLinkUp()) << command;
        room.Reconnect();
        Send(NextWith({Offer("day.skip")}));
        Board().SkipTurnME();
        EXPECT_THAT(TakeReplies(), SizeIs(1)) << command;
    }
    const InteractionProjection old = Next();
    Send(old);
    room.PushCommand("ixs`" + Encoded(old));
    EXPECT_TRUE(Network().IsRoomLinkUp());
}

TEST_F(ScenarioBridge, TheClassicGesturesAnswerOffers) {
    PlayNewer();
    InteractionProjection state = NextWith({Offer("day.vote", {3, 5}), Offer("day.challenge.request"),
                                            Offer("day.challenge.grant", {6}), Offer("day.report.open", {7})});
    state.PublicState.Turn = 5;
    Send(state);
    Scenarios().SubmitOrdinaryVote();
    Scenarios().SubmitChallengeRequest();
    Board().moveChalangeToMe(&Card(6));
    Card(7).Report();
    QMap<QString, std::optional<int>> targets;
    for (const InteractionReply& reply : TakeReplies())
        targets[reply.OfferId] = reply.Target;
    EXPECT_EQ(targets,
              (QMap<QString, std::optional<int>>{
                  {"day.vote", 5}, {"day.challenge.request", {}}, {"day.challenge.grant", 6}, {"day.report.open", 7}}));

    state = NextWith({Offer("day.vote", {3})});
    Send(state);
    Scenarios().SubmitOrdinaryVote();
    ASSERT_THAT(TakeReplies(), IsEmpty()) << "it is under way";
    state = NextWith({Offer("day.vote", {3, 4})});
    state.PublicState.Turn = 7;
    Send(state);
    Scenarios().SubmitOrdinaryVote();
    EXPECT_TRUE(Shows(IsOver));
}

TEST_F(ScenarioBridge, AModeratorsCommandsAreControls) {
    PlayNewer(GameMode::FirstNewer, Seats::FirstModerator);
    InteractionProjection state = NextWith({});
    state.Private->Moderator = true;
    state.Private->Domain.Controls = Controls({"control.skip", "control.pause", "control.remove", "control.restore"});
    Send(state);
    Board().SkipTurnME();
    Network().PauseGame();
    auto& panel = *UserPropertiesManager::instnce;
    panel.ShowPanelProperties(&Card(4), 4);
    panel.Kill();
    panel.ShowPanelProperties(&Card(5), 5);
    panel.Live();
    const QList<InteractionReply> replies = TakeReplies();
    ASSERT_THAT(replies, SizeIs(4));
    EXPECT_EQ(replies[0].OfferId, "control.skip");
    EXPECT_EQ(replies[1].Choice, "yes");
    EXPECT_EQ(replies[2].Target, 4);
    EXPECT_EQ(replies[3].OfferId, "control.restore");
    Settle(replies[0].CommandId, false, "StaleControl");
    EXPECT_TRUE(Shows(IsOver));
}

/// Room management that allows one action.
struct Management : RoomManagementNeighbour {
    Management() {
        state.CanManageGame = true;
        state.Game.emplace();
        state.Game->AllowedActions = {"game.turn.skip"};
        state.Game->WindowId = 3;
    }
    const RoomManagement::RoomManagementState* Current() const override { return &state; }
    bool Allowed(const QString& action) const override {
        return state.CanManageGame && state.Game->AllowedActions.contains(action);
    }
    bool Send(const QString& action, std::optional<int>) override {
        actions += action;
        return actions.size() < 2;
    }
    RoomManagement::RoomManagementState state;
    QStringList actions;
};

TEST_F(ScenarioBridge, WhatRoomManagementAllowsGoesThere) {
    PlayNewer(GameMode::Zive, Seats::FirstModerator);
    const auto management = std::make_shared<Management>();
    Network().neighbours.management = management;
    InteractionProjection state = NextWith({});
    state.Private->Moderator = true;
    state.Private->Domain.Controls = Controls({"control.skip", "control.pause"});
    Send(state);
    Board().SkipTurnME();
    EXPECT_TRUE(Shows(IsComing)) << "it is about another game";
    management->state.Game->GameId = state.GameInstanceId;
    Board().SkipTurnME();
    Network().ResumeGame();
    EXPECT_THAT(management->actions, ElementsAre("game.turn.skip"));
    ASSERT_THAT(TakeReplies(), SizeIs(1));
    management->state.Game->WindowId = 4;
    Board().SkipTurnME();
    EXPECT_THAT(management->actions, SizeIs(1));

    management->state.CanManageGame = false;
    Board().SkipTurnME();
    EXPECT_THAT(management->actions, SizeIs(1));
    EXPECT_THAT(TakeReplies(), SizeIs(1)) << "a skip that management does not take is a control";
}

TEST_F(ScenarioBridge, WhatRoomManagementAllowsMayComeAfterTheState) {
    PlayNewer(GameMode::FirstNewer, Seats::FirstModerator);
    const auto management = std::make_shared<Management>();
    Network().neighbours.management = management;
    InteractionProjection state = NextWith({});
    state.PublicState.Paused = true;
    Send(state);
    EXPECT_FALSE(Board().canResume);
    management->state.Game->AllowedActions = {"game.resume"};
    ++management->state.Sequence;
    Frames();
    EXPECT_TRUE(Board().canResume) << "a game that is paused sends nothing more";
}

TEST_F(ScenarioBridge, AGameEndsWithItsResultsAndTheNextKnowsNothingOfThem) {
    PlayNewer();
    InteractionProjection state = Next();
    state.PublicState.Finished = true;
    state.Result = InteractionGameResult{.Winner = "Deraz", .WinnerId = 1, .PageCount = 1};
    Send(state);
    room.PushCommands({"awd`nonsense", R"(awd`[{"roomIdNumber":3,"RoleID":4,"countGem":7}])"});
    room.Push("gfn^");
    EXPECT_EQ(Network().phase, Phase::Resault);
    EXPECT_EQ(Board().WinnerID, 1);
    ASSERT_THAT(Board().awards, SizeIs(1));
    EXPECT_FALSE(Dal::GetBackToGameActivated());

    Leave();
    PlayNewer(12);
    EXPECT_EQ(Network().phase, Phase::Game);
    EXPECT_TRUE(Board().awards.isEmpty() && Board().WinnerID == -1);
    Leave();
    Play();
    EXPECT_FALSE(Find<GenericOfferPresenter>());
}

TEST_F(ScenarioBridge, WhoeverLosesTheRoomWhileTheEndPlaysStillSeesTheResults) {
    for (const bool isGone : {false, true}) {
        PlayNewer();
        InteractionProjection state = Next();
        state.PublicState.Finished = true;
        state.Result = InteractionGameResult{.Winner = "Deraz", .WinnerId = 1, .PageCount = 1};
        state.PresentationSequence = {{.Message = {.Body = "پایان", .DurationMs = 10'000}}};
        Send(state);
        EXPECT_EQ(Network().phase, Phase::Game);
        if (isGone)
            room.Push("rrd^" + GuidText(room.Room().Record().roomIdentity));
        else
            room.Cut();
        Frames();
        EXPECT_EQ(Network().phase, Phase::Resault) << isGone;
        Leave();
    }
}

TEST_F(ScenarioBridge, AGameWithoutResultOrStateStillOffersTheExit) {
    PlayNewer();
    EXPECT_FALSE(HasExit());
    for (int count = 0; count < 4; ++count) {
        room.Cut();
        room.Reconnect();
        Advance(4);
    }
    EXPECT_TRUE(HasExit()) << "the link comes back, but no state";
    Send(Next());
    EXPECT_FALSE(HasExit());

    InteractionProjection state = Next();
    Send(state);
    room.Cut();
    room.Reconnect();
    Send(state);
    Advance(16);
    EXPECT_FALSE(HasExit()) << "the last state once more shows that the game goes on";

    state = Next();
    state.PublicState.Finished = true;
    Send(state);
    EXPECT_TRUE(HasExit());
    Leave();

    StartNewer(12);
    GameSession::instance->RoleViewFinished();
    Advance(16);
    EXPECT_TRUE(HasExit()) << "no state has ever come";
    Leave();

    PlayNewer();
    room.Cut();
    room.Reconnect();
    room.Push("icr^nonsense");
    Send(Next());
    Advance(16);
    EXPECT_TRUE(HasExit()) << "nothing is agreed any more";
    EXPECT_FALSE(Shows("به اتمام رسیده")) << "its states still come";
}

TEST_F(ScenarioBridge, TheNextGameOfTheSameRoomBeginsAfresh) {
    PlayNewer();
    InteractionProjection state = Next();
    state.PublicState.Players[0].IsDead = true;
    state.PublicState.Finished = true;
    state.Result = InteractionGameResult{.Winner = "Deraz", .WinnerId = 1, .PageCount = 1};
    Send(state);
    const int seat = state.PublicState.Players[0].Seat;
    EXPECT_TRUE(Card(seat).dye);
    EXPECT_EQ(Network().phase, Phase::Resault);

    room.Push("gst^[0,4]");
    GameSession::instance->RoleViewFinished();
    Frames();
    EXPECT_EQ(Network().phase, Phase::Game);
    EXPECT_FALSE(Card(seat).dye);
    InteractionProjection latePage = Next();
    state = SampleState(GameMode::FirstNewer, 1);
    state.GameInstanceId = QUuid::createUuid();
    Send(state);
    EXPECT_TRUE(Find<GenericOfferPresenter>());

    room.PushCommand("ixs`" + Encoded(latePage));
    EXPECT_EQ(Network().phase, Phase::Game);
    state = Next();
    state.PublicState.Players[0].IsDead = true;
    Send(state);
    EXPECT_TRUE(Card(seat).dye) << "a page of the last game's results has not replaced this one";
}

TEST_F(ScenarioBridge, AGameThatBeganWithoutThePlayerSaysSoOnce) {
    room.SitDown({.scenario = 12});
    InteractionProjection state = SampleState(12, 0);
    for (int count = 0; count <= ScenarioGame::MostDeferred; ++count) {
        ++state.Sequence;
        state.OneShot = InteractionOneShot{.Id = count + 1};
        room.PushCommand("ixs`" + Encoded(state));
    }
    EXPECT_FALSE(Shows(MissedStart));
    Advance(RoomConnection::StartSeconds);
    EXPECT_TRUE(Shows(MissedStart));
    EXPECT_TRUE(Network().IsRoomLinkUp());
    EXPECT_FALSE(Find<GenericOfferPresenter>());
}

TEST_F(ScenarioBridge, AStateJustBeforeTheStartMeansNoMissedGame) {
    room.SitDown({.scenario = 12});
    room.Push({"gsl^", "uri^4"});
    room.PushCommand("ixs`" + Encoded(SampleState(12, 1)));
    room.Push("gst^[0,4]");
    Advance(RoomConnection::StartSeconds);
    EXPECT_FALSE(Shows(MissedStart));
}

TEST_F(ScenarioBridge, ALocalGameIsPlayedToItsResultsAcrossACutAndARestart) {
    for (const int scenario : {GameMode::FirstNewer, GameMode::Zive}) {
        SCOPED_TRACE(scenario);
        room.Use(servers->Get<Local::GameServers>().OpenRoom(
            {.record = {.name = "میز", .MaxUser = 16, .CreatorUsername = "host", .SenarioIndex = scenario},
             .clocks = {1000, 1000, 2000, 1000, 1000, 3000, 2000, 2000}}));
        room.Enter();
        Network().JoinRoom(room.Room().Record().id, {});
        room.Settle();
        ASSERT_TRUE(room.Room().StartGame());
        ASSERT_TRUE(RunUntil([] { return Network().phase == Phase::Game; }));
        GameSession::instance->RoleViewFinished();
        ASSERT_TRUE(RunUntil([&] { return Find<GenericOfferPresenter>(); }));
        room.Cut();
        room.Reconnect();

        Restart();
        LoadRoomScene();
        room.SignIn();
        Network().BackToLastGame();
        ASSERT_TRUE(RunUntil([&] { return Find<GenericOfferPresenter>(); }));
        for (int turn = 0; turn < 1000 && Network().phase != Phase::Resault; ++turn) {
            Advance(0.5, 0.1);
            room.Settle();
        }
        ASSERT_EQ(Network().phase, Phase::Resault);
        EXPECT_FALSE(Board().awards.isEmpty());
        EXPECT_FALSE(Dal::GetBackToGameActivated());
        Leave();
    }
}

TEST_F(ScenarioBridge, OnlyWhomTheStateNamesIsSeenSpeaking) {
    PlayNewer();
    InteractionProjection state = Next();
    state.Private->HideSpeakerIdentities = true;
    state.Private->AudibleMicrophones = {4};
    Send(state);
    room.Push({"mco^4", "mco^5"});
    EXPECT_TRUE(Network().MemberAt(4)->IsMicOpen);
    EXPECT_FALSE(Network().MemberAt(5)->IsMicOpen);
    Leave();

    PlayNewer(GameMode::Zive);
    state = Next();
    state.MicrophoneIndicators = InteractionMicrophoneIndicators{.VisibleMask = 0b110000, .OpenMask = 0b100000};
    Send(state);
    EXPECT_TRUE(Network().MemberAt(5)->IsMicOpen);
    EXPECT_TRUE(Scenarios().MayDisplaySpeaker(4));
    EXPECT_FALSE(Scenarios().MayDisplaySpeaker(3));
}

} // namespace
} // namespace Dravelin::NewScenariosClient
