#include "core/Time.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

using Tasks = CoreTest;

TEST_F(Tasks, BackgroundWorkResumesOnTheMainThread) {
    const auto threads = []() -> Task<std::pair<bool, bool>> {
        const bool during = co_await RunInBackground(MainThread::IsCurrent);
        co_return std::pair(during, MainThread::IsCurrent());
    };
    EXPECT_EQ(Await(threads()), std::pair(false, true));
}

TEST_F(Tasks, WhatAnotherThreadPostsArrivesOnlyWhileATestWaits) {
    bool hasArrived = false;
    std::jthread([&] { MainThread::Post([&] { hasArrived = true; }); }).join();
    Advance(1);
    EXPECT_FALSE(hasArrived);
    EXPECT_TRUE(WaitFor([&] { return hasArrived; }));
}

TEST_F(Tasks, TheFirstOfManySettersWinsAndEveryWaiterHearsIt) {
    const Completion<int> result;
    const auto wait = [&]() -> Task<int> { co_return co_await WaitOrCancel(result, {}); };
    const auto first = Share(wait());
    const auto second = Share(wait());
    std::atomic<int> winners = 0;
    {
        std::vector<std::jthread> setters;
        for (int value = 0; value < 8; ++value)
            setters.emplace_back([&, value] { winners += result.TrySet(value); });
    }
    EXPECT_EQ(winners, 1);
    EXPECT_FALSE(first.IsDone());
    ASSERT_TRUE(WaitFor([&] { return first.IsDone() && second.IsDone(); }));
    EXPECT_EQ(first.Result(), second.Result());
}

TEST_F(Tasks, AResultThatComesTogetherWithItsCancellationResumesTheWaiterOnce) {
    const Completion<> result;
    const CancellationSource source;
    int resumed = 0;
    const auto wait = [&]() -> Task<> {
        const QScopeGuard count([&] { ++resumed; });
        co_await WaitOrCancel(result, source.Token());
    };
    const auto outcome = Share(wait());
    result.TrySet();
    source.Cancel();
    ASSERT_TRUE(WaitFor([&] { return outcome.IsDone(); }));
    Advance(1);
    EXPECT_THROW(outcome.Result(), OperationCancelled);
    EXPECT_EQ(resumed, 1);
}

TEST_F(Tasks, ADelayEndsByTheClockOrByALinkedCancellationFromAnyThread) {
    const double start = Time::Real();
    Await(Delay(3));
    EXPECT_NEAR(Time::Real() - start, 3, 0.1);

    const CancellationSource parent;
    const auto child = CancellationSource::LinkedTo({parent.Token()});
    Task<> waiting = Delay(1000, child.Token());
    std::jthread([&] { parent.Cancel(); }).join();
    EXPECT_THROW(Await(std::move(waiting)), OperationCancelled);

    // What waits may be destroyed in the moment in which the time is over.
    const CancellationSource owner;
    Task<> elapsed = Delay(1, owner.Token());
    Timer end;
    end.Start(1, [&] { owner.Cancel(); });
    EXPECT_THROW(Await(std::move(elapsed)), OperationCancelled);
}

TEST_F(Tasks, TheErrorOfAForgottenTaskIsLogged) {
    Forget([]() -> Task<> {
        co_await Yield();
        throw std::logic_error("on purpose");
    }());
    EXPECT_TRUE(WaitFor([&] { return Logged("on purpose"); }));
}

TEST_F(Tasks, ATimerThatIsRestartedOrDestroyedDropsItsAction) {
    QStringList fired;
    Timer timer;
    timer.Start(1, [&] { fired += "replaced"; });
    timer.Start(2, [&] { fired += "kept"; });
    Timer().Start(1, [&] { fired += "destroyed"; });
    Advance(3);
    EXPECT_THAT(fired, ElementsAre("kept"));
    EXPECT_FALSE(timer.IsRunning());
}

TEST_F(Tasks, AQueuedActionMayFailQueueAnotherOrEmptyTheQueue) {
    QStringList ran;
    ActionQueue queue;
    queue.Add([] { throw std::logic_error("on purpose"); });
    queue.Add([&] { queue.Add([&] { queue.Clear(); }); });
    queue.RunWaiting();
    EXPECT_EQ(queue.Size(), 1u);
    queue.Add([&] { ran += "cleared away"; });
    queue.RunUntilEmpty();
    EXPECT_THAT(ran, IsEmpty());
}

} // namespace
} // namespace Dravelin
