#pragma once

#include "core/Record.h"
#include "core/Task.h"

#include <stdexcept>

namespace Dravelin {

/// Both must be the backend's.
struct CipherSettings {
    QString passphrase = "Kw7hNq2xRv9mTb4#";
    /// The initialisation vector: 16 bytes in hexadecimal.
    QString vector = "9fa3c7e25b8d406f1e7ac9b3d5f82a64";

    bool HasValidVector() const;
    RECORD(passphrase, vector)
};

/// The cipher text is not Base64, is damaged, or was made with another key.
struct CipherError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// The string cipher whose format is shared with the backend: AES-128-CBC over UTF-16 text, with a fixed vector and
/// no authentication. Any thread may use it. The asynchronous forms work on the thread pool.
class EncryptLIB {
public:
    /// Throws std::invalid_argument for a vector that is not valid.
    explicit EncryptLIB(const CipherSettings& settings);

    static QByteArray DeriveKeyFromPassword(const QString& password);

    QString EncryptToString(const QString& clearText) const;
    /// Throws CipherError.
    QString DecryptFromString(const QString& encrypted) const;

    Completion<QByteArray> EncryptAsync(const QString& clearText, const QString& passphrase) const;
    Completion<QString> DecryptAsync(const QByteArray& encrypted, const QString& passphrase) const;
    Completion<QString> EncryptToStringAsync(const QString& clearText,
                                             const std::optional<QString>& passphrase = {}) const;
    Completion<QString> DecryptFromStringAsync(const QString& encrypted,
                                               const std::optional<QString>& passphrase = {}) const;

private:
    EncryptLIB WithPassphrase(const std::optional<QString>& passphrase) const;
    QByteArray Encrypt(const QString& clearText) const;
    QString Decrypt(const QByteArray& encrypted) const;

    QString m_passphrase;
    QByteArray m_vector;
};

} // namespace Dravelin
