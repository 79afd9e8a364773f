#include "voice/wire/ZVoipFrame.h"

#include "voice/wire/SharedVoiceWire.h"

#include <QtEndian>

namespace Dravelin {
namespace {

void Append(QByteArray& frame, qsizetype value) {
    const quint16 bytes = qToLittleEndian(quint16(value));
    frame.append(reinterpret_cast<const char*>(&bytes), sizeof bytes);
}

} // namespace

QByteArray ZVoipFrame::Registration(int ownSeat) {
    return "cnn," + QByteArray::number(ownSeat).rightJustified(5, ' ', true);
}

QByteArray ZVoipFrame::ToFrame(int IdUserInRoom, const QByteArrayList& Data) {
    QByteArray frame;
    Append(frame, IdUserInRoom);
    Append(frame, Data.size());
    for (const QByteArray& packet : Data) {
        Append(frame, packet.size());
        frame += packet;
    }
    return frame;
}

QByteArrayList ZVoipFrame::fromFrame(QByteArrayView data) {
    if (data.size() < SharedVoiceWire::SmallestAudio)
        return {};
    QByteArrayView rest = SharedVoiceWire::FramesOf(data);
    QByteArrayList packets;
    for (int left = CountOf(data); left > 0; --left) {
        const std::optional<QByteArrayView> packet = SharedVoiceWire::TakeFrame(rest);
        if (!packet)
            return {};
        packets += packet->toByteArray();
    }
    return packets;
}

int ZVoipFrame::CountOf(QByteArrayView data) {
    return data.size() < SharedVoiceWire::SmallestAudio ? 0 : qFromLittleEndian<quint16>(data.data() + 2);
}

} // namespace Dravelin
