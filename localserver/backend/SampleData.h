#pragma once

#include "localserver/accounts/Account.h"
#include "protocol/records/Achievements.h"
#include "protocol/records/Clan.h"
#include "protocol/records/Customize.h"
#include "protocol/records/Profiles.h"
#include "protocol/records/ServerModel.h"
#include "protocol/rooms/RoomUser.h"

#include <deque>

/// What the local backend makes up so that the client's lists have something to show. An account's past is as long
/// as its counters say, so a new account has none. Lists of the past stand newest first.
namespace Dravelin::Local::SampleData {

constexpr int AvatarPages = 67;
constexpr int AvatarsOnPage = 32;
constexpr int FirstClanId = 900;

/// One server for adults and one for the young, both leading to the same lobby.
QList<ServerModel> Servers(quint16 lobbyPort, int busyRooms);
/// The page's avatars, which repeat in a new order since there are few, and all frames, tombstones and emoji.
QList<CustomizeServer> ShopPage(int page);
/// A made-up player by the id that the leaderboard gives; none for any other id.
std::optional<Account> Rival(int id);
/// A made-up past for a simulated member of a room.
Account Guest(const RoomUser& member);
/// The accounts among made-up rivals: the best hundred.
QList<LeaderBoardModel> Leaderboard(const std::deque<Account>& accounts);
QList<AchivementModel> Achievements(const Account& account);
QList<UserAchivement> Badges(const Account& account);
/// The games that the account has played, after those that it had behind it from the start.
QList<UserGameHistory> History(const Account& account);
/// Of the made-up clans, whose ids count up from `FirstClanId`.
const QStringList& ClanNames();
QList<ClanMembershipHistory> PastClans(const Account& account);
/// A PNG for the message board.
QByteArray BoardPicture();

} // namespace Dravelin::Local::SampleData
