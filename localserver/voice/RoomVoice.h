#pragma once

#include "localserver/voice/SharedRelay.h"

namespace Dravelin::Local {

/// The voice of one room, which owns it: it tells people how the room talks, and grants them what they need for that.
class RoomVoice : public QObject {
public:
    explicit RoomVoice(Room& room);

private:
    /// An administrator who listens without a place in the room.
    struct Listening {
        QString requestId;
        QString token;
        Room::Ear ear;
        Timer expiry;
    };

    void AnswerSession(Peer& peer);
    void AnswerListening(Peer& peer, const RoomMessage& request);
    const Listening& Listen(const Peer& peer, const QString& requestId, bool hearsAll);
    void StopListening(const Peer& peer);
    Room::Ear EarOf(const Peer& peer) const;
    void OnMembersChanged();

    Room& m_room;
    SharedRelay m_relay{m_room};
    std::map<const Peer*, Listening> m_listening;
    int m_listenerCount = 0;
};

} // namespace Dravelin::Local
