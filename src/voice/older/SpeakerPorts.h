#pragma once

#include "transport/udp/UdpSocket.h"

#include <functional>
#include <map>
#include <mutex>
#include <thread>

namespace Dravelin {

/// Hears speakers of the older voice, each at a port of its own of the room server's relay, on one thread for all. The
/// relay is asked by a registration, and answers it. What others send to these ports is not heard.
class SpeakerPorts {
public:
    using Moment = std::chrono::nanoseconds;
    /// Is called on the ports' thread.
    using Deliver = std::function<void(int speaker, QByteArrayView datagram)>;

    struct Registration {
        QByteArray text;
        Moment interval{};
        /// How often it is sent at most, until the relay has answered. Without a limit it is sent for ever, and a
        /// speaker is heard only after the first answer.
        std::optional<int> attempts;
    };

    /// More than anybody says: it keeps a flood from one speaker's port from taking the others' time.
    static constexpr int MostPacketsPerSecond = 200;
    static constexpr int MostPacketsAtOnce = 500;

    /// The port of a speaker is `firstPort` and its seat. Throws std::system_error if there is no socket to be had.
    SpeakerPorts(const QHostAddress& relay, int firstPort, Registration registration, Deliver deliver);
    /// Waits for a delivery that is under way.
    ~SpeakerPorts();
    SpeakerPorts(const SpeakerPorts&) = delete;
    SpeakerPorts& operator=(const SpeakerPorts&) = delete;

    /// Begins anew, from a new port of our own, when the speaker is heard already. False for a port that cannot be.
    bool Open(int speaker);
    void Close(int speaker);
    bool IsOpen(int speaker) const;

    /// Sends from a further port, where nothing is heard.
    void Send(QByteArrayView datagram, const UdpEndpoint& destination) { m_own.Send(datagram, destination); }

    /// Whether the relay has answered for every speaker.
    bool AreRegistered() const;
    /// Whether the relay has answered for nobody, though it has been asked for longer than this.
    bool IsSilent(Moment longestWait) const;
    /// The longest that the relay has left any speaker's registration without an answer.
    Moment LongestSilence() const;
    /// A port could not be opened.
    bool HasFailed() const { return m_hasFailed; }

private:
    struct Speaker {
        /// Grows with each opening.
        int opening = 0;
        Moment lastSign{};
        bool isRegistered = false;
    };

    /// The thread's.
    struct Port {
        explicit Port(const UdpEndpoint& relay) : relay(relay), socket(relay.address) {}

        const UdpEndpoint relay;
        UdpSocket socket;
        int opening = 0;
        int attempts = 0;
        Moment nextAttempt{};
        bool isRegistered = false;
        double allowance = MostPacketsAtOnce;
        Moment lastAllowance{};
    };

    void Run();
    void FollowOpenings();
    /// Gives the time until the next registration.
    Moment Register(Port& port, Moment now) const;
    void Receive(int speaker, Port& port, Moment now);
    void ReceiveAnswer(int speaker, Port& port, Moment now);
    static bool IsAllowed(Port& port, QByteArrayView datagram, Moment now);

    const QHostAddress m_relay;
    const int m_firstPort;
    const Registration m_registration;
    const Deliver m_deliver;

    mutable std::mutex m_gate;
    std::map<int, Speaker> m_speakers;
    int m_openings = 0;

    std::atomic<bool> m_isStopping = false;
    std::atomic<bool> m_hasFailed = false;
    std::map<int, std::unique_ptr<Port>> m_ports;
    UdpSocket m_own;
    std::thread m_thread;
};

} // namespace Dravelin
