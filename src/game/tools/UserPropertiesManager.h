#pragma once

#include "engine/scene/Component.h"
#include "protocol/messages/Message.h"

#include <QUuid>

Q_MOC_INCLUDE("protocol/records/Profiles.h")

namespace Dravelin {

class GameItem;
class RoomConnection;
struct RoomUser;
struct UserProfileAchivement;

/// The panel that opens on a tapped member, with the actions that the local player may take on that seat in this phase.
/// An action sends one command, or calls another screen, and closes the panel. The main scene holds the one instance.
class UserPropertiesManager : public Component {
    Q_OBJECT
    SCENE_INSTANCE(UserPropertiesManager, instnce)
    ELEMENT(txtDisplayname)
    /// A DeliveredPicture.
    ELEMENT(imgAvatar)
    ELEMENT(itemProfileUser)
    ELEMENT(itemReport)
    ELEMENT(itemMicClose)
    ELEMENT(itemRemoveFromRoom)
    ELEMENT(itemKick)
    ELEMENT_AS(itemUnjoin, ItemUnjoin)
    ELEMENT(itemMicDisallow)
    ELEMENT(itemMicAllow)
    ELEMENT(itemSetAdGod)
    ELEMENT(itemRemoveFromGod)
    ELEMENT(itemBanLimmit)
    ELEMENT(itemKill)
    ELEMENT(itemLive)
    ELEMENT(itemAddToVoipGroup)
    ELEMENT(itemRemoveFromVoipGroup)
    ELEMENT(itemBoostMicOn)
    ELEMENT(itemBoostMicOff)
    ELEMENT(panelAge)
    ELEMENT(inputFieldAge)
    ELEMENT(itemEnableBlockMessage)
    ELEMENT(itemDisableBlockMessage)
    ELEMENT(itemChangeSeat)
    /// The index of its option is the seat to go to.
    ELEMENT(dropdownChangeSeat)
    ELEMENT(viewClan)
    ELEMENT(panelBanLimit)
    ELEMENT(txtBanLimitHours)
    ELEMENT(txtBanLimitDalil)
    ELEMENT(tglCloseAppBanLimit)
    Q_PROPERTY(int seat MEMBER IdUser NOTIFY published)
    /// The display name of the member whom the ban form is for.
    SHOWN_VALUE(QString, banTargetName, {})

public:
    int IdUser = -1;
    QString usernameSelect;
    int accType = 0;

    /// A results row has no card.
    void ShowPanelProperties(GameItem* gameItem, int idinRoom);
    void RefreshRoomManagementPermissions();
    void RefreshLobbyKickPermission();
    /// Closes the panel when its member has left the seat, so that no command meets the next one there.
    void FollowMembers();
    /// False once the link is no longer the one of the opening. Without a ruling of the room the panel's own rules
    /// decide.
    std::optional<bool> SelectedKickPermission() const;

    Q_INVOKABLE void ViewProfileUser();
    Q_INVOKABLE void ViewClan();
    Q_INVOKABLE void Report();
    Q_INVOKABLE void MicClose() { SendAndClose(true, Message::CreateMessageMicClose(IdUser)); }
    Q_INVOKABLE void MicAllow() { SendAndClose(true, Message::CreateMessageMicAllow(IdUser)); }
    Q_INVOKABLE void MicDisallow() { SendAndClose(true, Message::CreateMessageMicDisallow(IdUser)); }
    Q_INVOKABLE void RemoveFromRoom();
    Q_INVOKABLE void KickFromRoom();
    Q_INVOKABLE void Unjoin() { SendAndClose(HasName(), Message::CreateMessageUnjoin(usernameSelect)); }
    Q_INVOKABLE void SetAsGod();
    Q_INVOKABLE void RemoveFromGod();
    Q_INVOKABLE void AddToVoipgroup() { SendAndClose(true, Message::CreateMessageAddToVoipGroup(IdUser)); }
    Q_INVOKABLE void RemoveFromVoipgroup() { SendAndClose(true, Message::CreateMessageRemoveFromVoipGroup(IdUser)); }
    Q_INVOKABLE void ClearVoipgroup() { SendAndClose(true, Message::CreateMessageClearVoipGroup()); }
    Q_INVOKABLE void EnableVoipgroup() { SendAndClose(true, Message::CreateMessageEnableVoipGroup()); }
    Q_INVOKABLE void DisableVoipgroup() { SendAndClose(true, Message::CreateMessageDisableVoipGroup()); }
    Q_INVOKABLE void SetBoosMic(bool state);
    Q_INVOKABLE void SetAge();
    Q_INVOKABLE void EnableBlockMessage();
    Q_INVOKABLE void DisableBlockMessage();
    Q_INVOKABLE void ChangeSeat();
    Q_INVOKABLE void Kill();
    Q_INVOKABLE void Live();
    /// Opens the ban form on the member who is the target now, whoever the panel shows later.
    Q_INVOKABLE void BanLimmit();
    Q_INVOKABLE void ConfirmBanLimit();
    /// Closes the ban form too.
    Q_INVOKABLE void Close();

signals:
    /// For the profile view and the clan screen, which stand above the room.
    void profileLoaded(const Dravelin::UserProfileAchivement& profile);
    void clanRequested(int clanId);

protected:
    void OnCreated() override;
    void OnShown() override { RefreshRoomManagementPermissions(); }

private:
    /// A ban form that is being filled in stays.
    void MakeWay() { hide(element()); }
    const RoomUser* Target() const;
    int TargetClan() const;
    void SendAndClose(bool applies, const QString& message);
    void SendCommandAndClose(const QString& command);
    /// For a room of a newer scenario. False in any other.
    bool SubmitAndClose(const QString& control);
    bool HasName() const { return !usernameSelect.isEmpty(); }
    bool IsOnModerator() const { return Seats::IsModerator(IdUser); }

    QPointer<GameItem> gameItemTarget;
    QPointer<RoomConnection> kickProfileRoom;
    qint64 kickProfileEpoch = 0;
    QUuid kickProfileRoomId;
    QString m_banUsername;
    int m_profileRequest = 0;
};

} // namespace Dravelin
