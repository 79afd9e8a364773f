#include "services/hub/ResultsClient.h"
#include "tests/protocol/ResultSamples.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin::Results {
namespace {

/// Answers everything alike, and keeps what it was asked.
struct OneAnswer : IUserTransport {
    Task<ApiResult<QString>> GetAsync(QString path, QString, CancellationToken) override { return Answer(path); }
    Task<ApiResult<QString>> PostAsync(QString path, Json body, QString, CancellationToken) override {
        return Answer(path + ' ' + QString::fromUtf8(WriteJson(body)));
    }
    Task<ApiResult<QString>> Answer(QString request) {
        requests += request;
        co_return std::as_const(answer);
    }

    ApiResult<QString> answer = ApiResult<QString>::Ok(AnswerWith(ToJson(SampleVote(5))));
    QStringList requests;
};

class ResultsClientTest : public CoreTest {
protected:
    std::shared_ptr<OneAnswer> transport = std::make_shared<OneAnswer>();
    ResultsClient client{transport};
};

TEST_F(ResultsClientTest, AsksInTheBackendsWords) {
    const QUuid request("{0F8FAD5B-D9CB-469F-A165-70867728950E}");
    EXPECT_EQ(Await(client.Rate(SampleGameId, request, 5, "t")).Value().Value, 5);
    EXPECT_TRUE(Await(client.Vote(SampleGameId, "t")).IsSuccess());
    Await(client.Board(SampleGameId, "t"));
    Await(client.Mine(SampleGameId, 1, "t"));
    Await(client.History(-1, "t"));
    const QString id = "3f2504e0-4f89-41d3-9a0c-0305e82c3301";
    EXPECT_EQ(transport->requests,
              QStringList({"game-ratings/" + id + R"( {"requestId":"0f8fad5b-d9cb-469f-a165-70867728950e","value":5})",
                           "game-ratings/" + id + "/my-vote", "games/" + id + "/scoreboard",
                           "games/" + id + "/my-result", "games/mine?lastId=-1&count=32"}));
}

TEST_F(ResultsClientTest, SendsNothingThatCannotBeAnswered) {
    EXPECT_THROW(client.History(0, "t"), std::invalid_argument);
    EXPECT_THROW(client.History(-2, "t"), std::invalid_argument);
    EXPECT_THROW(client.Rate(SampleGameId, {}, 5, "t"), std::invalid_argument);
    EXPECT_THROW(client.Rate(SampleGameId, SampleGameId, 6, "t"), std::invalid_argument);
    EXPECT_EQ(Await(client.Board({}, "t")).Error().Kind, ApiErrorKind::Parse);
    EXPECT_TRUE(transport->requests.isEmpty());
}

TEST_F(ResultsClientTest, TellsFailuresApart) {
    EXPECT_EQ(Await(client.Board(SampleGameId, "t")).Error().Kind, ApiErrorKind::Parse);
    CancellationSource cancelled;
    cancelled.Cancel();
    EXPECT_TRUE(Await(client.Vote(SampleGameId, "t", cancelled.Token())).Error().IsCancelled());
    transport->answer = ApiError(ApiErrorKind::Http, "none", 404);
    EXPECT_EQ(Await(client.Board(SampleGameId, "t")).Error().HttpStatus, 404);
}

} // namespace
} // namespace Dravelin::Results
