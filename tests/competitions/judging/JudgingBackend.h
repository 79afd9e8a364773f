#pragma once

#include "api/UserTransport.h"
#include "tests/competitions/judging/JudgingSamples.h"

namespace Dravelin::Competitions {

/// A backend with one judge round. What it answers can be lost or refused.
class JudgingBackend : public IUserTransport {
public:
    struct Request {
        QString path;
        Json body;
    };
    enum class Fate { Served, Unheard, AnswerLost };

    Task<ApiResult<QString>> GetAsync(QString path, QString, CancellationToken) override { return Answer(path, {}); }
    Task<ApiResult<QString>> PostAsync(QString path, Json body, QString, CancellationToken) override {
        return Answer(path, body);
    }

    Task<ApiResult<QString>> Answer(QString path, Json body) {
        requests.append({path, body});
        const Fate itsFate = std::exchange(fate, Fate::Served);
        const int itsRefusal = std::exchange(refusal, 0);
        if (travelSeconds > 0)
            co_await Delay(travelSeconds);
        if (path.endsWith("/judging") && refusedSheets-- > 0)
            co_return ApiError(ApiErrorKind::Http, {}, 503);
        if (itsRefusal)
            co_return ApiError(ApiErrorKind::Http, {}, itsRefusal);
        std::optional<Json> data;
        if (itsFate != Fate::Unheard)
            data = Serve(path, body);
        if (itsFate != Fate::Served)
            co_return ApiError(ApiErrorKind::Network);
        if (!data)
            co_return ApiError(ApiErrorKind::Http, {}, 404);
        co_return ApiResult<QString>::Ok(Results::AnswerWith(*data));
    }

    std::optional<Json> Serve(const QString& path, const Json& body) {
        if (path.endsWith("/judging"))
            return sheet.Data();
        if (path.contains("/judging/mine"))
            return Mine();
        if (!body.is_null())
            return saved[body["requestId"].get<QString>()] = sheet.Save(body, path.endsWith("finalize"));
        const auto operation = saved.constFind(path.section('/', -1));
        return operation == saved.constEnd() ? std::nullopt : std::optional(*operation);
    }

    /// The user's competitions, of which the last page has the open round.
    Json Mine() {
        if (emptyPages-- > 0)
            return {{"hasMore", true}, {"nextLastId", ToJson(QUuid::createUuid())}};
        const Json round{{"currentState", "Judging"},
                         {"canJudge", true},
                         {"competitionId", ToJson(SampleCompetition)},
                         {"gameGuid", ToJson(sheet.game)},
                         {"judgeRoundId", ToJson(sheet.round)}};
        return {{"hasMore", false}, {"items", Json::array({round})}};
    }

    SampleSheet sheet;
    int emptyPages = 0;
    int refusedSheets = 0;
    QMap<QString, Json> saved;
    QList<Request> requests;
    /// Of the next request alone.
    Fate fate = Fate::Served;
    int refusal = 0;
    double travelSeconds = 0;
};

} // namespace Dravelin::Competitions
