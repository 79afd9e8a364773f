#pragma once

#include "core/Question.h"
#include "engine/scene/Component.h"
#include "shell/LoaderHold.h"

#include <optional>

Q_MOC_INCLUDE("ui/dialogs/ConfirmManager.h")

namespace Dravelin {

class ConfirmManager;
struct RegistrationRequest;

/// The elements of the main scene that more than one folder works on, and the operations on them that all share. It
/// lives as long as the main scene and makes no element itself: each page hands in its own with `References`. What
/// only one page knows how to draw is asked for by a signal.
///
/// It takes no further element: a new one stands on the controller of its page.
class UIManager : public Component {
    Q_OBJECT
    SCENE_INSTANCE(UIManager, instance)

    // Start-up
    ELEMENT(panelStartLoader)
    ELEMENT(txtVersopnPanelStartLoader)
    ELEMENT(txtDetailPanelStartLoader)
    ELEMENT(sliderPanelStartLoader)
    ELEMENT_AS(panelInterntCheck, PanelInterntCheck)
    ELEMENT(panelDeviceFull)
    ELEMENT(panelNewVersion)
    ELEMENT(panelNewVersion_btnUpdate)
    ELEMENT(panelNewVersion_btnIgnore)
    ELEMENT(panelFirstRun)
    ELEMENT(panelMicPermission)
    ELEMENT(panelBackToGame)
    ELEMENT(panelBan)
    ELEMENT(txtBanDate)
    ELEMENT(panelAge)
    ELEMENT(txtAgePanelAge)

    // Login and forgotten password
    ELEMENT(panelLogin)
    ELEMENT(txtLoginUsername)
    ELEMENT(txtLoginPassword)
    ELEMENT(txtLoginMobileLimit)
    ELEMENT(txtLoginMessage)
    ELEMENT(panelForgotPassword)
    ELEMENT(txtForgotUsername)
    ELEMENT(txtForgotMobile)
    ELEMENT(txtForgotMessage)

    // Registration
    ELEMENT(panelRegister)
    ELEMENT(txtRegisterUsername)
    ELEMENT(txtRegisterPassword)
    ELEMENT(txtRegisterName)
    ELEMENT(txtRegisterNumber)
    ELEMENT(txtRegisterRefral)
    ELEMENT(txtAge)
    ELEMENT(txtCodeGroup)
    ELEMENT(tgRegisterMan)
    ELEMENT(txtRegisterMessage)
    ELEMENT(panelRegisterFinall)
    ELEMENT(txtRegisterFinallMobile)
    ELEMENT(txtRegisterFinallCode)
    ELEMENT(txtRegisterFianllMesage)

    // Main page, own profile and settings
    ELEMENT_AS(panelMain, PanelMain)
    ELEMENT(txtProfileDisplayname)
    ELEMENT(panelChangeDisplayname)
    ELEMENT(txtProfileDisplaynameMessage)
    ELEMENT(txtProfileNewDisplayname)
    ELEMENT(panelChangePassword)
    ELEMENT(txtChangePassOldPass)
    ELEMENT(txtChangePassNewPass)
    ELEMENT(txtChangePassNewPassRepeat)
    ELEMENT(panelSettings)
    ELEMENT(sliderMusic)
    ELEMENT(sliderRavi)
    ELEMENT(sliderFx)
    ELEMENT(customizationShop)

    // Servers, rooms and games
    ELEMENT(panelServers)
    ELEMENT(panelRooms)
    ELEMENT(txtCreatRoomPrice)
    ELEMENT(panelMatchMaker)
    ELEMENT(panelRunnedgames)
    ELEMENT(panelCustomRoomLobbye)
    ELEMENT(emojiPanelLobby)
    ELEMENT(emojiPanel)
    ELEMENT(panelRoleView)
    ELEMENT(panelGame)
    ELEMENT(imgDayGame)
    ELEMENT(imgNightGame)
    ELEMENT(panelResault)

    // Over everything
    ELEMENT_AS(panelLoader, PanelLoader)
    REFERENCE(Dravelin::ConfirmManager, confirmManager)

public:
    UIManager();
    ~UIManager() override;

    /// One hold of the loader beside all others: false releases only what true has taken. Work that knows its own end
    /// takes a LoaderHold instead.
    void SetLoaderVisible(bool state) { m_loader = state ? std::optional(LoaderHold()) : std::nullopt; }
    bool GetLoaderVisible() const { return isShown(PanelLoader); }
    void SetPanelInternetVisble(bool state) { setShown(PanelInterntCheck, state); }

    void ShowMessageOnLoginPanel(const QString& message);
    void ShowMessageOnRegisterPanel(const QString& message) { setText(txtRegisterMessage, message); }
    void ShowMessageOnRegisterFainallPanel(const QString& message) { setText(txtRegisterFianllMesage, message); }

    static void DeleteAllChild(QQuickItem* root) { destroyChildren(root); }
    /// Hour 1 is day, any other night.
    void SetBgGame(int Hour);

    /// Redraws the main page and the own profile from the cached account and the prices.
    void BindMainUIText();
    /// Redraws the main page, the own profile and every other page that shows a balance or an owned item. A change of
    /// the account does this by itself.
    void RefreshAllPageInfo();
    bool UsesNewCustomizationShop() const { return !customizationShop.isNull(); }

    /// Stores the microphone gain, chosen by the player or prescribed by a room.
    void SetAutoGain(bool state);
    /// Keeps the choice in place of the older setting; false when that is the one in use.
    Question<bool(bool)> trySetSoftwareBoost;

    /// None when the form is not valid; the registration panel then says why.
    std::optional<RegistrationRequest> GetRegisterData();
    Q_INVOKABLE void BackToChangeNumber();

    static QString RemoveTag(const QString& input);
    /// Whether the text holds an emoji of Unicode Emoji 13.1, which a display name must not.
    static bool checkEmoji(const QString& input);
    /// "1403/01/01", two tabs, "18:30:00".
    static QString PersianDate(const QDateTime& time);

protected:
    void OnCreated() override;

signals:
    void mainTextsChanged();
    /// For the older customization page, the shop's balances and the achievements' balances.
    void pageInfoChanged();
    void daylightChanged(bool isNight);
    void autoGainChanged(bool state);

private:
    std::optional<LoaderHold> m_loader;
};

} // namespace Dravelin
