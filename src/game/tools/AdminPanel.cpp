#include "game/tools/AdminPanel.h"

#include "game/tools/PlayerActions.h"
#include "net/NetworkManager.h"
#include "table/cards/CardEvents.h"
#include "ui/Toast.h"

namespace Dravelin {

QML_COMPONENT(AdminPanel)

void AdminPanel::OnCreated() {
    connect(&CardEvents::Get(), &CardEvents::toolsAsked, this, &AdminPanel::Offer);
}

void AdminPanel::SelectPlayer(int idInRoomtarget) {
    if (idInRoomtarget == NetworkManager::instance->MyIdInRoom())
        return hide(element());
    IdTarget = idInRoomtarget;
    const RoomUser* member = NetworkManager::instance->MemberAt(IdTarget);
    m_username = member ? member->Username : QString();
    setText(txtPlayerName, member ? member->DisplayName : QString());
    show(element());
}

void AdminPanel::Offer(int seat) {
    const bool inLobby = NetworkManager::instance->phase == Phase::lobby;
    if (inLobby && RoomStanding::OfLocalPlayer().ActionsOn(seat, Phase::lobby).testFlag(PlayerAction::Kick))
        SelectPlayer(seat);
}

void AdminPanel::SendWork() {
    if (IdTarget < 0)
        return;
    NetworkManager& network = *NetworkManager::instance;
    const auto choice = std::ranges::find_if(tgls, isChecked) - tgls.begin();
    const RoomUser* member = network.MemberNamed(m_username);
    if (!network.isRuning || network.phase != Phase::lobby)
        Toast::Show("این کار فقط پیش از شروع بازی ممکن است!");
    else if (choice == CloseMicrophone && member)
        network.SendToRoom(Message::CreateMessageMicClose(member->IdInRoom));
    else if (choice == Remove && !m_username.isEmpty())
        network.SendToRoom(Message::CreateMessageRequestToRemoveUser(m_username));
    else if (choice == Ban && !m_username.isEmpty())
        network.SendToRoom(Message::CreateMessageUserBanned(m_username, 1));
    hide(element());
}

} // namespace Dravelin
