#include "rooms/lobby/CustomRoomManager.h"

#include "net/NetworkManager.h"
#include "net/RoomPlayer.h"
#include "rooms/common/RoomRules.h"
#include "rooms/lobby/RoomPasswordHandler.h"
#include "scenarios/catalog/ScenarioCatalogState.h"
#include "shell/UIManager.h"
#include "table/cards/GameItem.h"
#include "table/layout/DynamicRoomManager.h"
#include "table/layout/TemplatePositions.h"
#include "ui/text/InteractionText.h"
#include "ui/text/TextChunks.h"

namespace Dravelin {

using NewScenariosClient::ScenarioCatalogState;

QML_COMPONENT(CustomRoomManager)

namespace {
constexpr int ModeratorMessagesShown = 2;
constexpr double ModeratorMessageSeconds = 10;

NetworkManager& Network() {
    return *NetworkManager::instance;
}

void Flip(MessageType type, bool isOn) {
    Network().SendToRoom(Message::Create(type, !isOn));
}
} // namespace

void CustomRoomManager::OnCreated() {
    const RoomEvents* room = Network().roomEvents;
    connect(room, &RoomEvents::lobbyEntered, this, &CustomRoomManager::Enter);
    connect(room, &RoomEvents::membersListed, this, &CustomRoomManager::ShowMembers);
    connect(room, &RoomEvents::memberAdded, this, &CustomRoomManager::ShowMembers);
    connect(room, &RoomEvents::memberRemoved, this, &CustomRoomManager::ShowMembers);
    connect(room, &RoomEvents::ownSeatChanged, this, &CustomRoomManager::ShowMembers);
    connect(room, &RoomEvents::viewerAdmitted, this, &CustomRoomManager::ShowMembers);
    connect(room, &RoomEvents::controlsChanged, this, &CustomRoomManager::ShowControls);
    connect(room, &RoomEvents::viewerCountChanged, this, &CustomRoomManager::ShowViewers);
    connect(room, &RoomEvents::scenarioChanged, this, &CustomRoomManager::ChangeSenarion);
    connect(room, &RoomEvents::moderatorSaid, this, &CustomRoomManager::ShowModeratorMessage);
    connect(room, &RoomEvents::requestRejected, this, [this] { m_announcement.GiveBackTo(txtSendMessage); });
    const auto tellOfLink = [this](bool isTroubled, bool bySilence) {
        Publish(isSilent, bySilence);
        setShown(panelReconnecting, isTroubled);
    };
    connect(room, &RoomEvents::ownLinkChanged, this, [tellOfLink](bool isDown) { tellOfLink(isDown, false); });
    connect(Network().gameEvents, &GameEvents::roomSilent, this,
            [tellOfLink](bool isSilent) { tellOfLink(isSilent, isSilent); });
    connect(&ScenarioCatalogState::Combined(), &ScenarioCatalogState::Changed, this,
            &CustomRoomManager::ShowScenarioName);
}

void CustomRoomManager::Enter(const RoomDetails& room) {
    BindCustomRoomManagerData(room);
    BindUI();
    hide(panelReconnecting);
    setText(txtSendMessage, {});
    m_announcement.Forget();
    ShowViewers(0, 0);
    Network().ShowPhaseUI(element());
    ShowMembers();
}

void CustomRoomManager::BindCustomRoomManagerData(const RoomDetails& roomDetail) {
    gameType = Network().gameType;
    roomID = roomDetail.id;
    roomName = roomDetail.name;
    roomDisplayName = UIManager::RemoveTag(roomDetail.displayName);
    creatorDisplayname = roomDetail.CreatorDisplayname;
    maxUser = roomDetail.MaxUser;
    IsPublic = roomDetail.IsPublic;
    Publish(senario, roomDetail.SenarioIndex);
}

void CustomRoomManager::BindUI() {
    destroyChildren(rootLopBackMessage);
    setText(txtRoomName, roomDisplayName.isEmpty() && gameType == GameType::MatchMaker ? "بازی سریع" : roomDisplayName);
    setShown(txtCreatorDisplayname, gameType != GameType::MatchMaker);
    setRichText(txtCreatorDisplayname, creatorDisplayname);
    ShowScenarioName();
    ShowButtonsAdminGame(MayStart());
    hide(btnJoinRoom);
    hide(btnJoinAsViewer);
    ShowControls();
}

bool CustomRoomManager::MayStart() const {
    return RoomPlayer::IsCreator() || RoomPlayer::IsModerator();
}

void CustomRoomManager::SetStartbuttonVisble() {
    setShown(btnStartGame, MayStart() || Network().neighbours.management->CanLobby().value_or(false));
}

void CustomRoomManager::ShowButtonsAdminGame(bool state) {
    SetAdminButtonsVisible(state);
    setShown(btnSendMessage, state);
}

void CustomRoomManager::SetAdminButtonsVisible(bool state) {
    for (QQuickItem* button : {btnStartGame, btnBanList, btnLockJoin, btnLockMic, btnSetNight, btnLockEmoji,
                               btnEnableVoipGroup, btnClearVoipGroup, btnEnableSendMessage})
        setShown(button, state);
    // The menu also leads to what the lobby right alone allows.
    setShown(btnManage, state || Network().neighbours.management->CanLobby().value_or(false));
}

void CustomRoomManager::RefreshRoomManagementPermissions() {
    if (Network().phase != Phase::lobby || RoomPlayer::Username().isEmpty())
        return;
    const bool byStanding = MayStart() || RoomPlayer::IsStaff();
    const RoomManagementNeighbour& management = *Network().neighbours.management;
    SetAdminButtonsVisible(management.CanSwitch().value_or(byStanding));
    setShown(btnSendMessage, MayStart());
    SetStartbuttonVisble();
    const bool isAdministrator = RoomPlayer::Access() >= AccessType::GameManager;
    setShown(btnListen, management.CanListen(true).value_or(isAdministrator));
    setShown(btnListen2, management.CanListen(false).value_or(isAdministrator));
}

void CustomRoomManager::ShowMembers() {
    const NetworkManager& network = Network();
    if (network.phase != Phase::lobby || !network.roomConnection)
        return;
    const auto players = std::ranges::count_if(network.users, Seats::IsPlayer, &RoomUser::IdInRoom);
    setText(txtRoomCount, maxUser > 0 ? QString("%1/%2").arg(maxUser).arg(players) : QString::number(players));

    const bool hasSeat = Seats::IsSeat(network.MyIdInRoom());
    const bool mayJoin = !hasSeat && gameType == GameType::CustomRoom;
    setShown(btnJoinRoom, mayJoin);
    setShown(btnJoinAsViewer, mayJoin && !Seats::IsViewer(network.roomConnection->MyViewerId));
    setShown(Swipe, hasSeat);
    RefreshRoomManagementPermissions();
}

void CustomRoomManager::ShowControls() {
    const NetworkManager& network = Network();
    const auto showSwitch = [](bool isOn, QQuickItem* button, QQuickItem* mark) {
        setValue(button, "lit", isOn);
        setShown(mark, isOn);
    };
    showSwitch(network.LockJoin, btnLockJoin, imgLockJoin);
    showSwitch(network.LockMic, btnLockMic, imgLockMic);
    showSwitch(network.LockEmoji, btnLockEmoji, imgLockEmoji);
    showSwitch(network.LockChat, btnEnableSendMessage, imgDisableSendMessage);
    showSwitch(network.VoipGroupEnabled, btnEnableVoipGroup, imgVoipGroupEnable);
    showSwitch(network.LockViewerChat, btnDisableViewChat, nullptr);
    showSwitch(network.IsNight, btnSetNight, nullptr);
    if (network.phase == Phase::lobby && DynamicRoomManager::instance)
        DynamicRoomManager::instance->isNight = network.IsNight;
}

void CustomRoomManager::ShowViewers(int watching, int total) {
    setText(txtViewerCount, QString::number(watching));
    setShown(txtViewerCount, watching > 0);
    setText(txtTotalviewerCount, QString("بازدید کل: %1").arg(total));
}

void CustomRoomManager::Join() {
    WithPassword([this](const QString& password) { Network().JoinRoom(roomID, password); });
}

void CustomRoomManager::JoinAsViewer() {
    WithPassword([this](const QString& password) { Network().JoinAsViewer(roomID, password); });
}

void CustomRoomManager::WithPassword(std::function<void(const QString&)> enter) {
    const auto proceed = [this, enter = std::move(enter)] {
        passwordUserInputed = Network().PasswordRoom;
        enter(passwordUserInputed);
    };
    setText(roomPasswordHandler->txtPasswordRoom, {});
    if (IsPublic) {
        Network().PasswordRoom.clear();
        proceed();
    } else {
        roomPasswordHandler->SetAction(proceed);
        show(roomPasswordHandler->element());
    }
}

void CustomRoomManager::ToggleLockJoin() {
    Flip(MessageType::LockJoin, Network().LockJoin);
}

void CustomRoomManager::ToggleLockMic() {
    Flip(MessageType::LockMic, Network().LockMic);
}

void CustomRoomManager::ToggleLockEmoji() {
    Flip(MessageType::LockEmoji, Network().LockEmoji);
}

void CustomRoomManager::ToggleLockChat() {
    Flip(MessageType::LockChat, Network().LockChat);
}

void CustomRoomManager::ToggleLockViewerChat() {
    Flip(MessageType::LockViewerChat, Network().LockViewerChat);
}

void CustomRoomManager::ToggleNight() {
    Flip(MessageType::SetNight, Network().IsNight);
}

void CustomRoomManager::ToggleVoipGroup() {
    Network().SendToRoom(Network().VoipGroupEnabled ? Message::CreateMessageDisableVoipGroup()
                                                    : Message::CreateMessageEnableVoipGroup());
}

void CustomRoomManager::ClearVoipGroup() {
    Network().SendToRoom(Message::CreateMessageClearVoipGroup());
}

void CustomRoomManager::SendModeratorMessage() {
    const QString text = Message::WithoutSeparators(textOf(txtSendMessage)).trimmed();
    if (text.isEmpty() || !Network().SendToRoom(Message::Create(MessageType::ModeratorMessage, text)))
        return;
    m_announcement.TakeFrom(txtSendMessage);
    hide(PanelSendMessage);
}

void CustomRoomManager::ShowModeratorMessage(const QString& text) {
    m_announcement.Forget();
    const QString shown = InteractionText::FromRight(Shortened(text, LongestSaying));
    QQuickItem* row =
        IsActive() ? instantiate(templateLoopBackMessage, rootLopBackMessage, {{"text", shown}}) : nullptr;
    if (!row)
        return;
    After(RealSeconds(ModeratorMessageSeconds), [row = QPointer(row)] { destroy(row); });
    if (const auto rows = rootLopBackMessage->childItems(); rows.size() > ModeratorMessagesShown)
        destroy(rows.first());
}

void CustomRoomManager::ChangeSenarioIndex(int index) {
    ChangeSenarioID = index;
    if (GameMode::MayBeNewer(index))
        Network().neighbours.scenarios->RequestScenarioDetails(index);
}

void CustomRoomManager::ChangeSenario() {
    if (GameMode::IsOlder(ChangeSenarioID) || ScenarioCatalogState::Combined().IsNewScenario(ChangeSenarioID))
        Network().DoChangeSenario(ChangeSenarioID);
}

void CustomRoomManager::ChangeSenarion(int newSenario) {
    Publish(senario, newSenario);
    ShowScenarioName();
    hide(PanelChangeSenario);
}

void CustomRoomManager::ShowScenarioName() {
    setText(txtRoomSebario, RoomRules::ScenarioName(senario));
}

void CustomRoomManager::RemoveItem(int id) {
    positionsManager->RemoveItem(id);
}

QList<GameItem*> CustomRoomManager::getGameItemsInPoistion(int index) const {
    return componentsInChildren<GameItem>(positionsManager->Anchor(index));
}

void CustomRoomManager::callOnEnableMeToAll() {
    positionsManager->callOnEnableMeToAll();
}

} // namespace Dravelin
