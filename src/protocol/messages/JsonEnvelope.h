#pragma once

#include "core/Json.h"

namespace Dravelin {

/// Compact JSON in UTF-8 in Base64, as many messages carry it in their one field. Every failure is a JsonError.
struct JsonEnvelope {
    /// The most bytes that the JSON may take.
    qsizetype maxBytes;
    const char* tooLarge;
    const char* invalid;

    QString Seal(const Json& json) const;
    /// Checks the length before it decodes anything. The largest document is the envelope's, not that of the options.
    Json Open(QStringView encoded, JsonOptions options = {}) const;
};

} // namespace Dravelin
