#pragma once

#include "localserver/voice/OlderRelay.h"
#include "localserver/voice/SharedRelay.h"
#include "localserver/voice/SimulatedSpeakers.h"

namespace Dravelin::Local {

/// The voice of one room, which owns it: it tells people how the room talks, and grants them what they need for that.
class RoomVoice : public QObject {
public:
    RoomVoice(Room& room, const RelayFaults& faults);

private:
    void AnswerSession(Peer& peer);

    Listeners m_listeners;
    /// The room has one of these.
    std::unique_ptr<SharedRelay> m_sharedRelay;
    std::unique_ptr<OlderRelay> m_olderRelay;
    std::unique_ptr<SimulatedSpeakers> m_speakers;
};

} // namespace Dravelin::Local
