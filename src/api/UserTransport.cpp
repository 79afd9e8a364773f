#include "api/UserTransport.h"

#include "api/ApiClient.h"

namespace Dravelin {

ApiUserTransport::ApiUserTransport(ApiClient* api) {
    if (!api)
        throw std::invalid_argument("api");
    m_api = api->shared_from_this();
}

Task<ApiResult<QString>> ApiUserTransport::GetAsync(QString relativePath, QString userToken, CancellationToken token) {
    return m_api->GetForUserAsync(relativePath, userToken, token);
}

Task<ApiResult<QString>> ApiUserTransport::PostAsync(QString relativePath, Json body, QString userToken,
                                                     CancellationToken token) {
    return m_api->PostForUserAsync(relativePath, body, userToken, token);
}

} // namespace Dravelin
