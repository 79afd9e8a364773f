#include "competitions/judging/CompetitionClient.h"

#include "api/FailedChange.h"
#include "competitions/judging/CompetitionJson.h"

namespace Dravelin::Competitions {

namespace {

CompetitionApiException Refusal(const ApiError& error) {
    QString code = "TemporarilyUnavailable";
    try {
        code = CompetitionJson::Envelope(error.RawBody).Code;
    } catch (const JsonError&) {
        // What stands between may answer in a form of its own.
    }
    return {code, error.HttpStatus, AsFailedChange(error).OperationMayHaveCompleted};
}

template <class Send>
Task<Json> Call(Send send, CancellationToken ended, CancellationToken ct) {
    const auto throwIfOver = [&] {
        ThrowIfCancelled(ended);
        ThrowIfCancelled(ct);
    };
    throwIfOver();
    const ApiResult<QString> answer = co_await send();
    throwIfOver();
    if (answer.IsFailure())
        throw Refusal(answer.Error());
    const CompetitionJson::Reply reply = CompetitionJson::Envelope(answer.Value());
    if (!reply.Data.is_object())
        throw CompetitionApiException("InvalidResponse", 0, true);
    co_return reply.Data;
}

} // namespace

Task<Json> CompetitionClient::Get(const QString& path, const CancellationToken& ct) const {
    return Call([=, transport = m_transport, token = m_token] { return transport->GetAsync(path, token, ct); }, m_ended,
                ct);
}

Task<Json> CompetitionClient::Post(const QString& path, const Json& body, const CancellationToken& ct) const {
    return Call([=, transport = m_transport, token = m_token] { return transport->PostAsync(path, body, token, ct); },
                m_ended, ct);
}

} // namespace Dravelin::Competitions
