/*
 * Decides which servers an account is offered. ServersFor runs each server past the client's
 * version and then Admits, and keeps the result sorted as it grows.
 */
#include "app/startup/servers/ServerChoice.h"

namespace Dravelin {

namespace {

constexpr int AdultAge = 18;

// A matching tag admits at once, whatever the age or games played. Otherwise an account with any
// ServerListLimits is refused.
bool Admits(const ServerModel& server, const LoginData& account, bool isInClan) {
    const QString& tag = server.ServerLimits;
    if (!tag.isEmpty() && (account.ServerIncludesList.contains(tag) || account.ServerListLimits.contains(tag)))
        return true;
    // An equality, so adults are kept out of the other servers too.
    const bool ageFits = server.ServerForAult == (account.Age >= AdultAge);
    const bool hasPlayedEnough = qint64(account.Win) + account.Loose >= server.ServerLimitByGameCount;
    return account.ServerListLimits.isEmpty() && ageFits &&
           (hasPlayedEnough || (server.ClanMemberPermission && isInClan));
}

} // namespace

QList<ServerModel> ServersFor(const LoginData& account, bool isInClan, float clientVersion,
                              const QList<ServerModel>& servers) {
    const bool isStaff = account.AccType != 0 && account.AccType != 1;
    QList<ServerModel> listed;
    for (const ServerModel& server : servers)
        if (isStaff || (clientVersion >= server.MinVers && Admits(server, account, isInClan)))
            listed.insert(std::ranges::upper_bound(listed, server.SortID, {}, &ServerModel::SortID), server);
    return listed;
}

} // namespace Dravelin
