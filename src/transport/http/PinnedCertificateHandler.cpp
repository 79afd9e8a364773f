#include "transport/http/PinnedCertificateHandler.h"

#include "core/Log.h"

#include <QHash>
#include <openssl/x509.h>

#include <mutex>

namespace Dravelin {

namespace {

std::optional<QString> HashOf(const X509* certificate) {
    std::array<unsigned char, EVP_MAX_MD_SIZE> digest;
    unsigned size = 0;
    if (!certificate || !X509_pubkey_digest(certificate, EVP_sha256(), digest.data(), &size))
        return std::nullopt;
    return QString::fromLatin1(QByteArrayView(digest.data(), size).toByteArray().toBase64());
}

std::unique_ptr<X509, decltype(&X509_free)> ReadCertificate(const QByteArray& der) {
    auto* bytes = reinterpret_cast<const unsigned char*>(der.constData());
    return {d2i_X509(nullptr, &bytes, der.size()), X509_free};
}

/// Inside a function they would be destroyed before the threads that use them have ended.
std::mutex refusedMutex;
QHash<QString, QString> refusedHashes;

/// A server that is tried again and again must not fill the log.
bool IsNews(const QString& label, const QString& hash) {
    const std::scoped_lock lock(refusedMutex);
    return std::exchange(refusedHashes[label], hash) != hash;
}

} // namespace

PinnedCertificateHandler::PinnedCertificateHandler(QString label, const QStringList& pinnedPublicKeyHashes)
    : m_label(std::move(label)) {
    for (const QString& pin : pinnedPublicKeyHashes)
        m_pins.insert(pin.trimmed());
    m_pins.remove({});
}

bool PinnedCertificateHandler::ValidateCertificate(const X509* certificate) const {
    if (m_pins.isEmpty()) {
        Log::Error("Api", "هاست '" + m_label + "' پینی ندارد — اتصال رد شد.");
        return false;
    }
    const std::optional<QString> hash = HashOf(certificate);
    if (hash && m_pins.contains(*hash))
        return true;
    const QString received = hash.value_or("نامشخص");
    if (IsNews(m_label, received))
        Log::Error("Api", "گواهی هاست '" + m_label + "' با هیچ پینی نخواند. هش دریافتی: " + received);
    return false;
}

bool PinnedCertificateHandler::ValidateCertificate(const QByteArray& certificateDer) const {
    return ValidateCertificate(ReadCertificate(certificateDer).get());
}

std::optional<QString> PinnedCertificateHandler::ComputePublicKeyHash(const QByteArray& certificateDer) {
    return HashOf(ReadCertificate(certificateDer).get());
}

} // namespace Dravelin
