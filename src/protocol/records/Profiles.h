#pragma once

#include "core/Record.h"

namespace Dravelin {

/// What anybody may see of a player.
struct profileUser {
    std::optional<int> ProfileContractVersion;
    std::optional<int> FrameId;
    int AvatarID = 0;
    int PlayerType = 0;
    bool IsMan = false;
    QString Displayname;
    QString AdminGiftName;
    int PlayTime = 0;
    int RefralCount = 0;
    int win = 0;
    int loose = 0;
    int WinDeraz = 0;
    int WinCity = 0;
    int LooseDeraz = 0;
    int LooseCity = 0;
    int WinMostaghel = 0;
    int LooseMostaghel = 0;
    int Cup = 0;
    int GodCount = 0;
    int PlayTimeGod = 0;
    /// The player's public code, which is the account's id.
    int RefralCode = 0;
    int DisconnectCount = 0;
    int ErrorBehaviuorCount = 0;
    int ErrorGamePlayCount = 0;
    QString ChannelsSubscibed;

    RECORD(ProfileContractVersion, FrameId, AvatarID, PlayerType, IsMan, Displayname, AdminGiftName, PlayTime,
           RefralCount, win, loose, WinDeraz, WinCity, LooseDeraz, LooseCity, WinMostaghel, LooseMostaghel, Cup,
           GodCount, PlayTimeGod, RefralCode, DisconnectCount, ErrorBehaviuorCount, ErrorGamePlayCount,
           ChannelsSubscibed)
};

/// A badge that a player has received.
struct UserAchivement {
    int Id = 0;
    int UserID = 0;
    QString Title;
    /// The number of its picture.
    QString Img;

    RECORD(Id, UserID, Title | OrDefault(), Img | OrDefault())
};

struct UserProfileAchivement {
    Dravelin::profileUser profileUser;
    QList<UserAchivement> userAchivement;

    RECORD(profileUser, userAchivement)
};

struct LeaderBoardModel {
    int Cup = 0;
    QString DisplayName;
    int Win = 0;
    int Avatar = 0;
    int Rank = 0;
    /// 0 when the backend does not say whose row it is.
    int UserID = 0;

    RECORD(Cup, DisplayName, Win, Avatar, Rank, UserID)
};

struct RecordModel {
    float Record = 0;
    int UserID = 0;

    RECORD(Record, UserID)
};

} // namespace Dravelin
