/*
 * Binds the ownership calls to the client of the Main endpoint and refuses a client of any other.
 */
#include "account/CustomizationItemsTransport.h"

#include "api/ApiClient.h"

namespace Dravelin {

ApiCustomizationItemsTransport::ApiCustomizationItemsTransport(ApiClient* api) : ApiUserTransport(api) {
    if (api->Id() != EndpointId::Main)
        throw std::invalid_argument("Ownership must use the Main endpoint.");
}

} // namespace Dravelin
