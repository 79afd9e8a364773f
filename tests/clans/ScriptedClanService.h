#pragma once

#include "api/UserTransport.h"

namespace Dravelin::Clans {

/// Gives one answer to everything, and remembers the last request.
struct ScriptedClanService : IUserTransport {
    Task<ApiResult<QString>> GetAsync(QString path, QString, CancellationToken) override {
        return Answer("GET " + path, {});
    }
    Task<ApiResult<QString>> PostAsync(QString path, Json body, QString, CancellationToken) override {
        return Answer("POST " + path, body);
    }

    QString answer;
    std::optional<ApiError> failure;
    QString asked;
    Json sent;
    /// Runs when a request arrives.
    Action arrived;

private:
    Task<ApiResult<QString>> Answer(QString request, Json body) {
        sent = body;
        asked = request + (body.is_null() ? QString() : ' ' + QString::fromUtf8(WriteJson(body)));
        if (arrived)
            arrived();
        co_return failure ? ApiResult<QString>(*failure) : ApiResult<QString>::Ok(answer);
    }
};

} // namespace Dravelin::Clans
