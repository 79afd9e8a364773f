/*
 * Bytes from the socket go through m_frames, which hands each packet to a callback that strips the
 * header and queues the text in m_heard. TakeUpTo moves messages from there to the caller's list.
 * Hear waits for more with the clock standing still, HearLater while moving it.
 */
#include "tests/support/guest/Guest.h"

#include "core/Time.h"
#include "localserver/rooms/FrameServer.h"
#include "protocol/messages/Message.h"

#include <gtest/gtest.h>

namespace Dravelin {

Guest::Guest(TestLoop& loop, int port) : m_loop(loop) {
    m_frames.OnPacketRecived = [this](QByteArrayView body) {
        m_heard.append(QString::fromUtf8(body).mid(Message::CharsVallidator.size()));
    };
    QObject::connect(&m_socket, &QTcpSocket::readyRead,
                     [this] { EXPECT_TRUE(m_frames.FromFrame(m_socket.readAll())); });
    m_socket.connectToHost(Local::FrameServer::Address, quint16(port));
    // The constructor returns only once this has come, so the socket is connected by the time its
    // option is set; Qt ignores the option on a socket that has not begun to connect.
    Hear("cnn^");
    m_socket.setSocketOption(QAbstractSocket::LowDelayOption, 1);
}

void Guest::Say(const QString& message) {
    m_socket.write(ZFrame::ToFrame(QString(Message::CharsVallidator + message)));
}

QStringList Guest::Hear(const QString& beginning) {
    QStringList heard;
    if (!m_loop.WaitFor([&] { return TakeUpTo(beginning, heard); }))
        throw std::runtime_error("The guest never heard " + beginning.toStdString());
    return heard;
}

QStringList Guest::HearLater(const QString& beginning) {
    constexpr double longestGameSeconds = 3600;
    constexpr double stepSeconds = 0.25;
    QStringList heard;
    for (const double end = Time::Real() + longestGameSeconds; !TakeUpTo(beginning, heard);) {
        if (Time::Real() > end)
            throw std::runtime_error("The guest never heard " + beginning.toStdString());
        // One frame of a quarter second, where the default step would make thirteen.
        m_loop.Advance(stepSeconds, stepSeconds);
    }
    return heard;
}

// Messages after the wanted one stay queued: with a, b and c waiting and b wanted, `taken` gets a
// and b, and c is left for the next call.
bool Guest::TakeUpTo(const QString& beginning, QStringList& taken) {
    const auto hasCome = [&] { return !taken.isEmpty() && taken.last().startsWith(beginning); };
    while (!hasCome() && !m_heard.isEmpty())
        taken.append(m_heard.takeFirst());
    return hasCome();
}

} // namespace Dravelin
