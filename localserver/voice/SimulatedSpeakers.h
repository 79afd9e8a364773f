#pragma once

#include "localserver/rooms/Room.h"
#include "localserver/voice/VoiceRelay.h"
#include "voice/capture/SharedVoicePacketizer.h"

struct sf_private_tag;

namespace Dravelin::Local {

/// Says aloud what the simulated members of a room say, in recorded voices: opens the microphone, sends the speech
/// through the room's relay, and closes it.
class SimulatedSpeakers {
public:
    SimulatedSpeakers(Room& room, VoiceRelay& relay);

    /// Whether these words are recorded.
    static bool CanSay(const QString& words);

private:
    struct Speech {
        std::unique_ptr<sf_private_tag, int (*)(sf_private_tag*)> recording;
        double begun = 0;
        double seconds = 0;
        int packets = 0;
        SharedVoicePacketizer packetizer;
        Timer next;
    };

    void Begin(int seat, const QString& words);
    void Continue(int seat);
    void SendPacket(int seat, Speech& speech);

    Room& m_room;
    VoiceRelay& m_relay;
    std::map<int, Speech> m_speeches;
};

} // namespace Dravelin::Local
