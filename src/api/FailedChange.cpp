#include "api/FailedChange.h"

namespace Dravelin {

ApiError AsFailedChange(ApiError error) {
    const qint64 status = error.HttpStatus;
    const bool wasNeverSent = error.Kind == ApiErrorKind::Auth || error.Kind == ApiErrorKind::InvalidRequest;
    const bool wasRefused = status >= 400 && status < 500 && status != 408 && status != 429;
    error.OperationMayHaveCompleted |= !wasNeverSent && !wasRefused;
    return error;
}

} // namespace Dravelin
