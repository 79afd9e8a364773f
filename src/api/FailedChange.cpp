#include "api/FailedChange.h"

namespace Dravelin {

ApiError AsFailedChange(ApiError error) {
    const qint64 status = error.HttpStatus;
    const bool wasNeverSent = error.Kind == ApiErrorKind::Auth || error.Kind == ApiErrorKind::InvalidRequest;
    // An answer that broke off after its status has refused nothing for certain.
    const bool wasRefused =
        error.Kind != ApiErrorKind::Network && status >= 400 && status < 500 && status != 408 && status != 429;
    error.OperationMayHaveCompleted |= !wasNeverSent && !wasRefused;
    return error;
}

} // namespace Dravelin
