#pragma once

#include "assets/AssetDeliveryService.h"
#include "core/Concurrently.h"

#include <QPointer>

namespace Dravelin {

/// A fixed list of assets that stay loaded until the set is disposed. Main thread only.
template <class T>
class RetainedAssetSet {
public:
    RetainedAssetSet(AssetDeliveryService* service, QStringList keys, int concurrency = 1)
        : m_service(service), m_keys(std::move(keys)), m_concurrency(concurrency), m_leases(m_keys.size()) {
        if (!service)
            throw std::invalid_argument("service");
        if (m_keys.isEmpty())
            throw std::invalid_argument("Asset keys are required.");
        if (concurrency < 1 || concurrency > 32)
            throw std::out_of_range("concurrency");
    }
    Q_DISABLE_COPY_MOVE(RetainedAssetSet)
    ~RetainedAssetSet() { Dispose(); }

    const QStringList& Keys() const { return m_keys; }
    int SuccessfulLoads() const { return m_successfulLoads; }
    bool IsReady() const { return m_successfulLoads == m_keys.size(); }
    /// `handler` is told of every asset that has loaded.
    void OnProgress(std::function<void(int loaded, int total)> handler) { m_progressed = std::move(handler); }

    /// Starts the load or joins it; after a failure it goes on with what is missing. Cancelling ends only the wait.
    Task<> PrepareAsync(CancellationToken token = {}) {
        if (m_lifetime.IsCancelled())
            throw std::logic_error("RetainedAssetSet is disposed.");
        ThrowIfCancelled(token);
        if (!m_preparation || m_preparation->IsDone())
            m_preparation =
                Share(Concurrently(m_keys.size(), m_concurrency, [this, live = m_lifetime.Token()](qsizetype index) {
                    ThrowIfCancelled(live);
                    return LoadAsync(index, live);
                }));
        co_await WaitOrCancel(*m_preparation, token);
    }

    /// In the order of the keys.
    QList<T> GetAssets() const {
        if (!IsReady())
            throw std::logic_error("Retained assets are not ready.");
        QList<T> assets;
        for (const AssetLease<T>& lease : m_leases)
            assets.append(lease.Asset());
        return assets;
    }

    void Dispose() {
        m_lifetime.Cancel();
        m_leases.clear();
        m_successfulLoads = 0;
    }

private:
    Task<> LoadAsync(qsizetype index, CancellationToken lifetime) {
        if (m_leases[index])
            co_return;
        if (!m_service)
            throw OperationCancelled();
        AssetLease<T> lease = co_await m_service->template AcquireAsync<T>(m_keys[index], lifetime);
        ThrowIfCancelled(lifetime);
        m_leases[index] = std::move(lease);
        ++m_successfulLoads;
        if (m_progressed)
            m_progressed(m_successfulLoads, int(m_keys.size()));
    }

    const QPointer<AssetDeliveryService> m_service;
    const QStringList m_keys;
    const int m_concurrency;
    std::vector<AssetLease<T>> m_leases;
    int m_successfulLoads = 0;
    std::function<void(int, int)> m_progressed;
    std::optional<Completion<>> m_preparation;
    CancellationSource m_lifetime;
};

} // namespace Dravelin
