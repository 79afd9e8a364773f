#include "competitions/judging/CompetitionClient.h"

#include "api/FailedChange.h"
#include "competitions/judging/CompetitionJson.h"

namespace Dravelin::Competitions {

namespace {

constexpr auto InvalidResponse = "InvalidResponse";

QString CodeIn(const QString& body) {
    try {
        return CompetitionJson::Envelope(body).Code;
    } catch (const JsonError&) {
        // What stands between may answer in a form of its own.
        return {};
    }
}

} // namespace

CompetitionClient::CompetitionClient(const UserBackend& backend, CancellationToken ended)
    : m_backend(backend, {"Cancelled", InvalidResponse, "TemporarilyUnavailable", CodeIn}), m_ended(std::move(ended)) {}

bool CompetitionClient::IsUnknown(const ApiError& error) {
    return AsFailedChange(error).OperationMayHaveCompleted;
}

Json CompetitionClient::DataOf(const QString& answer) {
    const Json data = CompetitionJson::Envelope(answer).Data;
    if (!data.is_object())
        throw ServiceFailure({ApiErrorKind::Rejected, InvalidResponse, 0, {}, {}, {}, true});
    return data;
}

} // namespace Dravelin::Competitions
