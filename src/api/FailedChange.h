#pragma once

#include "api/ApiResult.h"

namespace Dravelin {

/// The failure of a call that changes something. Only a refusal is certain: after anything else, the server may have
/// made the change.
ApiError AsFailedChange(ApiError error);

} // namespace Dravelin
