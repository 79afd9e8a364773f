#pragma once

#include "api/UserBackend.h"

namespace Dravelin {

/// A backend that answers every call alike, and remembers the calls.
struct ScriptedBackend : IUserTransport {
    Task<ApiResult<QString>> GetAsync(QString path, QString, CancellationToken) override { return Take(path); }
    Task<ApiResult<QString>> PostAsync(QString path, Json body, QString, CancellationToken) override {
        sent = body;
        return Take("POST " + path + (body.is_null() ? QString() : ' ' + QString::fromUtf8(WriteJson(body))));
    }

    void Answer(const QString& text) { answer = ApiResult<QString>::Ok(text); }
    QString LastRequest() const { return requests.value(requests.size() - 1); }

    ApiResult<QString> answer = ApiResult<QString>::Ok({});
    /// Each with its path and body; those by GET begin with the path.
    QStringList requests;
    /// The last body.
    Json sent;
    /// Runs when a request arrives.
    Action arrived = [] {};

private:
    Task<ApiResult<QString>> Take(QString request) {
        requests.append(request);
        arrived();
        // A coroutine moves out of a member that is not constant.
        co_return std::as_const(answer);
    }
};

} // namespace Dravelin
