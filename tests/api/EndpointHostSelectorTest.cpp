#include "api/EndpointHostSelector.h"

#include "tests/support/SceneTest.h"

namespace Dravelin {
namespace {

/// Hosts are named by a letter; a capital is a secure host, a small one a rescue host. A probe's body is its letter.
class EndpointHostSelectorTest : public SceneTest {
public:
    static constexpr double Dead = -1;

    ~EndpointHostSelectorTest() override { Advance(60, 1); }

    void Configure(const QMap<QString, double>& secondsByHost) {
        seconds = secondsByHost;
        ApiEndpoint endpoint;
        for (const QString& name : seconds.keys())
            endpoint.hosts += {name, name.isLower() ? CertificateMode::AcceptAny : CertificateMode::Standard};
        selector.emplace(endpoint, ApiOptions(), std::bind_front(&EndpointHostSelectorTest::Probe, this));
    }

    Task<ApiResult<QString>> Probe(ApiHost host, CancellationToken token) {
        ++probes;
        const double latency = seconds[host.baseUrl];
        co_await Delay(std::abs(latency), token);
        co_return latency == Dead ? ApiResult<QString>() : ApiResult<QString>::Ok(host.baseUrl);
    }

    /// Cancels its token as soon as it has the answer, as a call of the older services does.
    template <class T>
    T Ask(Task<ApiResult<T>> (EndpointHostSelector::*question)(CancellationToken)) {
        const CancellationSource caller;
        const T answer = Await((*selector.*question)(caller.Token())).ValueOrDefault();
        caller.Cancel();
        return answer;
    }
    QString Host() { return Ask(&EndpointHostSelector::GetHostAsync).baseUrl; }
    QString Refresh() { return Ask(&EndpointHostSelector::RefreshAsync); }
    void Fail(int times) {
        for (int failure = 0; failure < times; ++failure)
            selector->ReportFailure(selector->SelectedIndex());
    }

