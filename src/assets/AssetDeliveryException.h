#pragma once

#include <QString>

#include <stdexcept>

namespace Dravelin {

/// Something that was to be delivered is unknown, unreachable or not what the catalogue promised.
struct AssetDeliveryException : std::runtime_error {
    explicit AssetDeliveryException(const QString& message) : std::runtime_error(message.toStdString()) {}
};

/// This device has no room for what was to be delivered.
struct AssetStorageException : AssetDeliveryException {
    using AssetDeliveryException::AssetDeliveryException;
};

} // namespace Dravelin
