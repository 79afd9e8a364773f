#pragma once

#include "api/ApiResult.h"
#include "core/Record.h"
#include "core/Task.h"

namespace Dravelin {

class ApiClient;

/// Calls to one role of the backend in a user's name, answered as text. The client of a feature takes one, so that a
/// test can answer in the backend's place, and hands it on to the coroutine of each call, which may outlive the client.
class IUserTransport {
public:
    virtual ~IUserTransport() = default;

    virtual Task<ApiResult<QString>> GetAsync(QString relativePath, QString userToken, CancellationToken token) = 0;
    virtual Task<ApiResult<QString>> PostAsync(QString relativePath, Json body, QString userToken,
                                               CancellationToken token) = 0;
};

class ApiUserTransport : public IUserTransport {
public:
    explicit ApiUserTransport(ApiClient* api);

    Task<ApiResult<QString>> GetAsync(QString relativePath, QString userToken, CancellationToken token) override;
    Task<ApiResult<QString>> PostAsync(QString relativePath, Json body, QString userToken,
                                       CancellationToken token) override;

private:
    std::shared_ptr<ApiClient> m_api;
};

} // namespace Dravelin
