#include "transport/link/TcpChannel.h"

#include "core/Log.h"
#include "protocol/messages/ZFrame.h"
#include "transport/http/HttpTransport.h"
#include "transport/link/IoThread.h"

#include <QTcpSocket>
#include <QTimer>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unicode/ustring.h>

namespace Dravelin {
namespace {
constexpr qsizetype ReadSize = 16 * 1024;
/// What is kept for reuse: enough for a full queue of ordinary reads, and no buffer of an outsize message.
constexpr size_t MostBlanks = 32;
constexpr qsizetype LongestBlankText = 4 * ReadSize;
constexpr qsizetype MostUnsentBytes = 4 * 1024 * 1024;
constexpr std::chrono::seconds TimeToFlush{2};
/// A peer that acknowledges nothing for so long is gone. An idle link asks for a sign of life from half that time on.
/// What is sent just before an idle link is given up starts the time anew, so a silence may last twice as long.
constexpr int LongestSilenceSeconds = 8;

void EndOnSilence(qintptr socket) {
    const auto set = [socket](int level, int option, int value) {
        if (setsockopt(int(socket), level, option, &value, sizeof value) != 0)
            Log::Warning("Net", "The system refuses a time-out; a silent network may go unnoticed.");
    };
    set(SOL_SOCKET, SO_KEEPALIVE, 1);
    set(IPPROTO_TCP, TCP_KEEPIDLE, LongestSilenceSeconds / 2);
    set(IPPROTO_TCP, TCP_KEEPINTVL, LongestSilenceSeconds / 4);
    set(IPPROTO_TCP, TCP_USER_TIMEOUT, LongestSilenceSeconds * 1000);
}

/// Writes the text to `out`, which has room for one character a byte, and gives its length: 0 unless it is UTF-8.
/// Most messages are a few ASCII characters, for which the call of a decoder costs more than the work.
qsizetype DecodeUtf8(QByteArrayView body, QChar* out) {
    uchar allBits = 0;
    for (qsizetype index = 0; index < body.size(); ++index) {
        allBits |= body[index];
        out[index] = QLatin1Char(body[index]);
    }
    if (allBits < 0x80)
        return body.size();

    const auto size = int32_t(body.size());
    int32_t length = 0;
    UErrorCode error = U_ZERO_ERROR;
    u_strFromUTF8(reinterpret_cast<UChar*>(out), size, &length, body.data(), size, &error);
    return U_SUCCESS(error) ? length : 0;
}
} // namespace

/// The I/O thread's half of a channel. It deletes itself when the connection has ended.
class TcpChannel::Socket : public QObject {
public:
    Socket(std::shared_ptr<TcpChannel> channel, Connection& connection, Inspector inspector)
        : QObject(IoThread::Context()), m_channel(std::move(channel)), m_inspector(std::move(inspector)) {
        m_channel->m_socket = this;
        m_frames.OnPacketRecived = [this](QByteArrayView body) { Collect(body); };
        m_tcp.setReadBufferSize(ReadSize);
        connect(&m_tcp, &QTcpSocket::readyRead, this, &Socket::Read);
        connect(&m_tcp, &QTcpSocket::errorOccurred, this, [this] {
            m_peerIsGone = true;
            Read();
        });
        m_tcp.setSocketDescriptor(connection.Take());
        m_tcp.setSocketOption(QAbstractSocket::LowDelayOption, 1);
        EndOnSilence(m_tcp.socketDescriptor());
        m_channel->Put({Arrival::Connected});
    }

    ~Socket() override { Detach(); }

    void Send(const QByteArray& frame) {
        if (m_tcp.bytesToWrite() > MostUnsentBytes)
            End();
        else if (!m_peerIsGone)
            m_tcp.write(frame);
    }

    void Read() {
        // The last words of a peer that has gone are read even while the main thread is behind.
        while (m_tcp.bytesAvailable() > 0 && (m_peerIsGone || !m_channel->PauseIfFull())) {
            char bytes[ReadSize];
            m_readBytes = m_tcp.read(bytes, ReadSize);
            if (m_readBytes <= 0)
                break;
            const bool isFramed = m_frames.FromFrame({bytes, m_readBytes});
            if (!m_reading.ends.empty()) {
                m_reading.text.truncate(m_reading.ends.back());
                m_channel->Put(std::exchange(m_reading, m_channel->TakeBlank()));
            }
            if (!isFramed) {
                Log::Warning("Net", "A frame with an impossible length ends the connection.");
                return End();
            }
        }
        if (m_peerIsGone)
            End();
    }

