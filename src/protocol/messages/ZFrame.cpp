#include "protocol/messages/ZFrame.h"

#include <QtEndian>

namespace Dravelin {
namespace {
constexpr qsizetype LengthSize = sizeof(qint32);
}

QByteArray ZFrame::ToFrame(QStringView text) {
    const QByteArray body = text.toUtf8();
    QByteArray frame(LengthSize, Qt::Uninitialized);
    qToLittleEndian(qint32(body.size()), frame.data());
    return frame.append(body);
}

std::optional<QString> ZFrame::Decode(QByteArrayView body) {
    QString text = QString::fromUtf8(body);
    // Damage shows as the replacement character, which a player may also have typed.
    if (text.contains(QChar::ReplacementCharacter) && !body.isValidUtf8())
        return std::nullopt;
    return text;
}

bool ZFrame::FromFrame(QByteArrayView bytes) {
    if (m_broken)
        return false;
    if (m_unfinished.isEmpty()) {
        m_unfinished = bytes.sliced(Deliver(bytes)).toByteArray();
    } else if (const qsizetype taken = Deliver(m_unfinished.append(bytes))) {
        m_unfinished = m_unfinished.sliced(taken);
    }
    if (m_broken)
        m_unfinished.clear();
    return !m_broken;
}

qsizetype ZFrame::Deliver(QByteArrayView bytes) {
    qsizetype taken = 0;
    while (bytes.size() - taken >= LengthSize) {
        const qsizetype length = qFromLittleEndian<qint32>(bytes.data() + taken);
        m_broken = length < 0 || length > m_largestBody;
        if (m_broken || bytes.size() - taken - LengthSize < length)
            break;
        if (OnPacketRecived)
            OnPacketRecived(bytes.sliced(taken + LengthSize, length));
        taken += LengthSize + length;
    }
    return taken;
}

} // namespace Dravelin
