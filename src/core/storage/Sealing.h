#pragma once

#include <QByteArray>

#include <optional>

namespace Dravelin {

/// Secrets at rest: AES-256-GCM, written as nonce, cipher text and tag. The label is checked along with the content,
/// so a sealed value cannot be moved to another name.
namespace Sealing {
constexpr int KeyBytes = 32;

QByteArray NewKey();
QByteArray Seal(const QByteArray& key, const QByteArray& label, const QByteArray& plain);
/// None for another key or label, or for bytes that were changed.
std::optional<QByteArray> Open(const QByteArray& key, const QByteArray& label, const QByteArray& sealed);
} // namespace Sealing

} // namespace Dravelin
