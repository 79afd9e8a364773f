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
        previousWarmup: homeVideo.warmup
        imageKeys: ["frame/0", "tombstone/0", "hand/0", "mic/0", "room-chair/0", "room-chair/75", "room-background/0"]
        playerCardTemplate: "Game/cards/GameCard"
    }
    MorvaneService { id: service }
    CustomizationManager {}
    AchivementManager { id: rewards }
    GameAudio {}
    NetworkManager { id: network }
    RoomSelfAppearance {}
    ProfanityFilter {}
    RequestPermissionScript {}
    GameManager {
        id: game
        messageBoardManager: board.manager
        onAccountOpened: { signIn.forgetForms(); rewards.UpdateAchivementManager() }
        onSignedOut: [profile, shop, leaderboard, achievements, history, userSearch, card].forEach(page => page.visible = false)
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

        BarButton { objectName: "shop"; text: "فروشگاه"; iconName: "storefront"; onClicked: shop.visible = true }
        BarButton { objectName: "leaderboard"; text: "برترین‌ها"; iconName: "leaderboard"; onClicked: leaderboard.open() }
        BarButton { objectName: "achievements"; text: "دستاوردها"; iconName: "military_tech"; onClicked: achievements.open(AchievementsPage.RewardsTab) }
    }
    HomeVideo { id: homeVideo; hub: services; home: home; screen: home.videoScreen }
    ProfilePage {
        id: profile
        visible: false
        onSignOutChosen: game.Logout()

        ListRow { objectName: "history"; text: "سابقهٔ من"; iconName: "history"; chevron: true; onClicked: history.open() }
        ListRow { objectName: "badges"; text: "نشان‌های من"; iconName: "military_tech"; chevron: true; onClicked: achievements.open(AchievementsPage.BadgesTab) }
        ListRow { objectName: "SendRefral"; text: "دعوت از دوستان"; iconName: "share"; visible: service.HasTarget(objectName); onClicked: service.SendRefral() }
    }
    CustomizationPage { id: shop }
    LeaderboardPage { id: leaderboard; onPlayerChosen: userId => card.manager.Open(userId) }
    AchievementsPage { id: achievements }
    HistoryPage { id: history }
    ServersPage { visible: false; loading: loader.visible }
    RoomListPage { onUserSearchChosen: userSearch.visible = true; onVisibleChanged: userSearch.visible = false }
    UserSearchDialog { id: userSearch }
    RunningGamesPage { id: runningGames }
    QuickMatchPage { id: quickMatch }
    RoomLobbyPage {}
    GamePage {}
    ResultsPage {}
    RoomTools {}
    ProfileCard { id: card }
    Connections {
        target: UserPropertiesManager.instance

        function onProfileLoaded(profile) { card.manager.Bind(profile) }
    }

    SettingsPage { id: settings; visible: false; LinkCards {} }
    MessageBoard { id: board; visible: false }
    AccountPanels { signedIn: home.visible; onBackToGameChosen: network.BackToLastGame() }
    Tutorial { visible: false }
    StartPanels {}
    ConfirmPanel { id: confirmation; visible: false }
    BlockingLoader { id: loader }
    StartLoader {}
    ToastView {}
}
