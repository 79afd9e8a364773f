#pragma once

#include "engine/scene/Component.h"
#include "management/RoomManagementClientBridge.h"

Q_MOC_INCLUDE("management/RoomManagementDialog.h")
Q_MOC_INCLUDE("rooms/backgrounds/RoomBackgroundPicker.h")

namespace Dravelin {
class RoomBackgroundPicker;
}

namespace Dravelin::RoomManagementClient {

class RoomManagementDialog;

/// The menus that end in a command of the room's owner or moderator. Each closes by itself once it no longer fits the
/// room.
class ManagementMenus : public Component {
    Q_OBJECT
    REFERENCE(Dravelin::RoomManagementClient::RoomManagementClientBridge, bridge)
    REFERENCE(Dravelin::RoomManagementClient::RoomManagementDialog, dialog)
    REFERENCE(Dravelin::RoomBackgroundPicker, backgroundPicker)

public:
    Q_INVOKABLE void ShowLobbyControls();
    /// What watchers get to see, and nothing else of the lobby.
    Q_INVOKABLE void ShowPrivacySettings();
    Q_INVOKABLE void ShowChairSkins();
    Q_INVOKABLE void ShowBackgrounds();
    Q_INVOKABLE void ShowPin();
    Q_INVOKABLE void ToggleHandLock() {
        bridge->Send(RoomAction::LockHands, Arguments{.enabled = !bridge->IsHandUpLocked()});
    }
    /// Asks in which order the rooms are to be listed.
    Q_INVOKABLE void ShowSort();
    /// Hands the room over to the member on whom the player panel is open.
    Q_INVOKABLE void ConfirmTransfer();
    /// Asks before a command to the running game. `player` is the seat that it is about, or -1.
    Q_INVOKABLE void ChooseGameAction(const QString& action, const QString& question, int player);
    /// Lists who may not act or vote, or is out at the end of the night. A tap lifts it.
    Q_INVOKABLE void ShowLimits();

protected:
    void OnCreated() override;

private:
    using Arguments = RoomManagementClientBridge::Arguments;

    /// Holds while the room's state is the one of now.
    std::function<bool()> Unchanged() const;
    void AddSwitch(const QString& text, const QString& action, bool isOn);
    void AddPrivacySwitches(const RoomManagementState& state);
    void AskForPin(const QString& text);
    void ListLimits();
    /// The list of limits is open.
    bool AreLimitsShown() const;

    QList<RoomManagement::RoomPlayerManagementState> m_limits;
    QString m_sentPin;
};

} // namespace Dravelin::RoomManagementClient
