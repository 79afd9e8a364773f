#pragma once

#include "localserver/rooms/Room.h"
#include "localserver/voice/VoiceRelay.h"

namespace Dravelin::Local {

/// Says aloud what the simulated members of a room say, in recorded voices: opens the microphone, sends the speech
/// through the room's relay, and closes it.
class SimulatedSpeakers {
public:
    SimulatedSpeakers(Room& room, VoiceRelay& relay);
    ~SimulatedSpeakers();

    /// Whether these words are recorded.
    static bool CanSay(const QString& words);

private:
    struct Speech;

    void Begin(int seat, const QString& words);
    void Continue(int seat);
    void SendPacket(int seat, Speech& speech);

    Room& m_room;
    VoiceRelay& m_relay;
    /// By seat.
    std::map<int, std::unique_ptr<Speech>> m_speeches;
};

} // namespace Dravelin::Local
