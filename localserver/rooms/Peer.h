#pragma once

#include "protocol/messages/ZFrame.h"

#include <QObject>

class QTcpSocket;

namespace Dravelin::Local {

struct Account;

/// One client's connection to a local server, which owns it.
class Peer : public QObject {
    Q_OBJECT

public:
    /// Takes over the socket.
    Peer(QTcpSocket* socket, QObject* server);

    /// Null until the login is accepted.
    Account* account = nullptr;
    bool wantsProfiles = false;
    qint64 framesSent = 0;
    qint64 framesReceived = 0;

    bool IsOpen() const { return m_isOpen; }
    void Send(const QString& message);
    void SendBytes(QByteArrayView bytes);
    /// Ends the connection after what was sent. `closed` follows later, never inside this call.
    void Close();
    /// Ends the connection once so many more bytes were sent, even in the middle of a frame.
    void CutAfter(qint64 bytes) { m_bytesLeft = bytes; }

signals:
    void received(const QString& message);
    void closed();

private:
    void Read();

    QTcpSocket* m_socket;
    ZFrame m_frames{ZFrame::LargestFromClient};
    std::optional<qint64> m_bytesLeft;
    bool m_isOpen = true;
};

} // namespace Dravelin::Local
