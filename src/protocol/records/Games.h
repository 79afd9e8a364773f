#pragma once

#include "core/Record.h"

namespace Dravelin {

/// A name that a player has reserved for the rooms they create.
struct RoomName {
    int id = 0;
    QString name;
    /// How far its review has come.
    int state = 0;
    int totalGame = 0;
    int score = 0;
    bool IsClan = false;

    RECORD(id, name, state, totalGame, score, IsClan)
};

/// A game that is running now and can be watched.
struct RunnedGame {
    int Id = 0;
    QString name;
    /// The room's identity.
    QString guid;
    int senario = 0;
    int gameType = 0;
    int adminRequestCount = 0;
    int ServerId = 0;
    QDateTime dateStart;
    QString info;
    int minAccType = 0;
    int viewerCount = 0;
    int TotalviewerCount = 0;
    QString location;
    int winnerID = 0;
    QString Achives;
    QString works;
    QDateTime dateEnd;
    /// The room-list record and one more character, enciphered with `EncryptLIB`.
    QString roomDefenation;

    RECORD(Id, name, guid, senario, gameType, adminRequestCount, ServerId, dateStart, info, minAccType, viewerCount,
           TotalviewerCount, location, winnerID, Achives, works, dateEnd, roomDefenation)
};

/// A finished game of a player.
struct UserGameHistory {
    int Id = 0;
    QString Name;
    int Senario = 0;
    int GameType = 0;
    QDateTime DateStart;
    std::optional<QDateTime> DateEnd;
    int TotalViewerCount = 0;
    int WinnerID = 0;
    QString Achievements;
    QString Works;

    RECORD(Id, Name, Senario, GameType, DateStart, DateEnd, TotalViewerCount, WinnerID, Achievements, Works)
};

} // namespace Dravelin
