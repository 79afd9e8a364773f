#include "services/hub/ResultsClient.h"

#include "protocol/results/ResultsJson.h"

namespace Dravelin {

using namespace Results;

namespace {

/// `path` has a place for the game.
template <class Reader, class Record = std::invoke_result_t<Reader, const QString&>>
Task<ApiResult<Record>> ReadGame(const UserBackend& backend, const char* path, QUuid game, CancellationToken ct,
                                 Reader read) {
    return game.isNull() ? RefuseCall<Record>("Missing game identity.")
                         : backend.Read(QString(path).arg(game.toString(QUuid::WithoutBraces)), ct, read);
}

} // namespace

ResultsClient::ResultsClient(const UserBackend& backend)
    : m_backend(backend, {"Request cancelled.", "Invalid game-result response."}) {}

Task<ApiResult<Scoreboard>> ResultsClient::Board(QUuid game, CancellationToken ct) const {
    return ReadGame(m_backend, "games/%1/scoreboard", game, ct,
                    [=](const QString& text) { return ResultsJson::Board(text, game); });
}

Task<ApiResult<PersonalResult>> ResultsClient::Mine(QUuid game, int user, CancellationToken ct) const {
    return ReadGame(m_backend, "games/%1/my-result", game, ct,
                    [=](const QString& text) { return ResultsJson::Mine(text, game, user); });
}

Task<ApiResult<HistoryPage>> ResultsClient::History(qint64 cursor, CancellationToken ct) const {
    if (cursor != -1 && cursor <= 0)
        return RefuseCall<HistoryPage>("Invalid history cursor.");
    return m_backend.Read(QString("games/mine?lastId=%1&count=%2").arg(cursor).arg(HistoryPage::Size), ct,
                          [=](const QString& text) { return ResultsJson::History(text, cursor); });
}

Task<ApiResult<RatingStatus>> ResultsClient::Vote(QUuid game, CancellationToken ct) const {
    return ReadGame(m_backend, "game-ratings/%1/my-vote", game, ct,
                    [=](const QString& text) { return ResultsJson::Rating(text, game, true); });
}

Task<ApiResult<RatingStatus>> ResultsClient::Rate(QUuid game, QUuid request, int value, CancellationToken ct) const {
    if (game.isNull() || request.isNull() || value < 1 || value > 5)
        return RefuseCall<RatingStatus>("Invalid rating.");
    return m_backend.Change("game-ratings/" + game.toString(QUuid::WithoutBraces),
                            Json{{"requestId", ToJson(request)}, {"value", value}}, ct,
                            [=](const QString& text) { return ResultsJson::Rating(text, game, false); });
}

} // namespace Dravelin
