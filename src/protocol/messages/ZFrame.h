#pragma once

#include <QByteArray>
#include <QString>

#include <functional>
#include <optional>

namespace Dravelin {

/// The frame codec of the TCP links: a signed 32-bit little-endian count of bytes, then that many bytes of UTF-8.
/// One reader serves one connection. It only ever holds bytes that have really arrived.
class ZFrame {
public:
    static constexpr qsizetype LargestFromClient = 131'072;
    static constexpr qsizetype LargestFromServer = 8 * 1024 * 1024;

    explicit ZFrame(qsizetype bufferSize = LargestFromServer) : m_largestBody(bufferSize) {}

    static QByteArray ToFrame(QStringView text);
    /// The text of a frame body; nothing when it is not valid UTF-8.
    static std::optional<QString> Decode(QByteArrayView body);

    /// Takes bytes in any split. False from the moment a length is negative or above the buffer size: the stream has
    /// lost its framing and the connection must end.
    [[nodiscard]] bool FromFrame(QByteArrayView bytes);

    /// Called once for each complete body, in order. The view is valid only during the call.
    std::function<void(QByteArrayView body)> OnPacketRecived;

private:
    /// Delivers the whole frames at the front of `bytes` and returns how many bytes they took.
    qsizetype Deliver(QByteArrayView bytes);

    qsizetype m_largestBody;
    QByteArray m_unfinished;
    bool m_broken = false;
};

} // namespace Dravelin
