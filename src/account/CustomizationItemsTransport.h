#pragma once

#include "api/UserTransport.h"

namespace Dravelin {

using ICustomizationItemsTransport = IUserTransport;

class ApiCustomizationItemsTransport : public ApiUserTransport {
public:
    /// Throws unless `api` is the client of the Main role.
    explicit ApiCustomizationItemsTransport(ApiClient* api);
};

/// Reads an answer into a record. Repeated names, comments and trailing text make it a failure of kind `Parse`.
template <class T>
ApiResult<T> ReadStrictly(const ApiResult<QString>& answer, Binding binding = Binding::Tolerant) {
    if (answer.IsFailure())
        return answer.Error();
    try {
        const Json json = ParseJson(answer.Value().toUtf8(), {.maxBytes = 1024 * 1024, .maxDepth = 16});
        if (json.is_null())
            throw JsonError("The answer is null.");
        return ApiResult<T>::Ok(FromJson<T>(json, binding), answer.UserSyncVersion());
    } catch (const JsonError& error) {
        return ApiResult<T>::Fail(ApiErrorKind::Parse, error.what(), std::current_exception());
    }
}

} // namespace Dravelin