    QMap<QString, double> seconds;
    int probes = 0;
    std::optional<EndpointHostSelector> selector;
};

TEST_F(EndpointHostSelectorTest, PrefersASecureHostAndThenAFastOneWithoutWaitingForTheRest) {
    for (const auto& [hosts, winner, waited] : {std::tuple{QMap<QString, double>{{"A", 3}, {"b", 0.5}}, "A", 3.0},
                                                {{{"A", 9}, {"B", 2}}, "B", 2},
                                                {{{"A", Dead}, {"b", 0.5}}, "b", 1},
                                                {{{"a", 9}, {"b", 2}}, "b", 2}}) {
        Configure(hosts);
        const double start = Time::Real();
        EXPECT_EQ(Host(), winner);
        EXPECT_NEAR(Time::Real() - start, waited, 0.2);
        EXPECT_EQ(selector->IsOnRescuePath(), QString(winner).isLower());
    }
}

TEST_F(EndpointHostSelectorTest, FailuresInARowWalkDownTheRankingAndThenProbeAgain) {
    Configure({{"A", 1}, {"B", 4}, {"c", 2}});
    ASSERT_EQ(Host(), "A");
    Advance(5, 1);

    Fail(2);
    selector->ReportSuccess(0);
    Fail(2);
    selector->ReportFailure(1);
    EXPECT_EQ(Host(), "A");
    Fail(1);
    EXPECT_EQ(Host(), "B");
    Fail(3);
    EXPECT_EQ(Host(), "c");
    EXPECT_EQ(probes, 3);
    Fail(3);
    EXPECT_EQ(Host(), "A");
    EXPECT_EQ(probes, 6);
}

TEST_F(EndpointHostSelectorTest, ThePauseDoublesUpToItsCapAndStartsOverAfterASelection) {
    const auto expectPause = [this](int wait) {
        EXPECT_EQ(Host(), "");
        Advance(wait - 0.5, 0.5);
        const int probesBefore = probes;
        EXPECT_TRUE(Await(selector->GetHostAsync()).Error().Message.contains("تا 1 ثانیه")) << wait;
        EXPECT_EQ(probes, probesBefore);
        Advance(0.5, 0.5);
        EXPECT_FALSE(selector->IsInBackoff()) << wait;
    };
    Configure({{"A", Dead}});
    for (const int wait : {5, 10, 20, 40, 60, 60})
        expectPause(wait);

    seconds["A"] = 1;
    EXPECT_EQ(Host(), "A");
    seconds["A"] = Dead;
    Fail(3);
    expectPause(5);
}

TEST_F(EndpointHostSelectorTest, ARefreshMovesOnlyToAHostThatIsTwiceAsFastOrSecure) {
    Configure({{"A", 1}, {"B", 9}, {"c", 0.5}});
    ASSERT_EQ(Host(), "A");
    for (const auto& [a, b, c, inUse] : {std::tuple{10.0, 6.0, 0.5, "A"},
                                         {10, 4, 0.5, "B"},
                                         {Dead, Dead, Dead, ""},
                                         {Dead, Dead, 0.5, "c"},
                                         {10, Dead, 0.5, "A"}}) {
        seconds = {{"A", a}, {"B", b}, {"c", c}};
        EXPECT_EQ(Refresh(), inUse);
        EXPECT_TRUE(selector->HasSelection());
        EXPECT_FALSE(selector->IsInBackoff());
    }
}

TEST_F(EndpointHostSelectorTest, APressAfterAFailureTakesAnotherHostOnlyIfThisOneIsGone) {
    Configure({{"A", 1}, {"B", 2}});
    ASSERT_EQ(Host(), "A");
    Advance(5, 1);
    const auto expectProbes = [this](int expected, const char* host) {
        probes = 0;
        auto one = selector->GetHostAsync();
        auto another = selector->GetHostAsync();
        EXPECT_EQ(Await(std::move(one)).ValueOrDefault().baseUrl, host);
        EXPECT_EQ(Await(std::move(another)).ValueOrDefault().baseUrl, host);
        EXPECT_EQ(probes, expected);
    };
    selector->EndBackoff();
    Fail(1);
    expectProbes(0, "A");
    selector->EndBackoff();
    expectProbes(2, "A");
    selector->EndBackoff();
    expectProbes(0, "A");

    Fail(1);
    seconds["A"] = Dead;
    selector->EndBackoff();
    expectProbes(2, "B");
    EXPECT_TRUE(selector->HasFreshProbeBody());
    EXPECT_EQ(selector->LastProbeBody, "B");

    Fail(1);
    seconds["B"] = Dead;
    selector->EndBackoff();
    expectProbes(2, "B");
}

TEST_F(EndpointHostSelectorTest, ALateAnswerOfAnEarlierRoundIsDropped) {
    Configure({{"A", 1}, {"B", 5}});
    ASSERT_EQ(Host(), "A");
    seconds["B"] = Dead;
    ASSERT_EQ(Refresh(), "A");
    Advance(10, 1);
    EXPECT_FALSE(selector->DescribeRanking().contains("B/"));
}

TEST_F(EndpointHostSelectorTest, ACancelledCallerLeavesTheWayFreeForTheNext) {
    Configure({{"A", 1}});
    const CancellationSource source;
    auto probing = selector->GetHostAsync(source.Token());
    auto waiting = selector->GetHostAsync(source.Token());
    auto patient = selector->GetHostAsync();
    source.Cancel();

    EXPECT_TRUE(Await(std::move(probing)).Error().IsCancelled());
    EXPECT_TRUE(Await(std::move(waiting)).Error().IsCancelled());
    EXPECT_TRUE(Await(std::move(patient)).IsSuccess());
    EXPECT_TRUE(selector->HasFreshProbeBody());
    Advance(30, 1);
    EXPECT_FALSE(selector->HasFreshProbeBody());
}

} // namespace
} // namespace Dravelin
