#pragma once

#include "core/Task.h"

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
        /// The messages end to end, and where each ends. A frame that was not UTF-8 is an empty message. After the end,
        /// why it came.
        QString text;
        std::vector<qsizetype> ends;
        std::shared_ptr<void> hold;
        /// How many of them NextMessage has given out.
        size_t taken = 0;

        bool HasMessage() const { return taken < ends.size(); }
        QStringView NextMessage() {
            const qsizetype begin = taken == 0 ? 0 : ends[taken - 1];
            return QStringView(text).sliced(begin, ends[taken++] - begin);
        }
        qsizetype Bytes() const { return text.size() * sizeof(QChar) + ends.size() * sizeof(qsizetype); }
    };

    static constexpr qsizetype MostWaitingBytes = 1024 * 1024;

    /// `arrived` runs on the main thread when there is something to take, and never after Close.
    static std::shared_ptr<TcpChannel> Open(const QString& host, int port, Action arrived, Inspector inspector = {});

    void Send(QByteArray frame);
    std::optional<Arrival> Take();
    /// Makes the rest of an arrival the next to be taken, and has `arrived` run again on the main thread's next pass.
    void PutBack(Arrival rest);
    /// Takes the buffers of a handled arrival for a later one. Under a flood, fresh memory costs more than decoding.
    void Recycle(Arrival handled);
    /// Gives what was sent a moment to go out.
    void Close();

private:
    class Socket;

    Task<> Connect(QString host, int port, Inspector inspector);

    void Put(Arrival arrival);
    Arrival TakeBlank();
    bool PauseIfFull();

    /// Under the lock. One notice at most is under way, or each would get a turn of its own before the next frame.
    void Notify();
    void OnSocket(std::function<void(Socket&)> action);

    /// Main thread.
    Action m_arrived;
    CancellationSource m_closed;
    /// I/O thread; null once the socket is gone.
    Socket* m_socket = nullptr;

    std::mutex m_mutex;
    std::deque<Arrival> m_waiting;
    std::vector<Arrival> m_blanks;
    qsizetype m_waitingBytes = 0;
    bool m_paused = false;
    bool m_isNotified = false;
};

} // namespace Dravelin
