#pragma once

#include "core/Record.h"

namespace Dravelin {

/// The game's prices and switches; they come with the version check.
struct BaseInfo {
    /// An entry of the message board.
    struct MessageServer {
        /// The address of its picture.
        QString msg;
        int IDmsg = 0;
        QString link;

        RECORD(msg, IDmsg, link)
    };

    int KeyGame = 0;
    int KeyMatchmaker = 0;
    int GemCreateRoom = 0;
    int KeyViewGame = 0;
    bool EnableMatchmaker = false;
    bool EnableFriend = false;
    bool EnableViewGame = false;
    bool EnableMMTofangdar = false;
    bool EnableMMMozakere = false;
    bool EnableMMBazpors = false;
    bool EnableMMPedarkhande = false;
    int GemChair = 0;
    int GemRoom = 0;
    /// Minutes of play that an account needs before it may create a room.
    int MinPTimeForCRoom = 0;
    int AvatarsCount = 0;
    QList<MessageServer> messages;
    int GemClanBanner = 0;
    int GemClanAvatar = 0;
    int GemCreateClan = 0;

    RECORD(KeyGame, KeyMatchmaker, GemCreateRoom, KeyViewGame, EnableMatchmaker, EnableFriend, EnableViewGame,
           EnableMMTofangdar, EnableMMMozakere, EnableMMBazpors, EnableMMPedarkhande, GemChair, GemRoom,
           MinPTimeForCRoom, AvatarsCount, messages, GemClanBanner, GemClanAvatar, GemCreateClan)
};

struct BundleBaseInfoAndGetVersion {
    /// The newest version, a comma, and "o" when updating to it is optional.
    QString version;
    std::optional<BaseInfo> baseInfo;

    RECORD(version, baseInfo)
};

} // namespace Dravelin
