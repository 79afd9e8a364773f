#pragma once

#include "engine/scene/Component.h"
#include "protocol/messages/MessageType.h"
#include "protocol/rooms/GameKinds.h"
#include "rooms/lobby/SentText.h"

Q_MOC_INCLUDE("table/layout/TemplatePositions.h")
Q_MOC_INCLUDE("rooms/lobby/RoomPasswordHandler.h")

namespace Dravelin {

class GameItem;
class RoomPasswordHandler;
class TemplatePositions;
struct RoomDetails;

/// The page of a room before its game starts: what room it is, joining and starting, and the moderators' switches. It
/// shows itself when a room's lobby is entered. The main scene holds the one instance.
class CustomRoomManager : public Component {
    Q_OBJECT
    SCENE_INSTANCE(CustomRoomManager, instance)
    REFERENCE(Dravelin::TemplatePositions, positionsManager)
    REFERENCE(Dravelin::RoomPasswordHandler, roomPasswordHandler)
    ELEMENT(txtRoomName)
    ELEMENT(txtRoomSebario)
    ELEMENT(txtCreatorDisplayname)
    ELEMENT(txtRoomCount)
    ELEMENT(txtViewerCount)
    ELEMENT(txtTotalviewerCount)
    ELEMENT(btnStartGame)
    ELEMENT(btnJoinRoom)
    ELEMENT(btnJoinAsViewer)
    ELEMENT_AS(swipe, Swipe)
    /// Says that the player's own link is being made again.
    ELEMENT(panelReconnecting)

    /// Opens the panel that holds the moderators' buttons.
    ELEMENT(btnManage)
    ELEMENT(btnListen)
    ELEMENT(btnListen2)
    ELEMENT(btnBanList)
    ELEMENT(btnSendMessage)
    // The switches; each shows its state by `lit`.
    ELEMENT(btnLockJoin)
    ELEMENT(btnLockMic)
    ELEMENT(btnLockEmoji)
    ELEMENT(btnSetNight)
    ELEMENT(btnEnableVoipGroup)
    ELEMENT(btnEnableSendMessage)
    ELEMENT(btnDisableViewChat)
    ELEMENT(btnClearVoipGroup)
    // The marks that everybody sees.
    ELEMENT(imgLockJoin)
    ELEMENT(imgLockMic)
    ELEMENT(imgLockEmoji)
    ELEMENT(imgDisableSendMessage)
    ELEMENT(imgVoipGroupEnable)

    ELEMENT_AS(panelSendMessage, PanelSendMessage)
    ELEMENT(txtSendMessage)
    ELEMENT(rootLopBackMessage)
    TEMPLATE(templateLoopBackMessage)
    ELEMENT_AS(panelChangeSenario, PanelChangeSenario)
    SHOWN_VALUE(int, senario, 0)
    /// The link is up, but nothing comes over it.
    SHOWN_VALUE(bool, isSilent, false)

public:
    GameType gameType = GameType::CustomRoom;
    QString creatorDisplayname;
    QString roomName;
    QString passwordUserInputed;
    QString roomDisplayName;
    int roomID = -1;
    int maxUser = 0;
    bool IsPublic = true;
    int ChangeSenarioID = GameMode::Jack;

    void BindCustomRoomManagerData(const RoomDetails& roomDetail);
    void BindUI();
    void SetStartbuttonVisble();
    void ShowButtonsAdminGame(bool state);
    void SetAdminButtonsVisible(bool state);
    void RefreshRoomManagementPermissions();

    Q_INVOKABLE void Join();
    Q_INVOKABLE void JoinAsViewer();

    Q_INVOKABLE void ToggleLockJoin();
    Q_INVOKABLE void ToggleLockMic();
    Q_INVOKABLE void ToggleLockEmoji();
    Q_INVOKABLE void ToggleLockChat();
    Q_INVOKABLE void ToggleLockViewerChat();
    Q_INVOKABLE void ToggleNight();
    Q_INVOKABLE void ToggleVoipGroup();
    Q_INVOKABLE void ClearVoipGroup();
    Q_INVOKABLE void SendModeratorMessage();

    Q_INVOKABLE void ChangeSenarioIndex(int index);
    /// Asks the room for the chosen scenario; ChangeSenarion applies its answer.
    Q_INVOKABLE void ChangeSenario();
    void ChangeSenarion(int newSenario);

    void RemoveItem(int id);
    QList<GameItem*> getGameItemsInPoistion(int index) const;
    void callOnEnableMeToAll();

protected:
    void OnCreated() override;

private:
    void Enter(const RoomDetails& room);
    void ShowMembers();
    void ShowControls();
    void ShowViewers(int watching, int total);
    void ShowScenarioName();
    void ShowModeratorMessage(const QString& text);
    /// Runs `enter` with the room's password, which a private room asks the player for.
    void WithPassword(std::function<void(const QString&)> enter);
    bool MayStart() const;

    SentText m_announcement;
};

} // namespace Dravelin
