#include "results/report/Rating.h"
#include "tests/protocol/ResultSamples.h"

#include <gtest/gtest.h>

namespace Dravelin::Results {
namespace {

TEST(RatingClock, NeverRunsBackwards) {
    RatingStatus status = SampleVote();
    status.DeadlineUtc = status.ServerNowUtc->addSecs(30);
    RatingClock clock(status, 100);
    EXPECT_EQ(clock.Remaining(100), 30);
    EXPECT_EQ(clock.Remaining(110.5), 19.5);
    EXPECT_EQ(clock.Remaining(105), 19.5);
    EXPECT_EQ(clock.Remaining(200), 0);
    status.DeadlineUtc = status.ServerNowUtc->addSecs(-1);
    EXPECT_EQ(RatingClock(status, 0).Remaining(0), 0);
}

} // namespace
} // namespace Dravelin::Results
