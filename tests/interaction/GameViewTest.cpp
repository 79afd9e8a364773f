#include "game/actions/GamePlaySwipeManager.h"
#include "game/board/GameSession.h"
#include "media/roles/SelfRoleUi.h"
#include "talk/room/MicrophoneRight.h"
#include "tests/support/interaction/NewerGameTest.h"

namespace Dravelin::NewScenariosClient {
namespace {

class GameView : public NewerGameTest {
protected:
    void Begin(int scenario = 10) {
        StartNewer(scenario);
        GameSession::instance->RoleViewFinished();
        m_state = Next();
        Own().Domain.KnownRoles.clear();
        Own().Domain.Offers.clear();
    }
    InteractionPublicState& Shown() { return m_state.PublicState; }
    InteractionRecipientState& Own() { return *m_state.Private; }
    void Send() {
        NewerGameTest::Send(m_state);
        m_state = Next();
    }
    static InteractionOffer Offer(const QString& ability) {
        InteractionOffer offer = SampleOffer(ability, OfferMode::Action);
        offer.AbilityId = ability;
        return offer;
    }
    QString Caption() { return textOf(Board().txtTimerDetailGame); }

    InteractionProjection m_state;
};

TEST_F(GameView, TheBoardFollowsTheState) {
    DeliverArt();
    Begin();
    Shown().Day = 2;
    Shown().Turn = 5;
    Shown().Step = "Speech";
    Shown().Players[4].IsDead = true;
    Shown().Players[7].Disconnected = true;
    Shown().ReactionsAllowed = true;
    Shown().Ui = InteractionDayUi{.ChallengeRequesters = {1, 3}, .ChallengeRecipient = 3};
    Send();
    Advance(2);
    EXPECT_TRUE(IsOnSpeakingSpot(5));
    EXPECT_TRUE(Card(4).dye && isShown(Card(7).ActInternetState));
    EXPECT_TRUE(isShown(Card(1).ActChalenge) && !isShown(Card(1).ImageGetChalesh));
    EXPECT_TRUE(isShown(Card(3).ImageGetChalesh));
    EXPECT_EQ(textOf(Board().txtTimerGame), "28");
    EXPECT_EQ(Caption(), "زمان نوبت");
    EXPECT_TRUE(isShown(Board().SwipeUI));
    Look("newer-day");

    Shown().Turn = Seats::None;
    Shown().Ui = InteractionDayUi{.VoteDisplayActive = true,
                                  .BallotCandidates = {1, 6, 8, 9},
                                  .Votes = {{1, 2}, {6, 7}, {8, 5}},
                                  .CurrentVoters = {0, 7},
                                  .VoteStatus = {{6, VoteOutcome::Exit}, {8, VoteOutcome::Defence}},
                                  .DangActive = true,
                                  .DangChoices = {{0, 6}, {5, 8}}};
    Own().Domain.Offers = {Offer("day.vote")};
    Send();
    EXPECT_EQ(textOf(Card(6).ActVoteCount), "7");
    EXPECT_EQ(valueOf(Card(6).ActVoteCount, "color").value<QColor>(), Card(6).voteForDeadColour);
    EXPECT_EQ(valueOf(Card(8).ActVoteCount, "color").value<QColor>(), Card(8).voteConfirmedColour);
    EXPECT_EQ(valueOf(Card(1).ActVoteCount, "color").value<QColor>(), Card(1).voteOpenColour);
    EXPECT_TRUE(isShown(Card(9).ActVoteCount) && !isShown(Card(5).ActVoteCount));
    EXPECT_TRUE(isShown(Card(0).ActVote) && !isShown(Card(1).ActChalenge));
    EXPECT_EQ(textOf(Card(5).panelDangVote), "9");
    EXPECT_EQ(Caption(), "رأی‌گیری");
    Look("newer-vote");
    Click("رأی می‌دهم");
    EXPECT_FALSE(isShown(Board().btnExitGame));

    Shown().Ui.reset();
    Shown().Cycle = 2;
    Shown().Section = 1;
    Shown().Players[2].IsDead = true;
    Own().Domain.Offers.clear();
    Send();
    EXPECT_EQ(Board().time, GameTime::DerazTeam);
    EXPECT_TRUE(Layout().isNight && Board().isLocalPlayerDye && isShown(Board().btnExitGame));
    EXPECT_FALSE(isShown(Card(6).ActVoteCount) || isShown(Card(5).panelDangVote) || isShown(Board().SwipeUI));
    EXPECT_FALSE(FindShown("رأی می‌دهم"));
    Look("newer-night");
}

TEST_F(GameView, TheButtonsFollowWhatIsOffered) {
    Begin();
    Shown().Turn = 2;
    Shown().Step = "Speech";
    Own().MicrophoneAllowed = true;
    Own().Domain.Offers = {Offer("day.skip"), Offer("day.challenge.request")};
    Send();
    EXPECT_TRUE(Board().canSkip && !Board().canPause && isShown(Board().SwipeUI));
    EXPECT_TRUE(Token(MessageGameType::Support) && Token(MessageGameType::Hate));
    EXPECT_TRUE(Shows("نوبت شماست"));

    Shown().Ui = InteractionDayUi{.VoteDisplayActive = true, .VoteTarget = 2};
    Own().MicrophoneAllowed = false;
    Own().Domain.Offers.clear();
    Send();
    EXPECT_TRUE(Shows("دیگران دربارهٔ شما رأی می‌دهند")) << "to be voted on is no turn";
    EXPECT_FALSE(Shows("نوبت شماست"));
    Shown().Ui.reset();
    Own().MicrophoneAllowed = true;

    Own().Domain.Offers.clear();
    Own().Domain.Controls = {.Id = 1, .Revision = 1, .Commands = {"control.pause", "control.skip"}};
    Send();
    EXPECT_TRUE(Board().canSkip && Board().canPause && !Board().canResume && !isShown(Board().SwipeUI));
    Shown().Paused = true;
    Send();
    EXPECT_TRUE(!Board().canPause && Board().canResume);
    EXPECT_FALSE(Token(MessageGameType::Support));
    EXPECT_EQ(Caption(), "بازی متوقف است");

    room.Cut();
    Frames();
    EXPECT_FALSE(Board().canSkip || Board().canResume || MicrophoneRight::instance->IsAllowed());
    EXPECT_EQ(Caption(), "در حال اتصال…");
    Network().LeftRoom();
    EXPECT_TRUE(componentOf<GamePlaySwipeManager>(Board().SwipeUI)->EnableSwipeRight)
        << "the next game may be a classic one";
}

TEST_F(GameView, TheVoteButtonSaysWhomTheVoteIsAbout) {
    Begin(15);
    InteractionOffer vote = Offer("namayande.exit-vote");
    for (const char* header : {"خروج رستم", "خروج شیرین"}) {
        vote.Header = header;
        ++vote.WindowId;
        Own().Domain.Offers = {vote};
        Send();
        EXPECT_TRUE(Shows(header));
    }
}

TEST_F(GameView, EventsOfATurnEndWithIt) {
    Begin();
    Shown().Turn = 5;
    const auto happens = [&](const QString& kind, std::optional<int> actor, std::optional<int> target = {},
                             std::optional<int> value = {}) {
        m_state.Event = {.Kind = kind, .Actor = actor, .Target = target, .Value = value};
        Send();
    };
    happens("ChallengeRequested", 3);
    happens("ChallengeGranted", 5, 3);
    happens("VoteCast", 7);
    happens("ChallengePanel", {}, {}, 1);
    EXPECT_TRUE(isShown(Card(3).ImageGetChalesh) && isShown(Card(7).ActVote));
    happens("ChallengePanel", {}, {}, -1);
    EXPECT_FALSE(isShown(Card(3).ActChalenge));
    Shown().Turn = 6;
    happens("VoteCast", 8);
    EXPECT_TRUE(isShown(Card(8).ActVote) && !isShown(Card(7).ActVote)) << "the event belongs to the new turn";
}

TEST_F(GameView, AnAnnouncedOrderIsDrawnOnce) {
    DeliverArt();
    Begin();
    const auto isDrawn = [&] { return isShown(findElement(GameSession::instance->placeInteraction, "turnOrder")); };
    Shown().Ui = InteractionDayUi{.OrderId = "first", .OrderedSeats = {1, 2, 3}};
    Send();
    EXPECT_FALSE(isDrawn()) << "it stood already";
    Shown().Ui = InteractionDayUi{.OrderId = "second", .OrderedSeats = {3, 4, 4, 5, 6, 7, 8, 9, 0, 1, 2}};
    Send();
    Advance(1.2);
    Send();
    EXPECT_TRUE(isDrawn());
    Picture("newer-turn-order");
    Advance(1.2);
    EXPECT_FALSE(isDrawn());
    Send();
    EXPECT_FALSE(isDrawn());
    Shown().Ui = InteractionDayUi{.OrderId = "next day", .OrderedSeats = {4, 5, 6}};
    Send();
    Advance(1.2);
    EXPECT_TRUE(isDrawn());
    Picture("newer-turn-order-again");
    Advance(1.3);
    EXPECT_FALSE(isDrawn());
    Shown().Ui = InteractionDayUi{.OrderId = "third", .OrderedSeats = {3, 14}};
    Send();
    EXPECT_FALSE(isDrawn()) << "a free seat has no place";
}

TEST_F(GameView, KnownRolesStandBesideTheClockAndForAWhileOnTheCards) {
    DeliverArt();
    Begin(8);
    Shown().Cycle = 2;
    Own().Domain.KnownRoles = {{2, 1}, {5, 2}};
    Send();
    EXPECT_EQ(Network().RoleIndex, 1);
    EXPECT_FALSE(SelfRoleUi::NeedsAssignment(GameSession::instance->imgRole));
    EXPECT_TRUE(Card(5).IsShowRoleActivated());
    Look("newer-roles");
    Advance(24);
    Send();
    EXPECT_FALSE(Card(5).IsShowRoleActivated()) << "a known role is not shown again";

    m_state.Event = {.Kind = "BossAppointment"};
    Send();
    EXPECT_TRUE(Card(5).IsShowRoleActivated()) << "but once more to the boss who must go";
    Own().Domain.KnownRoles.remove(5);
    Send();
    EXPECT_FALSE(Card(5).IsShowRoleActivated());

    Own().Domain.KnownRoles[5] = 2;
    Send();
    Advance(24);
    Shown().Finished = true;
    Send();
    EXPECT_TRUE(Card(5).IsShowRoleActivated()) << "the end shows everybody's role";
}

TEST_F(GameView, TheClockAloneMakesAndDestroysNoElement) {
    Begin();
    Shown().Turn = 2;
    Shown().Step = "Speech";
    Own().MicrophoneAllowed = true;
    Shown().Ui = InteractionDayUi{.Votes = {{1, 2}}, .CurrentVoters = {4}};
    Own().Domain.KnownRoles = {{2, 1}, {5, 2}};
    Own().Domain.Offers = {Offer("day.vote"), Offer("day.skip")};
    for (int number = 0; number < 8; ++number) {
        Own().Domain.Offers += Offer(QString("ability.%1").arg(number));
        Own().Domain.Offers.last().Trigger = OfferTrigger::Drop;
    }
    Send();
    Advance(2);
    const auto elements = [&] { return stage->Scene()->findChildren<QQuickItem*>(); };
    const QList<QQuickItem*> before = elements();
    Shown().RemainingMs -= 1'000;
    Send();
    EXPECT_EQ(elements(), before);
}

TEST_F(GameView, AbsurdStatesLeaveTheBoardWhole) {
    Begin();
    Shown().Day = Shown().Turn = Shown().Section = std::numeric_limits<int>::max();
    Shown().RemainingMs = Shown().SoundEffect = std::numeric_limits<int>::max();
    Own().Domain.KnownRoles = {{-5, 3}, {2, std::numeric_limits<int>::max()}, {900, -1}};
    m_state.Event = {.Kind = "ChallengeGranted", .Target = std::numeric_limits<int>::min()};
    Send();
    Frames(3);
    EXPECT_EQ(textOf(Board().txtTimerGame), "2147484");
    EXPECT_EQ(Board().SelectdPlayer, Seats::None);
    Shown().Turn = std::numeric_limits<int>::min();
    Shown().Players.clear();
    Send();
}

} // namespace
} // namespace Dravelin::NewScenariosClient
