#pragma once

#include <QString>

#include <optional>

namespace Dravelin {

/// The number that a player typed, in the digits of any script; none unless it is a whole one of 32 bits.
inline std::optional<int> WholeNumber(QString text) {
    for (QChar& letter : text) {
        if (letter.isDigit())
            letter = QChar(u'0' + letter.digitValue());
    }
    bool isNumber = false;
    const int number = text.toInt(&isNumber);
    return isNumber ? std::optional(number) : std::nullopt;
}

} // namespace Dravelin
