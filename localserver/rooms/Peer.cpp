#include "localserver/rooms/Peer.h"

#include "core/MainThread.h"

#include <QPointer>
#include <QTcpSocket>

namespace Dravelin::Local {
namespace {
/// A client that reads nothing for so long is dropped.
constexpr qint64 MostUnsentBytes = 64 * 1024 * 1024;
} // namespace

Peer::Peer(QTcpSocket* socket, QObject* server) : QObject(server), m_socket(socket) {
    socket->setParent(this);
    socket->setSocketOption(QAbstractSocket::LowDelayOption, 1);
    m_frames.OnPacketRecived = [this](QByteArrayView body) {
        ++framesReceived;
        if (const std::optional<QString> message = ZFrame::Decode(body); message && m_isOpen)
            emit received(*message);
    };
    connect(socket, &QTcpSocket::readyRead, this, &Peer::Read);
    connect(socket, &QTcpSocket::disconnected, this, &Peer::Close);
}

void Peer::Send(const QString& message) {
    ++framesSent;
    SendBytes(ZFrame::ToFrame(message));
}

void Peer::SendBytes(QByteArrayView bytes) {
    if (!m_isOpen)
        return;
    if (m_bytesLeft) {
        bytes = bytes.first(std::min<qint64>(bytes.size(), *m_bytesLeft));
        *m_bytesLeft -= bytes.size();
    }
    m_socket->write(bytes.data(), bytes.size());
    m_socket->flush();
    if (m_bytesLeft == 0 || m_socket->bytesToWrite() > MostUnsentBytes)
        Close();
}

void Peer::Close() {
    if (!std::exchange(m_isOpen, false))
        return;
    m_socket->disconnectFromHost();
    MainThread::Post([self = QPointer(this)] {
        if (self)
            emit self->closed();
    });
}

void Peer::Read() {
    if (!m_frames.FromFrame(m_socket->readAll()))
        Close();
}

} // namespace Dravelin::Local
