#include "localserver/game/SpeakingRights.h"

#include "localserver/rooms/Room.h"

namespace Dravelin::Local {

void SpeakingRights::Give(const QSet<int>& speakers, bool inSecret) {
    const QSet<int> before = std::exchange(m_speakers, speakers);
    for (const int seat : before - speakers)
        m_room.LetSpeak(seat, false);
    m_room.Confine(inSecret ? std::optional(speakers) : std::nullopt);
    for (const int seat : speakers - before)
        m_room.LetSpeak(seat, true);
}

} // namespace Dravelin::Local
