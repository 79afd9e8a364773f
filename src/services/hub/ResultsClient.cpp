#include "services/hub/ResultsClient.h"

#include "protocol/results/ResultsJson.h"

namespace Dravelin {

using namespace Results;

namespace {

QString Identity(QUuid game) {
    if (game.isNull())
        throw std::invalid_argument("Missing game identity.");
    return game.toString(QUuid::WithoutBraces);
}

QString Path(QUuid game, const char* suffix) {
    return "games/" + Identity(game) + '/' + suffix;
}

QString RatingPath(QUuid game) {
    return "game-ratings/" + Identity(game);
}

template <class Send, class Parse, class Record = std::invoke_result_t<Parse, QString>>
Task<ApiResult<Record>> Read(Send send, Parse parse, CancellationToken ct) {
    try {
        ThrowIfCancelled(ct);
        const ApiResult<QString> answer = co_await send();
        ThrowIfCancelled(ct);
        if (answer.IsFailure())
            co_return answer.Error();
        co_return ApiResult<Record>::Ok(parse(answer.Value()));
    } catch (const OperationCancelled&) {
        co_return ApiError(ApiErrorKind::Cancelled, "Request cancelled.");
    } catch (const JsonError&) {
        co_return ApiError(ApiErrorKind::Parse, "Invalid game-result response.");
    } catch (const std::invalid_argument&) {
        co_return ApiError(ApiErrorKind::Parse, "Invalid game-result response.");
    }
}

} // namespace

ResultsClient::ResultsClient(std::shared_ptr<IUserTransport> transport) : m_transport(std::move(transport)) {
    if (!m_transport)
        throw std::invalid_argument("transport");
}

Task<ApiResult<Scoreboard>> ResultsClient::Board(QUuid game, QString token, CancellationToken ct) const {
    return Read([=, transport = m_transport] { return transport->GetAsync(Path(game, "scoreboard"), token, ct); },
                [=](const QString& text) { return ResultsJson::Board(text, game); }, ct);
}

Task<ApiResult<PersonalResult>> ResultsClient::Mine(QUuid game, int user, QString token, CancellationToken ct) const {
    return Read([=, transport = m_transport] { return transport->GetAsync(Path(game, "my-result"), token, ct); },
                [=](const QString& text) { return ResultsJson::Mine(text, game, user); }, ct);
}

Task<ApiResult<HistoryPage>> ResultsClient::History(qint64 cursor, QString token, CancellationToken ct) const {
    if (cursor != -1 && cursor <= 0)
        throw std::invalid_argument("Invalid history cursor.");
    const QString path = QString("games/mine?lastId=%1&count=%2").arg(cursor).arg(HistoryPage::Size);
    return Read([=, transport = m_transport] { return transport->GetAsync(path, token, ct); },
                [=](const QString& text) { return ResultsJson::History(text, cursor); }, ct);
}

Task<ApiResult<RatingStatus>> ResultsClient::Vote(QUuid game, QString token, CancellationToken ct) const {
    return Read([=, transport = m_transport] { return transport->GetAsync(RatingPath(game) + "/my-vote", token, ct); },
                [=](const QString& text) { return ResultsJson::Rating(text, game, true); }, ct);
}

Task<ApiResult<RatingStatus>> ResultsClient::Rate(QUuid game, QUuid request, int value, QString token,
                                                  CancellationToken ct) const {
    if (request.isNull() || value < 1 || value > 5)
        throw std::invalid_argument("Invalid rating.");
    const Json body{{"requestId", ToJson(request)}, {"value", value}};
    return Read([=, transport = m_transport] { return transport->PostAsync(RatingPath(game), body, token, ct); },
                [=](const QString& text) { return ResultsJson::Rating(text, game, false); }, ct);
}

} // namespace Dravelin
