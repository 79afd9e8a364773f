#pragma once

#include "localserver/voice/Listeners.h"
#include "localserver/voice/RelayPort.h"
#include "localserver/voice/VoiceRelay.h"
#include "voice/wire/SharedVoiceSession.h"

namespace Dravelin::Local {

/// The voice relay of a room whose members share one port. Each is known by the key of the session that it was granted.
class SharedRelay : public VoiceRelay {
public:
    SharedRelay(Room& room, const Listeners& listeners, const RelayFaults& faults);

    /// A session for the peer, whose last one ends. It ends with the peer's place, too. None for one who may not
    /// listen.
    std::optional<SharedVoiceSession> Grant(Peer& peer);
    bool HasListeners() const override;
    void Speak(int seat, QByteArrayView payload, int frames) override;

private:
    using Moment = std::chrono::nanoseconds;

    /// The Hello or Ping that came last.
    struct Registration {
        UdpEndpoint endpoint;
        quint64 sequence = 0;
        Moment arrival{};
    };
    struct Session {
        QPointer<const Peer> peer;
        Room::Ear ear;
        SharedVoiceKey key;
        std::optional<Registration> registration;
        /// When each of the last Hellos and Pings was answered, by their sequences.
        std::map<quint64, Moment> answered;
        quint64 lastSpeech = 0;
    };

    bool IsCurrent(const Session& session) const;
    bool IsRegistered(const Session& session) const;

    void Receive(const UdpSocket::Datagram& datagram);
    void Answer(Session& session, SharedVoiceHeader control, const UdpEndpoint& source);
    void PassOn(SharedVoiceHeader speech, QByteArrayView payload, Moment origin);
    /// None when it cannot be told, or is too long ago.
    std::optional<Moment> OriginOf(const Session& speaker, const SharedVoiceHeader& speech) const;

    Room& m_room;
    const Listeners& m_listeners;
    const RelayFaults& m_faults;
    const QUuid m_epoch = QUuid::createUuid();
    std::map<quint64, Session> m_sessions;
    quint64 m_lastSession = 0;
    /// Those of simulated members, by their seats.
    QMap<int, SharedVoiceHeader> m_simulated;
    RelayPort m_port;
};

} // namespace Dravelin::Local
