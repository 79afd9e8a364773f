#include "api/GemTurn.h"
#include "tests/support/ScriptedBackend.h"
#include "tests/support/core/CoreTest.h"

namespace Dravelin {
namespace {

QString CodeIn(const QString& body) {
    return body.startsWith("code ") ? body.sliced(5) : QString();
}

class UserBackendTest : public CoreTest {
public:
    ApiResult<int> Change() { return Await(backend.Change("title", Json(7), cancellation.Token(), read)); }
    ApiResult<int> Read() { return Await(backend.Read("title", cancellation.Token(), read)); }

    std::shared_ptr<ScriptedBackend> service = std::make_shared<ScriptedBackend>();
    UserBackend backend{{service, "token"}, {"CANCELLED", "INVALID", "UNAVAILABLE", CodeIn}};
    CancellationSource cancellation;
    std::function<int(const QString&)> read = [](const QString& answer) {
        return FromJson<int>(ParseJson(answer.toUtf8()));
    };
};

TEST_F(UserBackendTest, OnlyARefusalOfAChangeIsCertain) {
    struct Case {
        ApiErrorKind kind;
        int status;
        bool mayBeDone;
    };
    using enum ApiErrorKind;
    for (const auto& [kind, status, mayBeDone] : {Case{Http, 409, false},
                                                  {Http, 302, true},
                                                  {Http, 408, true},
                                                  {Http, 429, true},
                                                  {Http, 500, true},
                                                  {Network, 0, true},
                                                  {Network, 409, true},
                                                  {Auth, 0, false},
                                                  {InvalidRequest, 0, false}}) {
        service->answer = ApiError(kind, "", status);
        const ApiError error = Change().Error();
        EXPECT_EQ(error.OperationMayHaveCompleted, mayBeDone) << error.ToString().toStdString();
        EXPECT_FALSE(Read().Error().OperationMayHaveCompleted);
    }
}

TEST_F(UserBackendTest, FailuresHaveTheServicesNames) {
    service->answer = ApiError(ApiErrorKind::Http, "x", 409, {}, "code NO_ROOM");
    EXPECT_EQ(Change().Error().Message, "NO_ROOM");
    service->answer = ApiError(ApiErrorKind::Http, "x", 409, {}, "<html>");
    EXPECT_EQ(Change().Error().Message, "UNAVAILABLE");
    service->Answer("no number");
    EXPECT_EQ(Change().Error().Message, "INVALID");
    EXPECT_TRUE(Change().Error().OperationMayHaveCompleted);
    read = [](const QString&) -> int { throw ServiceFailure({ApiErrorKind::Rejected, "REFUSED"}); };
    EXPECT_EQ(Change().Error().Message, "REFUSED");
    EXPECT_FALSE(Change().Error().OperationMayHaveCompleted);
}

TEST_F(UserBackendTest, TheLogTellsOnceWhyAnAnswerIsRefused) {
    for (int count = 0; count < 2; ++count) {
        service->Answer("\"seven\"");
        EXPECT_TRUE(Await(backend.Read("title?of=me", {}, read)).IsFailure());
    }
    EXPECT_EQ(LogLines().filter("The answer to title cannot be used: ").size(), 1);
}

TEST_F(UserBackendTest, WhatIsCancelledOnItsWayMayHaveArrived) {
    service->arrived = [this] { cancellation.Cancel(); };
    service->Answer("7");
    EXPECT_TRUE(Change().Error().IsCancelled());
    EXPECT_EQ(service->requests.size(), 1);
    EXPECT_EQ(Change().Error().Message, "CANCELLED");
    EXPECT_FALSE(Change().Error().OperationMayHaveCompleted);
    EXPECT_EQ(service->requests.size(), 1);
}

TEST_F(UserBackendTest, GemsMoveOneCallAtATime) {
    service->Answer("7");
    service->arrived = [] { EXPECT_FALSE(NextGemTurn().IsDone()) << "The next call waits for the answer."; };
    GemTurn other = NextGemTurn().Result();
    const auto claim = Share(backend.MoveGems("claim", {{"id", 1}}, {}, read));
    EXPECT_TRUE(service->requests.isEmpty());
    other.reset();
    ASSERT_TRUE(WaitFor([&] { return claim.IsDone(); }));
    EXPECT_EQ(claim.Result().Value(), 7);
    EXPECT_EQ(service->LastRequest(), R"(POST claim {"id":1})");
}

} // namespace
} // namespace Dravelin
