import QtQuick
import Dravelin.App
import Dravelin.Engine
import Dravelin.Interaction
import Dravelin.Media
import Dravelin.Net
import Dravelin.Services
import Dravelin.Shell
import Dravelin.Talk
import Dravelin.Ui

// The long-lived controllers, lowest first, and then the pages from the back to the front.
Item {
    UIManager { panelLoader: loader; confirmManager: confirmation.manager }
    Page { item: confirmation }
    ServiceHub { id: services }
    MorvaneService {}
    // The shop opens with the men's avatars, which begin here.
    CustomizationManager { curentPageAvatars: 18 }
    GameAudio {}
    NetworkManager { id: network }
    RoomVoice {}
    NewScenarioClientBridge {}
    RoomSelfAppearance {}
    ProfanityFilter {}
    RequestPermissionScript {}
    GameManager {
        id: game
        onAccountOpened: signIn.forgetForms()
    }

    NightSky {}
    // Beside the game, in a window that is wider.
    Loader {
        parent: Stage.designArea.parent
        width: parent.width / scale
        height: parent.height / scale
        z: -1
        scale: Stage.designArea.scale
        transformOrigin: Item.TopLeft
        active: Stage.designArea.x > 0
        sourceComponent: NightSky { Rectangle { anchors.fill: parent; color: Theme.scrim; opacity: 0.5 } }
    }
    SignInPages { id: signIn }
    Item {
        anchors.fill: parent

        AccountPart { id: roomTools; source: "Rooms/lobby/RoomTools"; given: ({ z: Page.Room }) }
        AccountPart { id: lobby; source: "Rooms/lobby/RoomLobbyPage"; given: ({ z: Page.Room }) }
        AccountPart { id: table; source: "Game/board/views/GamePage"; given: ({ z: Page.Room }) }
        AccountPart { id: gameEnd; source: "Game/tools/results/ResultsPage"; given: ({ z: Page.Room }) }
        AccountPart {
            source: "App/startup/AccountPages"
            given: ({
                services, network, game, settings, loader,
                lobby: lobby.item, table: table.item, gameEnd: gameEnd.item, roomTools: roomTools.item
            })
        }
    }
    SettingsPage { id: settings; visible: false; covered: tutorial.covered }
    Tutorial { id: tutorial; visible: false }
    StartPanels { versionChecked: game.versionChecked }
    BanPanel { visible: false; signedIn: !signIn.asksToSignIn }
    ConfirmPanel { id: confirmation; visible: false }
    BlockingLoader { id: loader }
    StartLoader {}
    SignOutPanel { visible: false }
    ToastView {}
}
