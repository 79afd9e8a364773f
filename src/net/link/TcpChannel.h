#pragma once

#include "engine/MainThread.h"

#include <QString>

#include <memory>
#include <optional>
#include <vector>

namespace Dravelin {

/// One TCP connection, from its first attempt to its end. The socket lives on the I/O thread, which cuts the bytes into
/// frames and decodes them; the main thread takes what has arrived. While too much waits, the socket is not read.
class TcpChannel : public std::enable_shared_from_this<TcpChannel> {
public:
    /// Sees each message on the I/O thread. What it returns is kept until the message was handled or discarded.
    using Inspector = std::function<std::shared_ptr<void>(QStringView message)>;

    /// What happened on the connection: it was made, one read brought messages, or it has ended.
    struct Arrival {
        enum Kind { Connected, Messages, Ended };

        Kind kind = Messages;
        /// The messages end to end, and where each ends. A frame that was not UTF-8 is an empty message.
        QString text;
        std::vector<qsizetype> ends;
        std::shared_ptr<void> hold;

        qsizetype Bytes() const { return text.size() * sizeof(QChar) + ends.size() * sizeof(qsizetype); }
    };

    static constexpr qsizetype MostWaitingBytes = 1024 * 1024;

    /// `arrived` runs on the main thread when there is something to take, and never after Close.
    static std::shared_ptr<TcpChannel> Open(const QString& host, int port, Action arrived, Inspector inspector = {});

    void Send(QByteArray frame);
    std::optional<Arrival> Take();
    /// Has `arrived` run again on the main thread's next pass.
    void Notify();
    /// Gives what was sent a moment to go out.
    void Close();

private:
    class Socket;

    /// From the I/O thread.
    void Put(Arrival arrival);
    bool PauseIfFull();
    void OnSocket(std::function<void(Socket&)> action);

    /// Main thread.
    Action m_arrived;
    /// I/O thread; null once the socket is gone.
    Socket* m_socket = nullptr;

    std::mutex m_mutex;
    std::deque<Arrival> m_waiting;
    qsizetype m_waitingBytes = 0;
    bool m_paused = false;
};

} // namespace Dravelin
