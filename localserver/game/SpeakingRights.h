#pragma once

#include <QSet>

namespace Dravelin::Local {

class Room;

/// Who may speak in a running game. It leaves alone what moderators give and take.
class SpeakingRights {
public:
    explicit SpeakingRights(Room& room) : m_room(room) {}

    /// Whose right comes and goes in secret is told only to those who have it.
    void Give(const QSet<int>& speakers, bool inSecret);

private:
    Room& m_room;
    QSet<int> m_speakers;
};

} // namespace Dravelin::Local
