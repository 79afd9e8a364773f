#include "net/link/TcpChannel.h"

#include "engine/Log.h"
#include "net/link/IoThread.h"
#include "net/protocol/ZFrame.h"

#include <QStringDecoder>
#include <QTcpSocket>
#include <QTimer>

namespace Dravelin {
namespace {
/// Small enough for the main thread to handle one read without a pause that shows.
constexpr qsizetype ReadSize = 16 * 1024;
constexpr qsizetype SocketBufferSize = 256 * 1024;
constexpr qsizetype MostUnsentBytes = 4 * 1024 * 1024;
constexpr std::chrono::seconds TimeToFlush{2};
} // namespace

/// The I/O thread's half of a channel. It deletes itself when the connection has ended.
class TcpChannel::Socket : public QObject {
public:
    Socket(std::shared_ptr<TcpChannel> channel, Inspector inspector)
        : QObject(IoThread::Context()), m_channel(std::move(channel)), m_inspector(std::move(inspector)) {
        m_channel->m_socket = this;
        m_frames.OnPacketRecived = [this](QByteArrayView body) { Collect(body); };
        m_tcp.setReadBufferSize(SocketBufferSize);
        connect(&m_tcp, &QTcpSocket::connected, this, [this] {
            m_tcp.setSocketOption(QAbstractSocket::LowDelayOption, 1);
            m_tcp.setSocketOption(QAbstractSocket::KeepAliveOption, 1);
            m_channel->Put({Arrival::Connected});
        });
        connect(&m_tcp, &QTcpSocket::readyRead, this, &Socket::Read);
        connect(&m_tcp, &QTcpSocket::errorOccurred, this, [this] {
            m_peerIsGone = true;
            Read();
        });
    }

    ~Socket() override { Detach(); }

    void Connect(const QString& host, int port) { m_tcp.connectToHost(host, quint16(port)); }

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
                m_channel->Put(std::exchange(m_reading, {}));
            }
            if (!isFramed) {
                Log::Warning("[Net] A frame with an impossible length ends the connection.");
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
        qsizetype end = m_decoder.appendToBuffer(text.data() + begin, body) - text.constData();
        if (m_decoder.hasError()) {
            end = begin;
            m_decoder.resetState();
        }
        m_reading.ends.push_back(end);
        if (m_inspector && !m_reading.hold)
            m_reading.hold = m_inspector(QStringView(text).sliced(begin, end - begin));
    }

    void End() {
        m_channel->Put({Arrival::Ended});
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
    QStringDecoder m_decoder{QStringDecoder::Utf8, QStringDecoder::Flags(QStringDecoder::Flag::Stateless) |
                                                       QStringDecoder::Flag::ConvertInitialBom};
    Arrival m_reading;
    qsizetype m_readBytes = 0;
    bool m_peerIsGone = false;
};

std::shared_ptr<TcpChannel> TcpChannel::Open(const QString& host, int port, Action arrived, Inspector inspector) {
    auto channel = std::make_shared<TcpChannel>();
    channel->m_arrived = std::move(arrived);
    IoThread::Post([channel, host, port, inspector = std::move(inspector)] {
        (new Socket(channel, inspector))->Connect(host, port);
    });
    return channel;
}

void TcpChannel::Send(QByteArray frame) {
    OnSocket([frame = std::move(frame)](Socket& socket) { socket.Send(frame); });
}

void TcpChannel::Close() {
    m_arrived = {};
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

void TcpChannel::Notify() {
    MainThread::Post([self = shared_from_this()] {
        if (const Action arrived = self->m_arrived)
            arrived();
    });
}

void TcpChannel::Put(Arrival arrival) {
    std::unique_lock lock(m_mutex);
    m_waitingBytes += arrival.Bytes();
    m_waiting.push_back(std::move(arrival));
    const bool isFirst = m_waiting.size() == 1;
    lock.unlock();
    if (isFirst)
        Notify();
}

bool TcpChannel::PauseIfFull() {
    const std::scoped_lock lock(m_mutex);
    m_paused = m_waitingBytes >= MostWaitingBytes;
    return m_paused;
}

void TcpChannel::OnSocket(std::function<void(Socket&)> action) {
    IoThread::Post([self = shared_from_this(), action = std::move(action)] {
        if (self->m_socket)
            action(*self->m_socket);
    });
}

} // namespace Dravelin
