#pragma once

#include <QByteArrayList>

namespace Dravelin {

/// The datagrams of the older voice: neither signed nor numbered, one port of the server for each speaker.
namespace ZVoipFrame {

/// The server's answer to a registration.
inline constexpr QByteArrayView Registered = "cno";

/// Asks to hear the speaker whose port it is sent to.
QByteArray Registration(int ownSeat);

/// Speech: the sender's seat and its Opus packets of 20 ms each.
QByteArray ToFrame(int IdUserInRoom, const QByteArrayList& Data);
/// The Opus packets; none unless all of them are there.
QByteArrayList fromFrame(QByteArrayView data);
/// How many there are by the datagram's own word.
int CountOf(QByteArrayView data);

} // namespace ZVoipFrame
} // namespace Dravelin
