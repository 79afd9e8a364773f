#pragma once

#include "voice/older/SpeakerPorts.h"

#include <QStringList>

#include <deque>
#include <optional>

namespace Dravelin {

/// Lets an administrator without a place in a room hear it on the older voice. It asks the room server for a grant,
/// keeps that alive, and hands out what the speakers say. Once it has ended, with a notice, another one has to begin.
/// Main thread only.
class AdminRoomListener {
public:
    /// What it needs of the room that it listens to.
    struct Callbacks {
        std::function<void(const QString& message)> sendControl;
        /// False when it could not be played whole.
        std::function<bool(const AdminRoomListener&, int speaker, const QByteArray& datagram)> playFrame;
        std::function<void(const QString& notice)> showNotice;
        std::function<void(const AdminRoomListener&)> stopPlayback;
    };

    /// Older speech is not played any more.
    static constexpr std::chrono::milliseconds OldestFrame{500};
    static constexpr size_t MostFrames = 128;
    static constexpr qsizetype MostBytes = 262'144;
    static constexpr int MostPlayedAtOnce = 32;

    /// Asks for the grant.
    AdminRoomListener(const QHostAddress& serverAddress, int senderPort, Callbacks room);
    /// Says nothing, neither to the room nor to the player.
    ~AdminRoomListener() { Dispose(); }
    AdminRoomListener(const AdminRoomListener&) = delete;
    AdminRoomListener& operator=(const AdminRoomListener&) = delete;

    /// The fields of the room server's reply; those of another request are ignored.
    void HandleReply(const QStringList& reply);
    /// Once a frame, with whether the player may still listen.
    void Tick(bool connectionEligible);
    void Stop();

    bool IsClosed() const { return m_isClosed; }
    int DroppedFrames() const { return m_dropped; }

private:
    using Moment = std::chrono::nanoseconds;

    struct Grant {
        int listenerId = 0;
        QString token;
        std::vector<int> speakers;
        bool operator==(const Grant&) const = default;
    };
    struct AudioFrame {
        int speaker = 0;
        QByteArray bytes;
        Moment received{};
    };

    void Begin(const Grant& grant);
    void Play();
    /// From the ports' thread.
    void Queue(int speaker, QByteArrayView datagram);
    std::optional<AudioFrame> TakeFrame();
    void Send(bool enabled);
    void Finish(const QString& notice, bool tellsRoom = true);
    void Dispose();
    std::optional<std::vector<int>> ReadSpeakers(const QString& text) const;

    const QHostAddress m_server;
    const int m_firstPort;
    const Callbacks m_room;
    const QString m_requestId;

    bool m_isClosed = false;
    std::optional<Grant> m_grant;
    Moment m_lastReply;
    Moment m_nextRenewal{};
    bool m_isHeard = false;

    std::mutex m_gate;
    std::deque<AudioFrame> m_frames;
    qsizetype m_bytes = 0;
    std::atomic<int> m_dropped = 0;

    std::optional<SpeakerPorts> m_ports;
};

} // namespace Dravelin
