#pragma once

#include "api/UserTransport.h"

namespace Dravelin {

using ICustomizationItemsTransport = IUserTransport;

class ApiCustomizationItemsTransport : public ApiUserTransport {
public:
    /// Throws unless `api` is the client of the Main role.
    explicit ApiCustomizationItemsTransport(ApiClient* api);
};

} // namespace Dravelin
