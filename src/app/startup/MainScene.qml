import QtQuick
import Dravelin.Audio
import Dravelin.Engine
import Dravelin.Game
import Dravelin.Hub
import Dravelin.Legacy
import Dravelin.Media
import Dravelin.Menu
import Dravelin.Net
import Dravelin.Rooms
import Dravelin.Shell
import Dravelin.Startup
import Dravelin.Ui

// The long-lived controllers, lowest first, and then every folder's pages from the back to the front.
Item {
    UIManager { panelLoader: loader; confirmManager: confirmation.manager }
    ServiceHub { id: services; assetEntryWarmup: warmup }
    PublicAssetEntryWarmup {
        id: warmup
        hub: services
        imageKeys: ["frame/0", "tombstone/0", "hand/0", "mic/0", "room-chair/0", "room-chair/75", "room-background/0"]
        playerCardTemplate: "Game/cards/GameCard"
    }
    MorvaneService {}
    CustomizationManager {}
    GameAudio {}
    NetworkManager { id: network }
    RoomSelfAppearance {}
    ProfanityFilter {}
    RequestPermissionScript {}
    GameManager {
        id: game
        messageBoardManager: board.manager
        onAccountOpened: signIn.forgetForms()
        onSignedOut: profile.visible = false
    }

    NightSky {}
    SignInPages { id: signIn }
    MainPage {
        id: home
        visible: false
        onQuickMatchChosen: scenario => quickMatch.manager.ConnectToMatchmaker(scenario)
        onRoomsChosen: game.ShowServers()
        onRunningGamesChosen: runningGames.manager.ShowRunnedGamesPage()
        onProfileChosen: profile.visible = true
        onSettingsChosen: settings.visible = true
        onMessagesChosen: board.manager.OpenAfter(-1)
    }
    ProfilePage { id: profile; visible: false; onSignOutChosen: game.Logout() }
    ServersPage { visible: false; loading: loader.visible }
    RoomListPage {}
    RunningGamesPage { id: runningGames }
    QuickMatchPage { id: quickMatch }
    RoomLobbyPage {}
    GamePage {}
    ResultsPage {}
    RoomTools {}

    SettingsPage { id: settings; visible: false }
    MessageBoard { id: board; visible: false }
    AccountPanels { signedIn: home.visible; onBackToGameChosen: network.BackToLastGame() }
    Tutorial { visible: false }
    StartPanels {}
    ConfirmPanel { id: confirmation; visible: false }
    BlockingLoader { id: loader }
    StartLoader {}
    ToastView {}
}
