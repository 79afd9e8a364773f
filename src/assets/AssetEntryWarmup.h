#pragma once

#include "core/Task.h"

#include <QObject>

namespace Dravelin {

class AssetDeliveryService;

/// Loads what the first screens use, before the main page opens.
class IAssetEntryWarmup {
public:
    virtual ~IAssetEntryWarmup() = default;
    virtual bool IsReady() const = 0;
    virtual Task<> PrepareAsync(AssetDeliveryService* assets, CancellationToken waiter) = 0;
};

/// A warm-up that can tell how far it is.
class IAssetEntryWarmupProgress {
public:
    virtual ~IAssetEntryWarmupProgress() = default;
    /// From 0 to 1; negative when unknown.
    virtual float Progress() const = 0;
    /// Calls `handler` at every change, until the connection is ended or `receiver` is gone.
    virtual QMetaObject::Connection OnProgressChanged(QObject* receiver, std::function<void(float)> handler) = 0;
};

} // namespace Dravelin
