#include "settings/ClientSettings.h"

#include "protocol/ClientAccessPolicy.h"

namespace Dravelin {

QString ProjectVersion() {
    return DRAVELIN_VERSION;
}

QString ClientSettings::Problem() const {
    try {
        ClientAccessPolicy::BuildVersion(version);
    } catch (const std::invalid_argument& error) {
        return QString("version: ") + error.what();
    }
    if (language < 0)
        return "language must not be negative";
    if (store < ApplicationStore::GooglePlay || store > ApplicationStore::Sibche)
        return "store must be a number from 0 to 9";
    if (!cipher.HasValidVector())
        return "cipher.vector must be 32 hexadecimal digits";
    return {};
}

} // namespace Dravelin
