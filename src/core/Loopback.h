#pragma once

#include <QHostAddress>

namespace Dravelin {

/// Whether a host of an address is this machine, where nothing needs a certificate.
inline bool IsLoopback(const QString& host) {
    return host == "localhost" || QHostAddress(host).isLoopback();
}

} // namespace Dravelin
