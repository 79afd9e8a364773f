#include "app/startup/GameManager.h"
#include "app/startup/servers/ServerChoice.h"
#include "app/startup/servers/ServerItem.h"
#include "net/NetworkManager.h"
#include "services/legacy/MorvaneService.h"
#include "settings/AccountMark.h"
#include "shell/UIManager.h"
#include "ui/Toast.h"

namespace Dravelin {

void GameManager::ShowServers() {
    if (baseINFO.KeyGame > 0 && CashUserData->Key < baseINFO.KeyGame) {
        Toast::Show("کلید کافی ندارید!");
        return;
    }
    show(UIManager::instance->panelServers);
    hide(UIManager::instance->PanelMain);
    UIManager::DeleteAllChild(parentServers);
    Publish(serversAnswered, false);

    NetworkManager& network = *NetworkManager::instance;
    network.gameType = GameType::CustomRoom;
    if (network.AccType)
        AccountMark().Change([&](LoginData& account) { account.AccType = *network.AccType; });
    MorvaneService::instance->GetServers(std::bind_front(&GameManager::DrawServers, this));
}

void GameManager::DrawServers(const std::optional<QList<ServerModel>>& servers) {
    UIManager::DeleteAllChild(parentServers);
    for (const ServerModel& server :
         ServersFor(*CashUserData, clan.has_value(), Version, servers.value_or(QList<ServerModel>())))
        if (auto* row = componentOf<ServerItem>(instantiate(templateServers, parentServers)))
            row->Bind(server);
    Publish(serversAnswered, servers.has_value());
}

} // namespace Dravelin
