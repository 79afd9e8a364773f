#pragma once

#include "core/Record.h"

namespace Dravelin {

/// A game server of the server list.
struct ServerModel {
    int Id = 0;
    QString ServerName;
    QString ServerAddress;
    int ServerPort = 0;
    int RoomCount = 0;
    int RoomBusy = 0;
    int VoipBitrate = 0;
    int VoipFrameCount = 0;
    bool VoipGainProcess = false;
    bool VoipAutoGain = false;
    int VoipBuferprecent = 0;
    int VoipBuferLength = 0;
    bool Enable = false;
    int Language = 0;
    bool ServerForAult = false;
    bool IsCreateRoomLimied = false;
    float MinVers = 0;
    /// The server's tag, looked for in an account's `ServerListLimits` and `ServerIncludesList`.
    QString ServerLimits;
    int SortID = 0;
    int ServerLimitByGameCount = 0;
    /// Members of a clan need not reach `ServerLimitByGameCount`.
    bool ClanMemberPermission = false;

    RECORD(Id, ServerName, ServerAddress, ServerPort, RoomCount, RoomBusy, VoipBitrate, VoipFrameCount, VoipGainProcess,
           VoipAutoGain, VoipBuferprecent, VoipBuferLength, Enable, Language, ServerForAult, IsCreateRoomLimied,
           MinVers, ServerLimits, SortID, ServerLimitByGameCount, ClanMemberPermission)
};

namespace Languge {
inline QString IdToName(int idLanguage) {
    return idLanguage == 0 ? "فارسی" : idLanguage == 2 ? "العربیه" : "English";
}
} // namespace Languge

/// A server's statistics of one day.
struct Analitycs {
    int id = 0;
    QDateTime date;
    int totalGame = 0;
    int senario0 = 0;
    int senario1 = 0;
    int senario2 = 0;
    int senario3 = 0;
    int matchmakerCount = 0;
    int friendCount = 0;
    int totalUserOnline = 0;
    int maxCuncurentOnline = 0;
    int idServer = 0;
    QString roomsPlayed;
    QDateTime dateMax;

    RECORD(id, date, totalGame, senario0, senario1, senario2, senario3, matchmakerCount, friendCount, totalUserOnline,
           maxCuncurentOnline, idServer, roomsPlayed, dateMax)
};

} // namespace Dravelin
