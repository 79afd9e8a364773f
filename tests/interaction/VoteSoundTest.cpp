/*
 * Feeds vote counts to a tracker one state at a time and checks that a sound is due when the count
 * rises within a ballot, but not for the first state of a game.
 */
#include "interaction/board/VoteSoundTracker.h"
#include "tests/protocol/InteractionSamples.h"

#include <gtest/gtest.h>

namespace Dravelin::NewScenariosClient {
namespace {

constexpr int Target = 5;

class VoteSound : public testing::Test {
protected:
    bool Sounds(int count, std::optional<int> eventValue = std::nullopt) {
        ++m_state.Sequence;
        m_state.PublicState.Ui->Votes = {{Target, count}};
        m_state.Event = InteractionScenarioEvent{.Kind = "VoteCount", .Target = Target, .Value = eventValue};
        return m_tracker.Observe(m_state);
    }

    VoteSoundTracker m_tracker;
    InteractionProjection m_state = [] {
        InteractionProjection state = SampleState();
        state.PublicState.Ui = InteractionDayUi{.BallotId = "first"};
        return state;
    }();
};

TEST_F(VoteSound, EachNewVoteSoundsOnce) {
    EXPECT_FALSE(Sounds(2)) << "how matters stood at the beginning";
    EXPECT_TRUE(Sounds(3));
    EXPECT_FALSE(m_tracker.Observe(m_state)) << "the same state again";
    EXPECT_FALSE(Sounds(3));
    EXPECT_FALSE(Sounds(2)) << "one was taken back";
    // The vote taken back left 2 as the mark, so the event's 3 is a rise although Votes still says
    // 2.
    EXPECT_TRUE(Sounds(2, 3)) << "the event's own count comes first";

    m_state.PublicState.Ui->BallotId = "second";
    // A new ballot counts from zero, so its first vote sounds; a new game begins silently, here
    // even with 4 votes.
    EXPECT_TRUE(Sounds(1));
    m_state.GameInstanceId = QUuid::createUuid();
    EXPECT_FALSE(Sounds(4));
}

TEST_F(VoteSound, ManyRoundsAreForgottenButNotThePresentOne) {
    // This uses up the silent first state, so that round 0 can sound.
    Sounds(0);
    for (int round = 0; round < 600; ++round) {
        m_state.PublicState.Ui->BallotId = QString::number(round);
        EXPECT_TRUE(Sounds(1)) << round;
        EXPECT_FALSE(Sounds(1)) << round;
    }
}

} // namespace
} // namespace Dravelin::NewScenariosClient
