#pragma once

#include <QString>

#include <stdexcept>

namespace Dravelin {

/// Something that was to be delivered is unknown, unreachable or not what the catalogue promised.
struct AssetDeliveryException : std::runtime_error {
    explicit AssetDeliveryException(const QString& message) : std::runtime_error(message.toStdString()) {}
};

} // namespace Dravelin
