import QtQuick
import Dravelin.App
import Dravelin.Engine
import Dravelin.Game
import Dravelin.Media
import Dravelin.Net
import Dravelin.Rooms
import Dravelin.Services
import Dravelin.Ui

// Everything that only a signed-in player sees, from the back to the front. The main scene makes it when the first
// account is accepted, so that the way to the login panel pays for none of it.
Item {
    id: root

    required property ServiceHub services
    required property MorvaneService service
    required property NetworkManager network
    required property GameManager game
    required property Item settings
    required property Item loader

    anchors.fill: parent

    References { target: root.services; property QtObject assetEntryWarmup: warmup }
    References { target: root.game; property QtObject messageBoardManager: board.manager }
    Connections {
        target: root.game

        function onAccountOpened() { rewards.UpdateAchivementManager() }
        function onSignedOut() {
            for (const page of [profile, shop, leaderboard, achievements, history, userSearch, card])
                page.visible = false
        }
    }
    AchivementManager { id: rewards }
    PublicAssetEntryWarmup {
        id: warmup
        hub: root.services
        previousWarmup: homeVideo.warmup
        imageKeys: ["frame/0", "tombstone/0", "hand/0", "mic/0", "room-chair/0", "room-chair/75", "room-background/0"]
        playerCardTemplate: "Table/cards/GameCard"
    }

    MainPage {
        id: home
        visible: false
        onQuickMatchChosen: scenario => quickMatch.manager.ConnectToMatchmaker(scenario)
        onRoomsChosen: root.game.ShowServers()
        onRunningGamesChosen: runningGames.manager.ShowRunnedGamesPage()
        onProfileChosen: profile.visible = true
        onSettingsChosen: root.settings.visible = true
        onMessagesChosen: board.manager.OpenAfter(-1)

        BarButton { objectName: "shop"; text: "فروشگاه"; iconName: "storefront"; onClicked: shop.visible = true }
        BarButton { objectName: "leaderboard"; text: "برترین‌ها"; iconName: "leaderboard"; onClicked: leaderboard.open() }
        BarButton { objectName: "achievements"; text: "دستاوردها"; iconName: "military_tech"; onClicked: achievements.open(AchievementsPage.RewardsTab) }
    }
    HomeVideo { id: homeVideo; hub: root.services; home: home; screen: home.videoScreen }
    ProfilePage {
        id: profile
        visible: false
        onSignOutChosen: root.game.Logout()

        ListRow { objectName: "history"; text: "سابقهٔ من"; iconName: "history"; chevron: true; onClicked: history.open() }
        ListRow { objectName: "badges"; text: "نشان‌های من"; iconName: "military_tech"; chevron: true; onClicked: achievements.open(AchievementsPage.BadgesTab) }
        ListRow { objectName: "SendRefral"; text: "دعوت از دوستان"; iconName: "share"; visible: root.service.HasTarget(objectName); onClicked: root.service.SendRefral() }
    }
    CustomizationPage { id: shop }
    LeaderboardPage { id: leaderboard; onPlayerChosen: userId => card.manager.Open(userId) }
    AchievementsPage { id: achievements }
    HistoryPage { id: history }
    ServersPage { visible: false; loading: root.loader.visible }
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

    MessageBoard { id: board; visible: false }
    AccountPanels { signedIn: home.visible; onBackToGameChosen: root.network.BackToLastGame() }
}
