#pragma once

#include "clans/pages/ClansManager.h"
#include "localserver/clans/ClanHall.h"
#include "tests/support/walk/RoomsClient.h"

namespace Dravelin::Clans {

/// The client on its main page, and the way to its clans.
class ClanPagesTest : public RoomsClient {
public:
    ClanPagesTest() {
        LaunchToMainPage();
        Https().KeepRequests();
    }

    static ClansManager& Manager() { return *ClansManager::instance; }
    void OpenClans() {
        Tap("clans");
        Expect("the clans", [] { return !Manager().loading && Manager().Clans()->rowCount() > 0; });
    }
    void OpenClan(int id) {
        Manager().ShowClan(id);
        Expect("the clan", [] { return Manager().LastShowedClan.has_value(); });
    }
    qsizetype Sent(const QString& call) { return Https().Requests("services/" + call).size(); }
    /// The ready account has a clan from the start.
    void BeWithoutClan() {
        Local::ClanEntry& own = *servers->Get<Local::ClanHall>().Find(Local::ClanHall::ReadyClanId);
        own.clan.ClansMembers.removeIf([&](const auto& row) { return row.userID == ServerAccount().profile.ID; });
    }
};

} // namespace Dravelin::Clans
