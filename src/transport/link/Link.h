#pragma once

#include "core/Log.h"
#include "transport/link/Deadline.h"
#include "transport/link/TcpChannel.h"

#include <QObject>

namespace Dravelin {

enum class LinkState {
    /// Not started, given up, refused or ended: it does nothing by itself.
    Ended,
    /// On its way to its first accepted login.
    Connecting,
    Accepted,
    /// It was connected once, has dropped, and keeps trying.
    Reconnecting,
};

/// What the three links share: one connection at a time, a limit on the time to an accepted login, and coming back
/// after a drop. A link lives on the main thread, where everything that happened to its connection is handled in the
/// order in which it happened. Nothing of a connection is handled after that connection was closed from here.
class Link : public QObject {
    Q_OBJECT

public:
    static constexpr double ReconnectSeconds = 1;
    /// What an attempt in vain may add to that.
    static constexpr double LongestSpreadSeconds = 1;

    struct Traffic {
        qint64 sent = 0;
        qint64 handled = 0;
    };

    ~Link() override;

    /// The connection is up, whether or not the login was accepted.
    bool isConnected = false;
    bool isAuthenticated = false;
    bool IsConnected() const { return isConnected; }
    LinkState State() const { return m_state; }
    /// The frames of the present connection.
    Traffic FrameCounts() const { return m_traffic; }

    /// Drops the connection as if it had been cut.
    void Disconnect();

protected:
    /// Its lines in the log belong to `area`.
    Link(const char* area, QString address, int port, QObject* parent);

    void Open();
    /// Ends the link for good, without any hook. What was sent before still goes out.
    void Close();
    void Accept();
    /// Sends whether or not the login was accepted; nothing without a connection.
    void Transmit(const QString& message);
    /// Logs a message that is not acted on, in a form that is safe to log.
    void LogDropped(const QString& safeText);
    /// Logs that the server does not accept the login.
    void TellRefusal() { TellProblem("It refuses the sign-in."); }

    virtual void OnConnected() {}
    /// An error that leaves it costs that message alone.
    virtual void OnMessage(QStringView message) = 0;
    /// Takes the place of OnMessage when the inspector has returned something for this message or one that came along
    /// with it.
    virtual void OnHeldMessage(QStringView message, const std::shared_ptr<void>& /*hold*/) { OnMessage(message); }
    /// The link will try again.
    virtual void OnDropped(bool /*wasAccepted*/) {}
    /// The first attempt failed, and the link has ended.
    virtual void OnUnreachable() = 0;
    virtual TcpChannel::Inspector MakeInspector() { return {}; }

private:
    void SetState(LinkState state);
    /// Logs why there is no accepted login.
    void TellProblem(const QString& problem);
    void Connect();
    void HandleArrivals();
    void Forget();

    const char* const m_area;
    QString m_address;
    int m_port;
    LinkState m_state = LinkState::Ended;
    ServerProblems m_problems;
    std::shared_ptr<TcpChannel> m_channel;
    Traffic m_traffic;
    Deadline m_loginDeadline;
    Timer m_reconnect;
    qint64 m_droppedMessages = 0;
};

} // namespace Dravelin
