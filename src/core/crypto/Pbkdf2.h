#pragma once

#include <QByteArray>
#include <QCryptographicHash>

namespace Dravelin {

/// The key derivation of RFC 8018, section 5.2, as a stream of bytes. Texts are given as UTF-8.
class Pbkdf2 {
public:
    Pbkdf2(QCryptographicHash::Algorithm algorithm, QByteArray password, QByteArray salt, int iterations = 1000);

    /// The next bytes of the key. Throws std::length_error once the block index runs out.
    QByteArray GetBytes(qsizetype count);

    /// The hash of the HMAC.
    QCryptographicHash::Algorithm Algorithm;
    QByteArray Salt;
    int IterationCount;

private:
    QByteArray NextBlock();

    QByteArray m_password;
    QByteArray m_unread;
    quint32 m_blocksMade = 0;
};

} // namespace Dravelin
