/*
 * Fills one row of the server list from its model, and on Connect hands that same model to the
 * network and swaps the server panel for the rooms.
 */
#include "app/startup/servers/ServerItem.h"

#include "net/NetworkManager.h"
#include "settings/Dal.h"
#include "shell/UIManager.h"

namespace Dravelin {

QML_COMPONENT(ServerItem)

void ServerItem::Bind(const ServerModel& model) {
    serverModel = model;
    setText(txtServerName, model.ServerName);
    setText(txtServerLanguage, Languge::IdToName(model.Language));
    // The total comes first: 20 rooms with 5 busy read "20/5".
    setText(txtServerRoomCountBusy, QString("%1/%2").arg(model.RoomCount).arg(model.RoomBusy));
    setValue(slider, "to", model.RoomCount);
    setNumber(slider, model.RoomBusy);
    Publish(sortId, model.SortID);

    setShown(btnServerConnect, model.Enable);
    setShown(rootIconBusy, model.Enable);
    setText(txtDetails, model.Enable ? QString() : "غیر فعال");
}

void ServerItem::Connect() {
    NetworkManager& network = *NetworkManager::instance;
    // The model, address and port must all be in place before start() is called below.
    network.serverModel = serverModel;
    network.ServerAddress = serverModel.ServerAddress;
    network.ServerPort = serverModel.ServerPort;
    Dal::SetServerModel(serverModel);
    network.start();
    hide(UIManager::instance->panelServers);
    show(UIManager::instance->panelRooms);
}

} // namespace Dravelin
