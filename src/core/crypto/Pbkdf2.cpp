#include "core/crypto/Pbkdf2.h"

#include <QMessageAuthenticationCode>
#include <QtEndian>

#include <stdexcept>

namespace Dravelin {

Pbkdf2::Pbkdf2(QCryptographicHash::Algorithm algorithm, QByteArray password, QByteArray salt, int iterations)
    : Algorithm(algorithm), Salt(std::move(salt)), IterationCount(iterations), m_password(std::move(password)) {}

QByteArray Pbkdf2::GetBytes(qsizetype count) {
    while (m_unread.size() < count)
        m_unread += NextBlock();
    const QByteArray bytes = m_unread.left(count);
    m_unread.remove(0, count);
    return bytes;
}

QByteArray Pbkdf2::NextBlock() {
    if (m_blocksMade == std::numeric_limits<quint32>::max())
        throw std::length_error("Derived key too long.");
    QByteArray index(sizeof(quint32), Qt::Uninitialized);
    qToBigEndian(++m_blocksMade, index.data());

    QByteArray link = QMessageAuthenticationCode::hash(Salt + index, m_password, Algorithm);
    QByteArray block(link.constData(), link.size());
    for (int iteration = 1; iteration < IterationCount; ++iteration) {
        link = QMessageAuthenticationCode::hash(link, m_password, Algorithm);
        std::ranges::transform(block, std::as_const(link), block.begin(), std::bit_xor<char>());
    }
    return block;
}

} // namespace Dravelin
