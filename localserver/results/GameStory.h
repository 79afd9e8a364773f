#pragma once

#include "localserver/rooms/RoomGame.h"
#include "protocol/rooms/GameKinds.h"

#include <QDateTime>
#include <QUuid>

namespace Dravelin::Local {

/// What happened in one game. Sides are 0 the city, 1 the deraz, 2 the independents.
struct GameStory {
    struct Member {
        int userId = 0;
        QString name;
        int avatar = 0;
        bool isPerson = false;
        int side = 0;
        double presentSeconds = 0;
        double microphoneSeconds = 0;
        int microphoneOpenings = 0;
        int lostLinks = 0;
    };

    QUuid game;
    QString roomName;
    int scenario = 0;
    GameType roomType = GameType::CustomRoom;
    int roomId = 1;
    QDateTime started;
    QDateTime ended;
    int winner = 0;
    int mostViewers = 0;
    /// The players and the moderators, by seat.
    QMap<int, Member> members;
    QList<GameDeed> deeds;
};

} // namespace Dravelin::Local
