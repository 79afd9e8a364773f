#pragma once

#include "core/Record.h"

namespace Dravelin {

struct tblClansAchivements {
    int id = 0;
    int clanID = 0;
    QString title;
    QString img;

    RECORD(id, clanID, title, img)
};

/// A membership, or a request for one.
struct tblClansMembers {
    QString ResponsibilityTitle;
    int Id = 0;
    int clanID = 0;
    int userID = 0;
    int userType = 0;
    /// 1 for a member who has joined.
    int joinedRequested = 0;
    bool CanCreateRoom = false;
    int roomCreated = 0;
    QString DisplayName;
    QString username;
    QString avatar;
    std::optional<QDateTime> requestDate;
    std::optional<QDateTime> joinDate;

    RECORD(ResponsibilityTitle, Id, clanID, userID, userType, joinedRequested, CanCreateRoom, roomCreated, DisplayName,
           username, avatar, requestDate, joinDate)
};

struct ClanJoinFilters {
    int GameCount = 0;
    int PlayTime = 0;
    int NazerTime = 0;

    RECORD(GameCount, PlayTime, NazerTime)
};

struct Clan {
    int id = 0;
    QString name;
    QString tag;
    /// When it was founded.
    QDateTime createDate;
    int state = 0;
    int activeJoinRequest = 0;
    QString slogan;
    QString adminMessage;
    int language = 0;
    int gameCount = 0;
    int score = 0;
    /// JSON of a `ClanJoinFilters`.
    QString joinFilters;
    QString bg;
    QString avatar;
    QString socials;
    bool joinEnable = false;
    QString rules;
    /// JSON of a `SerializableColor`.
    QString color;
    int Code = 0;
    QString SystemMessage;
    int totalCount = 0;
    int memberCount = 0;
    QList<tblClansAchivements> ClansAchivements;
    QList<tblClansMembers> ClansMembers;

    RECORD(id, name, tag, createDate, state, activeJoinRequest, slogan, adminMessage, language, gameCount, score,
           joinFilters, bg, avatar, socials, joinEnable, rules, color, Code, SystemMessage, totalCount, memberCount,
           ClansAchivements, ClansMembers)
};

/// A message on a clan's board.
struct ClanMessage {
    int Id = 0;
    int ClanID = 0;
    int UserID = 0;
    QDateTime MessageDate;
    QString Message;
    int Likes = 0;
    int Dislikes = 0;
    QString DisplayName;
    QString Avatar;

    RECORD(Id, ClanID, UserID, MessageDate, Message, Likes, Dislikes, DisplayName, Avatar)
};

struct ClanMembershipHistory {
    int id = 0;
    int userId = 0;
    int clanId = 0;
    QString clanName;
    QString clanAvatar;
    QString BG;
    QDateTime joinDate;
    /// None while still a member.
    std::optional<QDateTime> leaveDate;
    int gameCount = 0;

    RECORD(id, userId, clanId, clanName, clanAvatar, BG, joinDate, leaveDate, gameCount)
};

} // namespace Dravelin
