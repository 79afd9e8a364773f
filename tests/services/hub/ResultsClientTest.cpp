#include "services/hub/ResultsClient.h"
#include "tests/protocol/ResultSamples.h"
#include "tests/support/ScriptedBackend.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin::Results {
namespace {

class ResultsClientTest : public CoreTest {
protected:
    std::shared_ptr<ScriptedBackend> service = std::make_shared<ScriptedBackend>();
    ResultsClient client{{service, "token"}};
};

TEST_F(ResultsClientTest, AsksInTheBackendsWords) {
    const QUuid request("{0F8FAD5B-D9CB-469F-A165-70867728950E}");
    service->Answer(AnswerWith(ToJson(SampleVote(5))));
    EXPECT_EQ(Await(client.Rate(SampleGameId, request, 5)).Value().Value, 5);
    EXPECT_TRUE(Await(client.Vote(SampleGameId)).IsSuccess());
    Await(client.Board(SampleGameId));
    Await(client.Mine(SampleGameId, 1));
    Await(client.History(-1));
    const QString id = "3f2504e0-4f89-41d3-9a0c-0305e82c3301";
    EXPECT_EQ(service->requests, QStringList({"POST game-ratings/" + id +
                                                  R"( {"requestId":"0f8fad5b-d9cb-469f-a165-70867728950e","value":5})",
                                              "game-ratings/" + id + "/my-vote", "games/" + id + "/scoreboard",
                                              "games/" + id + "/my-result", "games/mine?lastId=-1&count=32"}));
}

TEST_F(ResultsClientTest, SendsNothingThatCannotBeAnswered) {
    EXPECT_TRUE(Await(client.History(0)).IsFailure());
    EXPECT_TRUE(Await(client.History(-2)).IsFailure());
    EXPECT_TRUE(Await(client.Rate(SampleGameId, {}, 5)).IsFailure());
    EXPECT_TRUE(Await(client.Rate(SampleGameId, SampleGameId, 6)).IsFailure());
    EXPECT_TRUE(Await(client.Board({})).IsFailure());
    EXPECT_TRUE(service->requests.isEmpty());
}

} // namespace
} // namespace Dravelin::Results
