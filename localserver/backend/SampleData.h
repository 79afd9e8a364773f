#pragma once

#include "localserver/accounts/Account.h"
#include "services/records/Achievements.h"
#include "services/records/Clan.h"
#include "services/records/Customize.h"
#include "services/records/Profiles.h"
#include "services/records/ServerModel.h"

#include <deque>

/// What the local backend makes up so that the client's lists have something to show. An account's past is as long
/// as its counters say, so a new account has none. Lists of the past stand newest first.
namespace Dravelin::Local::SampleData {

constexpr int AvatarPages = 67;
constexpr int AvatarsOnPage = 32;

/// One server for adults and one for the young, both leading to the same lobby.
QList<ServerModel> Servers(quint16 lobbyPort, int busyRooms);
/// The page's avatars, which repeat since there are few, and all frames, tombstones and emoji.
QList<CustomizeServer> ShopPage(int page);
/// The accounts among made-up rivals: the best hundred.
QList<LeaderBoardModel> Leaderboard(const std::deque<Account>& accounts);
QList<AchivementModel> Achievements(const Account& account);
QList<UserAchivement> Badges(const Account& account);
QList<UserGameHistory> History(const Account& account);
QList<ClanMembershipHistory> PastClans(const Account& account);
/// A PNG for the message board.
QByteArray BoardPicture();

} // namespace Dravelin::Local::SampleData