    void Close() {
        Detach();
        m_tcp.flush();
        if (m_tcp.bytesToWrite() == 0)
            deleteLater();
        else
            QTimer::singleShot(TimeToFlush, this, &QObject::deleteLater);
    }

private:
    void Collect(QByteArrayView body) {
        QString& text = m_reading.text;
        const qsizetype begin = m_reading.ends.empty() ? 0 : m_reading.ends.back();
        // Room for the rest of this read as well; what is left over is cut off when the read is handed on.
        if (text.size() < begin + body.size())
            text.resize(begin + body.size() + m_readBytes);
        const qsizetype end = begin + DecodeUtf8(body, text.data() + begin);
        m_reading.ends.push_back(end);
        if (m_inspector && !m_reading.hold)
            m_reading.hold = m_inspector(QStringView(text).sliced(begin, end - begin));
    }

    void End() {
        m_channel->Put({Arrival::Ended, m_tcp.errorString()});
        Detach();
        deleteLater();
    }

    void Detach() {
        m_tcp.disconnect(this);
        m_channel->m_socket = nullptr;
    }

    std::shared_ptr<TcpChannel> m_channel;
    Inspector m_inspector;
    QTcpSocket m_tcp;
    ZFrame m_frames;
    Arrival m_reading;
    qsizetype m_readBytes = 0;
    bool m_peerIsGone = false;
};

std::shared_ptr<TcpChannel> TcpChannel::Open(const QString& host, int port, Action arrived, Inspector inspector) {
    auto channel = std::make_shared<TcpChannel>();
    channel->m_arrived = std::move(arrived);
    Forget(channel->Connect(host, port, std::move(inspector)));
    return channel;
}

Task<> TcpChannel::Connect(QString host, int port, Inspector inspector) {
    const auto self = shared_from_this();
    const HttpResponse answer = co_await ConnectTo(host, port, m_closed.Token());
    if (m_closed.IsCancelled())
        co_return;
    if (answer.connection)
        IoThread::Post([=] { new Socket(self, *answer.connection, inspector); });
    else
        Put({Arrival::Ended, answer.error});
}

void TcpChannel::Send(QByteArray frame) {
    OnSocket([frame = std::move(frame)](Socket& socket) { socket.Send(frame); });
}

void TcpChannel::Close() {
    m_arrived = {};
    m_closed.Cancel();
    OnSocket(&Socket::Close);
    const std::scoped_lock lock(m_mutex);
    m_waiting.clear();
}

std::optional<TcpChannel::Arrival> TcpChannel::Take() {
    const std::scoped_lock lock(m_mutex);
    if (m_waiting.empty())
        return std::nullopt;
    Arrival arrival = std::move(m_waiting.front());
    m_waiting.pop_front();
    m_waitingBytes -= arrival.Bytes();
    if (m_paused && m_waitingBytes < MostWaitingBytes / 2) {
        m_paused = false;
        OnSocket(&Socket::Read);
    }
    return arrival;
}

void TcpChannel::PutBack(Arrival rest) {
    const std::scoped_lock lock(m_mutex);
    m_waitingBytes += rest.Bytes();
    m_waiting.push_front(std::move(rest));
    Notify();
}

void TcpChannel::Recycle(Arrival handled) {
    handled.text.resize(0);
    handled.ends.clear();
    const std::scoped_lock lock(m_mutex);
    if (m_blanks.size() < MostBlanks && handled.text.capacity() <= LongestBlankText)
        m_blanks.push_back({.text = std::move(handled.text), .ends = std::move(handled.ends)});
}

TcpChannel::Arrival TcpChannel::TakeBlank() {
    const std::scoped_lock lock(m_mutex);
    if (m_blanks.empty())
        return {};
    Arrival blank = std::move(m_blanks.back());
    m_blanks.pop_back();
    return blank;
}

void TcpChannel::Put(Arrival arrival) {
    const std::scoped_lock lock(m_mutex);
    m_waitingBytes += arrival.Bytes();
    m_waiting.push_back(std::move(arrival));
    Notify();
}

bool TcpChannel::PauseIfFull() {
    const std::scoped_lock lock(m_mutex);
    m_paused = m_waitingBytes >= MostWaitingBytes;
    return m_paused;
}

void TcpChannel::Notify() {
    if (std::exchange(m_isNotified, true))
        return;
    MainThread::Post([self = shared_from_this()] {
        {
            const std::scoped_lock lock(self->m_mutex);
            self->m_isNotified = false;
        }
        if (const Action arrived = self->m_arrived)
            arrived();
    });
}

void TcpChannel::OnSocket(std::function<void(Socket&)> action) {
    IoThread::Post([self = shared_from_this(), action = std::move(action)] {
        if (self->m_socket)
            action(*self->m_socket);
    });
}

} // namespace Dravelin
