#include "transport/link/Link.h"

#include "core/Log.h"
#include "protocol/messages/ZFrame.h"

#include <QPointer>
#include <QRandomGenerator>

#include <bit>
#include <ctime>

namespace Dravelin {
namespace {
/// After so long the main thread turns to its frames, and comes back for the rest.
constexpr std::chrono::milliseconds LongestTurn{4};
constexpr qint64 DroppedLoggedInFull = 64;
/// How much longer a link that comes back waits for its login once it was greeted. After a restart everybody signs in
/// at once. Whoever gave up and came anew would be last again, and leave a busy server a login that serves nobody.
constexpr double LongestQueueSeconds = 45;
/// In the order of LinkState.
constexpr const char* StateNames[] = {"ended", "connecting", "accepted", "lost, trying again"};

/// Moves in steps of a few milliseconds, but is cheap enough to be read after every message.
std::chrono::nanoseconds CoarseNow() {
    timespec now;
    clock_gettime(CLOCK_MONOTONIC_COARSE, &now);
    return std::chrono::seconds(now.tv_sec) + std::chrono::nanoseconds(now.tv_nsec);
}
} // namespace

Link::Link(const char* area, QString address, int port, QObject* parent)
    : QObject(parent), m_area(area), m_address(std::move(address)), m_port(port) {}

Link::~Link() {
    Close();
}

void Link::Open() {
    Close();
    SetState(LinkState::Connecting);
    Connect();
}

void Link::Close() {
    SetState(LinkState::Ended);
    m_reconnect.Stop();
    Forget();
}

void Link::Accept() {
    TellProblem({});
    SetState(LinkState::Accepted);
    isAuthenticated = true;
    m_loginDeadline.Stop();
}

void Link::Disconnect() {
    if (!m_channel)
        return;
    const bool wasAccepted = isAuthenticated;
    if (m_state == LinkState::Connecting && !isConnected) {
        Close();
        return OnUnreachable();
    }
    Forget();
    SetState(LinkState::Reconnecting);
    // A server that is away is away for all players at once. They must not all come at the same instants until it is
    // back, and then ask for everything together.
    const double spread = wasAccepted ? 0 : QRandomGenerator::global()->bounded(LongestSpreadSeconds);
    m_reconnect.Start(ReconnectSeconds + spread, [this] { Connect(); });
    OnDropped(wasAccepted);
}

void Link::Transmit(const QString& message) {
    if (!isConnected)
        return;
    QByteArray frame = ZFrame::ToFrame(message);
    if (frame.size() - qsizetype(sizeof(qint32)) > ZFrame::LargestFromClient)
        return Log::Warning(m_area, "A message too long for a frame was not sent.");
    ++m_traffic.sent;
    m_channel->Send(std::move(frame));
}

void Link::LogDropped(const QString& safeText) {
    // A flood of nonsense must not become a flood in the log.
    if (++m_droppedMessages <= DroppedLoggedInFull || std::has_single_bit(quint64(m_droppedMessages)))
        Log::Warning(m_area, QString("Dropped message %1: %2").arg(m_droppedMessages).arg(safeText));
}

void Link::SetState(LinkState state) {
    if (std::exchange(m_state, state) != state)
        m_problems.TellState(m_area, StateNames[int(state)]);
}

void Link::TellProblem(const QString& problem) {
    m_problems.Tell(m_area, QString("%1:%2").arg(m_address).arg(m_port), problem);
}

void Link::Connect() {
    m_traffic = {};
    m_channel = TcpChannel::Open(m_address, m_port, [this] { HandleArrivals(); }, MakeInspector());
    m_loginDeadline.Start([this] {
        TellProblem("It does not answer in time.");
        // Where nobody has spoken, a proxy may hold the line to a server that is gone, and only a new attempt helps.
        if (m_state == LinkState::Reconnecting && m_traffic.handled > 0)
            return m_loginDeadline.Start([this] { Disconnect(); }, Deadline::Answer::InItsOwnTime, LongestQueueSeconds);
        // A first server that never speaks is as good as none.
        if (m_state == LinkState::Connecting)
            isConnected = false;
        Disconnect();
    });
}

void Link::HandleArrivals() {
    // A handler may close this connection, open the next, or delete the link.
    const std::shared_ptr<TcpChannel> channel = m_channel;
    const auto isCurrent = [&, self = QPointer(this)] { return self && m_channel == channel; };
    const auto endOfTurn = CoarseNow() + LongestTurn;

    while (std::optional<TcpChannel::Arrival> arrival = channel->Take()) {
        if (arrival->kind == TcpChannel::Arrival::Ended) {
            if (!isAuthenticated)
                TellProblem(arrival->text);
            return Disconnect();
        }
        if (arrival->kind == TcpChannel::Arrival::Connected) {
            isConnected = true;
            RunGuarded("Link", [&] { OnConnected(); });
        }
        while (isCurrent() && arrival->HasMessage()) {
            if (CoarseNow() >= endOfTurn)
                return channel->PutBack(std::move(*arrival));
            ++m_traffic.handled;
            const QStringView message = arrival->NextMessage();
            RunGuarded("Link", [&] { arrival->hold ? OnHeldMessage(message, arrival->hold) : OnMessage(message); });
        }
        if (!isCurrent())
            return;
        channel->Recycle(std::move(*arrival));
    }
}

void Link::Forget() {
    isConnected = isAuthenticated = false;
    m_loginDeadline.Stop();
    if (m_channel)
        std::exchange(m_channel, {})->Close();
}

} // namespace Dravelin
