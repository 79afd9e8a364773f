#pragma once

#include "core/Record.h"

namespace Dravelin {

struct EquippedAppearance {
    int AvatarId = 0;
    int FrameId = 0;
    int TombstoneId = 0;
    int HandId = 0;
    int MicrophoneId = 0;

    bool operator==(const EquippedAppearance&) const = default;
    RECORD(AvatarId, FrameId, TombstoneId, HandId, MicrophoneId)
};

/// What `LoginData::LastState` holds as JSON.
struct UserStateDB {
    enum class State { nothing, InGame, Block };

    State state = State::nothing;
    QString GameAddress;
    QDateTime BlockTill;

    RECORD(state, GameAddress, BlockTill)
};

/// An account as the backend sends it.
struct LoginData {
    QString UserIdentity;
    QString DisplayName;
    QString Username;
    QString Password;
    QString Email;
    QString Mobile;
    QString FirstName;
    QString LastName;
    int Avatar = 0;
    QString Token;
    int PlayerLevel = 0;
    int Rank = 0;
    int Win = 0;
    int Loose = 0;
    /// JSON list of `CustomizeConfig`.
    QString CustomizationModelStr;
    /// JSON list of `Achivement`.
    QString AchivementModelStr;
    int Cup = 0;
    int Gem = 0;
    int Key = 0;
    bool IsMan = false;
    bool LoginOk = false;
    /// JSON of a `UserStateDB`.
    QString LastState;
    /// Minutes.
    int PlayTime = 0;
    /// 0 ordinary, 1 special, 2 observer, 3 senior observer, 4 game manager, 5 senior manager.
    int AccType = 0;
    int RefralCount = 0;
    int WinDeraz = 0;
    int WinCity = 0;
    int LooseDeraz = 0;
    int LooseCity = 0;
    int WinMostaghel = 0;
    int LooseMostaghel = 0;
    int ID = 0;
    int Age = 0;
    QString GroupCode;
    /// A title that an administrator has given.
    QString AdminGiftName;
    int GodCount = 0;
    int PlayTimeGod = 0;
    QString ServerListLimits;
    int DisconnectCount = 0;
    int ErrorBehaviuorCount = 0;
    int ErrorGamePlayCount = 0;
    QString ChannelsSubscibed;
    QString AppVersion;
    QString ServerIncludesList;
    int ProfileContractVersion = 0;
    int ClanId = -1;
    QString DeviceID;
    qint64 TokenRemainingSeconds = 0;
    int SyncProtocolVersion = 0;
    qint64 SyncVersion = 0;
    std::optional<int> NewClientMinVersion;
    /// Valid only when `ProfileContractVersion` is 2.
    std::optional<Dravelin::EquippedAppearance> EquippedAppearance;
    /// Never sent: the client fills it in when the backend refuses its version.
    QString AccessFailureCode;

    RECORD(UserIdentity, DisplayName, Username, Password, Email, Mobile, FirstName, LastName, Avatar, Token,
           PlayerLevel, Rank, Win, Loose, CustomizationModelStr, AchivementModelStr, Cup, Gem, Key, IsMan, LoginOk,
           LastState, PlayTime, AccType, RefralCount, WinDeraz, WinCity, LooseDeraz, LooseCity, WinMostaghel,
           LooseMostaghel, ID, Age, GroupCode, AdminGiftName, GodCount, PlayTimeGod, ServerListLimits, DisconnectCount,
           ErrorBehaviuorCount, ErrorGamePlayCount, ChannelsSubscibed, AppVersion, ServerIncludesList,
           ProfileContractVersion, ClanId, DeviceID, TokenRemainingSeconds, SyncProtocolVersion, SyncVersion,
           NewClientMinVersion, EquippedAppearance, AccessFailureCode)
};

} // namespace Dravelin
