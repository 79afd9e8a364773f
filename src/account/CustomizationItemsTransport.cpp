#include "account/CustomizationItemsTransport.h"

#include "api/ApiClient.h"

namespace Dravelin {

ApiCustomizationItemsTransport::ApiCustomizationItemsTransport(ApiClient* api) {
    if (!api)
        throw std::invalid_argument("api");
    if (api->Id() != EndpointId::Main)
        throw std::invalid_argument("Ownership must use the Main endpoint.");
    m_api = api->shared_from_this();
}

Task<ApiResult<QString>> ApiCustomizationItemsTransport::GetAsync(QString relativePath, QString userToken,
                                                                  CancellationToken token) {
    return m_api->GetForUserAsync(relativePath, userToken, token);
}

Task<ApiResult<QString>> ApiCustomizationItemsTransport::PostAsync(QString relativePath, Json body, QString userToken,
                                                                   CancellationToken token) {
    return m_api->PostForUserAsync(relativePath, body, userToken, token);
}

} // namespace Dravelin
