#pragma once

#include "localserver/results/GameStory.h"

#include <QObject>

namespace Dravelin::Local {

class Room;

/// Follows a room's game, and tells its story once it is decided. The room owns it.
class GameWitness : public QObject {
public:
    using Listener = std::function<void(const GameStory&)>;

    GameWitness(Room& room, Listener onDecided);

private:
    /// Since when something has been so; none while it is not.
    using Since = std::optional<double>;
    struct Watched {
        QString username;
        Since present;
        Since speaking;
    };

    void Begin();
    void LookAround();
    void Hear(int seat, bool isOpen);
    void End(int winner, const QMap<int, int>& sides);

    Room& m_room;
    const Listener m_onDecided;
    /// None while no game runs.
    std::optional<GameStory> m_story;
    double m_begun = 0;
    /// By seat.
    QMap<int, Watched> m_watched;
};

} // namespace Dravelin::Local
