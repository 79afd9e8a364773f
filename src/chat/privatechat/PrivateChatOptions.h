#pragma once

#include "core/Record.h"

namespace Dravelin::PrivateChat {

/// The section "privateChat" of the settings. Without an address there is no private chat.
struct PrivateChatOptions {
    bool Enabled = true;
    /// A "wss" address without a query.
    QString ServerUrl;
    /// Another one begins with an empty store.
    QString CacheEpoch = "1";
    QStringList PinnedPublicKeyHashes;

    bool IsAvailable() const { return Enabled && !ServerUrl.isEmpty(); }
    /// Throws for an address that must not be used.
    void Validate() const;
    /// Each user has a file of their own, for each service.
    QString DatabasePath(const QString& folder, qint64 userId) const;

    RECORD(Enabled, ServerUrl, CacheEpoch, PinnedPublicKeyHashes)
};

} // namespace Dravelin::PrivateChat
