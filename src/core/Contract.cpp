#include "core/Contract.h"

namespace Dravelin {

Json Contract::Parse(const QString& text) const {
    if (text.size() > maxLength)
        throw JsonError("The document is too long.");
    return ParseJson(text.toUtf8(), {.maxDepth = maxDepth,
                                     .duplicates = exactNames ? JsonOptions::Duplicates::Rejected
                                                              : JsonOptions::Duplicates::RejectedIgnoringCase});
}

} // namespace Dravelin
