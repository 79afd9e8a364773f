#include "api/ApiResult.h"

namespace Dravelin {

namespace {

QString KindName(ApiErrorKind kind) {
    static constexpr std::array Names{"Network",        "Http",      "Parse",          "Auth",
                                      "InvalidRequest", "Cancelled", "SessionChanged", "Superseded",
                                      "LimitExceeded",  "Busy",      "Rejected",       "Protection"};
    return Names.at(size_t(kind) - 1);
}

} // namespace

ApiError::ApiError(ApiErrorKind kind, QString message, qint64 httpStatus, std::exception_ptr exception, QString rawBody,
                   std::optional<int> serviceCode, bool operationMayHaveCompleted)
    : Kind(kind), Message(message.isEmpty() ? KindName(kind) : std::move(message)), HttpStatus(httpStatus),
      ServiceCode(serviceCode), OperationMayHaveCompleted(operationMayHaveCompleted), Exception(std::move(exception)),
      RawBody(std::move(rawBody)) {}

QString ApiError::ToString() const {
    return KindName(Kind) + (HttpStatus < 1 ? QString() : QString(" (%1)").arg(HttpStatus)) + ": " + Message;
}

} // namespace Dravelin
