import QtQuick
import Dravelin.App
import Dravelin.Chat
import Dravelin.Clans
import Dravelin.Competitions
import Dravelin.Engine
import Dravelin.Game
import Dravelin.Guide
import Dravelin.Management
import Dravelin.Media
import Dravelin.Net
import Dravelin.Results
import Dravelin.Rooms
import Dravelin.Services
import Dravelin.Shell
import Dravelin.Shop
import Dravelin.Social
import Dravelin.Table

// Everything that only a signed-in player sees, around the pages of a room, which are there already.
Item {
    id: root

    required property ServiceHub services
    required property NetworkManager network
    required property GameManager game
    required property SettingsPage settings
    required property Item loader
    required property RoomLobbyPage lobby
    required property GamePage table
    required property ResultsPage gameEnd
    required property RoomTools roomTools

    anchors.fill: parent
    // Only here can other pages and the quick-access button lie over them. The later ones lie over the earlier.
    Component.onCompleted: [lobby, table, gameEnd, roomTools, settings].forEach(page => page.parent = root)

    PageStack {}
    References { target: root.services; property QtObject assetEntryWarmup: warmup }
    References { target: root.game; property QtObject messageBoardManager: board.manager }
    Connections { target: root.game; function onAccountOpened() { floatingButton.visible = true } }
    PublicAssetEntryWarmup {
        id: warmup
        hub: root.services
        previousWarmup: homeVideo.warmup
        imageKeys: ["frame/0", "tombstone/0", "hand/0", "mic/0", "room-chair/0", "room-chair/75", "room-background/0"]
        playerCardTemplate: "Table/cards/GameCard"
        // For a full table: its lobby keeps its cards while the game takes as many.
        preparedPlayerCards: 32
    }

    MainPage {
        id: home
        visible: false
        onQuickMatchChosen: scenario => quickMatch.manager.ConnectToMatchmaker(scenario)
        onRoomsChosen: root.game.ShowServers()
        onRunningGamesChosen: runningGames.manager.ShowRunnedGamesPage()
        onProfileChosen: profile.Open()
        onSettingsChosen: settingsPage.Open()
        onMessagesChosen: board.manager.OpenAfter(-1)
    }
    HomeVideo { id: homeVideo; hub: root.services; home: home; screen: home.videoScreen; pages: root }
    ServersPage { id: servers; visible: false; loading: root.loader.visible }
    RoomListPage { id: roomList; onUserSearchChosen: userSearch.Open(); onVisibleChanged: userSearch.Close() }
    Page { id: userSearch; source: "App/menu/search/UserSearchDialog" }
    RunningGamesPage { id: runningGames }
    QuickMatchPage { id: quickMatch }

    RoomStickerClient {}
    QuickAccess { id: floatingButton; opacitySlider: root.settings.quickAccessOpacity; onIsUsedChanged: root.settings.hasQuickAccess = isUsed }
    MessageBoard { id: board; visible: false }
    AccountPanels { z: Page.Stop; onBackToGameChosen: root.network.BackToLastGame() }

    Page { item: servers }
    Page { id: settingsPage; item: root.settings; layer: Page.OverRoom }
    Page { id: profile; source: "App/menu/profile/ProfilePage" }
    Page { id: card; source: "App/menu/card/ProfileCard"; layer: Page.OverRoom }
    Connections { target: UserPropertiesManager.instance; function onProfileLoaded(profile) { card.Make().manager.Bind(profile) } }

    // The features, in the order of their entries.
    EntryPlaces {
        id: entryPlaces
        mainBar: home.entries
        profileRows: profile.item ? profile.item.entries : null
        settingsCards: root.settings.entries
        roomListTools: roomList.tools
        roomKinds: roomList.kinds
        lobbyTools: root.lobby.tools
        lobbyMenu: root.lobby.menuEntries
        lobbySigns: root.lobby.signs
        lobbyNotices: root.lobby.notices
        gameResults: root.gameEnd.entries
        playerActions: root.roomTools.playerActions
        moderatorActions: root.roomTools.moderatorActions
        gameTools: root.table.tools
        quickAssistant: floatingButton.assistant
        quickPrivateChat: floatingButton.privateChat
        quickFriends: floatingButton.friends
        quickClan: floatingButton.clan
        quickAccess: floatingButton.controller
    }
    ShopFeature { places: entryPlaces }
    RankingFeature { places: entryPlaces; onPlayerChosen: (page, userId) => profiles.open(page, userId); onCupsChosen: cups.open() }
    LeaderboardFeature { id: cups; onPlayerChosen: (page, userId) => profiles.open(page, userId) }
    HistoryFeature { places: entryPlaces }
    AchievementsFeature { places: entryPlaces }
    AssistantFeature { places: entryPlaces }
    PrivateChatFeature { id: privateChat; places: entryPlaces; onProfileChosen: (page, userId) => profiles.open(page, userId) }
    ManagementFeature { places: entryPlaces }
    ResultsFeature { places: entryPlaces }
    GuideFeature { places: entryPlaces }
    FriendsFeature { places: entryPlaces }
    ProfilesFeature {
        id: profiles
        places: entryPlaces
        offersMessages: privateChat.isAllowed
        onProfileLoaded: profile => {
            // It floats over the card.
            privateChat.close()
            card.Make().manager.Bind(profile)
        }
        onMessagesAsked: userId => privateChat.openPeer(userId)
    }
    ClansFeature { places: entryPlaces; onSettingsAsked: settingsPage.Open() }
    PublicLobbyFeature { places: entryPlaces }
    JudgingFeature { places: entryPlaces }
}
