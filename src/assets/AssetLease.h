#pragma once

#include "assets/AssetPool.h"

namespace Dravelin {

/// Keeps a delivered asset loaded until it is disposed or destroyed. Main thread only.
template <class T>
class AssetLease {
public:
    AssetLease() = default;
    explicit AssetLease(AssetPool::Claim claim) : m_claim(std::move(claim)) {}

    /// False for an empty lease, and once it was disposed.
    explicit operator bool() const { return bool(m_claim); }

    /// Throws std::logic_error when the lease, or the service that gave it, was disposed.
    const T& Asset() const { return std::get<T>(m_claim.Get()); }
    void Dispose() { m_claim = {}; }

private:
    AssetPool::Claim m_claim;
};

} // namespace Dravelin
