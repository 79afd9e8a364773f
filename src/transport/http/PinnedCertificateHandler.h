#pragma once

#include <QSet>
#include <QStringList>

#include <optional>

struct x509_st;

namespace Dravelin {

/// Decides alone whether a server is trusted: by the hash of its certificate's public key. It never changes, and is
/// asked on the transport's thread.
class PinnedCertificateHandler {
public:
    /// `label` names the host in the log.
    PinnedCertificateHandler(QString label, const QStringList& pinnedPublicKeyHashes);

    /// A server without a certificate is refused.
    bool ValidateCertificate(const x509_st* certificate) const;
    bool ValidateCertificate(const QByteArray& certificateDer) const;

    /// Base64 of the SHA-256 of the key's bits, without its algorithm; nothing for bytes that are no certificate.
    static std::optional<QString> ComputePublicKeyHash(const QByteArray& certificateDer);

private:
    QSet<QString> m_pins;
    QString m_label;
};

} // namespace Dravelin
