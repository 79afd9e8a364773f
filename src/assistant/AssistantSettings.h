#pragma once

#include "core/Record.h"

namespace Dravelin::Assistant {

/// The section "assistant" of the settings. Without addresses there is no assistant.
struct AssistantSettings {
    QStringList addresses;
    bool allowInsecureLoopback = false;
    QStringList PinnedPublicKeyHashes;
    RECORD(addresses, allowInsecureLoopback, PinnedPublicKeyHashes)
};

} // namespace Dravelin::Assistant
