#include "protocol/assistant/ChatFrames.h"

#include "protocol/assistant/WireMessage.h"

#include <QtEndian>

namespace Dravelin::Assistant {
namespace {
constexpr qsizetype HeaderBytes = sizeof(quint32);
} // namespace

QByteArray ChatFrames::ToFrame(const QByteArray& json) {
    QByteArray frame(HeaderBytes, Qt::Uninitialized);
    qToBigEndian(quint32(json.size()), frame.data());
    return frame + json;
}

std::optional<QByteArray> ChatFrames::Take() {
    if (m_received.size() < HeaderBytes)
        return std::nullopt;
    const auto size = qFromBigEndian<quint32>(m_received.constData());
    if (size == 0 || size > WireMessage::MaximumBytes)
        throw DataFormatError("اندازه بسته معتبر نیست.");
    if (m_received.size() < HeaderBytes + qsizetype(size))
        return std::nullopt;
    const QByteArray json = m_received.mid(HeaderBytes, size);
    m_received.remove(0, HeaderBytes + size);
    return json;
}

} // namespace Dravelin::Assistant
