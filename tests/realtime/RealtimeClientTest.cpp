#include "tests/realtime/RealtimeTest.h"

namespace Dravelin::Realtime {
namespace {

using testing::ElementsAre;
using Fate = Local::RealtimeService::Fate;
using State = RealtimeConnectionState;

class RealtimeClientTest : public RealtimeTest {
public:
    void Make(RealtimeClientOptions options) {
        client = std::make_unique<RealtimeClient>(options);
        QObject::connect(client.get(), &RealtimeClient::connectionStateChanged,
                         [this](State state) { states.append(state); });
        QObject::connect(client.get(), &RealtimeClient::postReconnectSyncRequired, [this] { ++catchUps; });
        QObject::connect(client.get(), &RealtimeClient::reconnectExhausted, [this] { isExhausted = true; });
    }
    bool Reaches(State state, double limit = 60) {
        return RunUntil([&] { return client->State() == state; }, limit);
    }

    std::unique_ptr<RealtimeClient> client;
    QList<State> states;
    int catchUps = 0;
    bool isExhausted = false;
};

TEST_F(RealtimeClientTest, SignsInAsksAndLeaves) {
    Make(Options());
    EXPECT_THROW(Await(client->PingAsync({})), RealtimeClientException);
    Connect(*client, "ali");
    EXPECT_EQ(client->AuthenticatedUserId(), Account("ali").profile.ID);
    EXPECT_THROW(Connect(*client, "ali"), std::logic_error) << "one link at a time";

    const auto slow = Share(client->EnsureDirectConversationAsync(Account("sara").profile.ID, {}));
    const auto quick = Share(client->PingAsync({}));
    EXPECT_TRUE(WaitFor([&] { return slow.IsDone() && quick.IsDone(); }));
    EXPECT_EQ(slow.Result().PeerUserId, Account("sara").profile.ID);
    try {
        Await(client->GetConversationHistoryAsync(99, {}, 50, {}));
        ADD_FAILURE() << "there is no such conversation";
    } catch (const RealtimeProtocolErrorException& refusal) {
        EXPECT_EQ(refusal.Error.Code, ErrorCodes::ConversationNotFound);
    }

    Service().judge = [](RealtimeMessageType) { return Fate::Ignored; };
    const auto lost = Share(client->PingAsync({}));
    client->Disconnect();
    EXPECT_TRUE(WaitFor([&] { return lost.IsDone(); }));
    EXPECT_THROW(lost.Result(), RealtimeClientException);
    EXPECT_THAT(states, ElementsAre(State::Connecting, State::Authenticating, State::Ready, State::Closing,
                                    State::Disconnected));
    Connect(*client, "ali");
    EXPECT_EQ(catchUps, 0) << "whoever connects knows that there is something to fetch";
}

TEST_F(RealtimeClientTest, AnAttemptThatFailsIsNotRepeated) {
    Make(Options());
    try {
        Await(client->ConnectAsync(Service().Address(), "stolen", "ali", {}));
        ADD_FAILURE() << "the token is not ali's";
    } catch (const RealtimeProtocolErrorException& refusal) {
        EXPECT_EQ(refusal.Error.Code, ErrorCodes::AuthInvalid);
    }
    EXPECT_EQ(client->State(), State::Disconnected);

    RealtimeClientOptions distrustful = Options();
    distrustful.CertificateHandler = std::make_shared<PinnedCertificateHandler>("realtime", QStringList{"another"});
    Make(distrustful);
    EXPECT_THROW(Connect(*client, "ali"), RealtimeClientException);
    Advance(60, 1);
    EXPECT_EQ(client->State(), State::Disconnected);
    EXPECT_FALSE(Logged("stolen"));
}

TEST_F(RealtimeClientTest, ALostLinkComesBackAndAsksForACatchUp) {
    Make(Options());
    Connect(*client, "ali");
    Service().judge = [](RealtimeMessageType) { return Fate::Cut; };
    EXPECT_THROW(Await(client->PingAsync({})), RealtimeClientException);
    EXPECT_EQ(client->State(), State::Reconnecting);
    Advance(0.9);
    EXPECT_EQ(client->State(), State::Reconnecting);
    EXPECT_TRUE(RunUntil([&] { return catchUps == 1; }, 5));

    // A link that has fallen silent is found by the next ping.
    Service().judge = {};
    Service().Freeze();
    Advance(25, 0.5);
    EXPECT_EQ(client->State(), State::Ready);
    EXPECT_TRUE(Reaches(State::Reconnecting, 10));
    EXPECT_TRUE(RunUntil([&] { return catchUps == 2; }, 5));

    Service().judge = [](RealtimeMessageType) { return Fate::Garbled; };
    EXPECT_THROW(Await(client->PingAsync({})), DecodeError);
    Service().judge = {};
    EXPECT_TRUE(RunUntil([&] { return catchUps == 3; }, 5));
}

TEST_F(RealtimeClientTest, KeepsASilentLinkWhenPingsAreOff) {
    Make(Options());
    client->Options().EnableHeartbeat = false;
    Await(client->ConnectAsync(Service().Address(), servers->Accounts().IssueToken(Account("ali")), {}));
    Service().Freeze();
    Advance(60, 1);
    EXPECT_EQ(client->State(), State::Ready);
}

TEST_F(RealtimeClientTest, GivesUpWhenTheAnswerWouldStayTheSame) {
    Make(Options());
    Connect(*client, "ali");
    Account("ali").tokenHashes.clear();
    Service().BreakLinks();
    EXPECT_TRUE(Reaches(State::Disconnected));
    EXPECT_TRUE(isExhausted);

    RealtimeClientOptions impatient = Options();
    impatient.MaxReconnectAttempts = 3;
    Make(impatient);
    QList<double> delays;
    QObject::connect(client.get(), &RealtimeClient::reconnectAttemptStarted,
                     [&](const ReconnectAttemptInfo& attempt) { delays.append(attempt.Delay); });
    Connect(*client, "ali");
    servers.reset();
    isExhausted = false;
    EXPECT_TRUE(RunUntil([&] { return isExhausted; }));
    EXPECT_THAT(delays, ElementsAre(1, 2, 4));
}

TEST(RealtimeClient, WaitsLongerEachTimeUpToALimit) {
    const auto delay = [](RealtimeClientOptions options, int attempt) {
        return RealtimeClient(options).CalculateReconnectDelay(attempt);
    };
    const RealtimeClientOptions exact{.ReconnectJitterRatio = 0};
    EXPECT_EQ(delay(exact, 6), 30);
    EXPECT_EQ(delay(exact, 100'000), 30);
    EXPECT_EQ(delay({.ReconnectInitialDelay = 0}, 100'000), 0);
    EXPECT_EQ(delay({.ReconnectMaxDelay = 0, .ReconnectJitterRatio = -1}, 9), 1);
    for (int draw = 0; draw < 100; ++draw)
        EXPECT_NEAR(delay({}, 3), 4, 0.8);
}

} // namespace
} // namespace Dravelin::Realtime
