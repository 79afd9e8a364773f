#pragma once

#include "core/Record.h"
#include "transport/http/PinnedCertificateHandler.h"

#include <memory>

namespace Dravelin::Assistant {

/// The section "assistant" of the settings. Without addresses there is no assistant.
struct AssistantSettings {
    QStringList addresses;
    bool allowInsecureLoopback = false;
    QStringList PinnedPublicKeyHashes;
    RECORD(addresses, allowInsecureLoopback, PinnedPublicKeyHashes)

    /// None without pins.
    std::shared_ptr<const PinnedCertificateHandler> CertificateHandler() const {
        return PinnedPublicKeyHashes.isEmpty()
                   ? nullptr
                   : std::make_shared<const PinnedCertificateHandler>("assistant", PinnedPublicKeyHashes);
    }
};

} // namespace Dravelin::Assistant
