#include "app/startup/servers/ServerChoice.h"

namespace Dravelin {

namespace {

constexpr int AdultAge = 18;

bool Admits(const ServerModel& server, const LoginData& account, bool isInClan) {
    const QString& tag = server.ServerLimits;
    if (!tag.isEmpty() && (account.ServerIncludesList.contains(tag) || account.ServerListLimits.contains(tag)))
        return true;
    const bool ageFits = server.ServerForAult == (account.Age >= AdultAge);
    const bool hasPlayedEnough = qint64(account.Win) + account.Loose >= server.ServerLimitByGameCount;
    return account.ServerListLimits.isEmpty() && ageFits &&
           (hasPlayedEnough || (server.ClanMemberPermission && isInClan));
}

} // namespace

QList<ServerModel> ServersFor(const LoginData& account, bool isInClan, float clientVersion, QList<ServerModel> servers) {
    std::ranges::stable_sort(servers, {}, &ServerModel::SortID);
    if (account.AccType == 0 || account.AccType == 1)
        servers.removeIf([&](const ServerModel& server) {
            return clientVersion < server.MinVers || !Admits(server, account, isInClan);
        });
    return servers;
}

} // namespace Dravelin
