#include "core/Contract.h"

namespace Dravelin {

Json Contract::Parse(const QString& text) const {
    if (text.size() > MaxLength)
        throw JsonError("The document is too long.");
    return ParseJson(text.toUtf8(), {.maxDepth = MaxDepth,
                                     .duplicates = ExactNames ? JsonOptions::Duplicates::Rejected
                                                              : JsonOptions::Duplicates::RejectedIgnoringCase});
}

} // namespace Dravelin
