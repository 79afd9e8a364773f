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

// Everything that only a signed-in player sees. The main scene makes it when the first account is accepted, so that the
// way to the login panel pays for none of it.
Item {
    id: root

    required property ServiceHub services
    required property NetworkManager network
    required property GameManager game
    required property SettingsPage settings
    required property Item loader

    anchors.fill: parent
    // Only here can other pages and the quick-access button lie over it.
    Component.onCompleted: root.settings.parent = root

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
    RoomListPage { id: roomList; onUserSearchChosen: userSearch.visible = true; onVisibleChanged: userSearch.visible = false }
    UserSearchDialog { id: userSearch }
    RunningGamesPage { id: runningGames }
    QuickMatchPage { id: quickMatch }

    RoomLobbyPage { id: lobby; z: Page.Room }
    GamePage { id: table; z: Page.Room }
    ResultsPage { id: gameEnd; z: Page.Room }
    RoomStickerClient {}
    RoomTools { id: roomTools; z: Page.OverRoom }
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
        lobbyTools: lobby.tools
        lobbyMenu: lobby.menuEntries
        lobbySigns: lobby.signs
        lobbyNotices: lobby.notices
        gameResults: gameEnd.entries
        playerActions: roomTools.playerActions
        moderatorActions: roomTools.moderatorActions
        gameTools: table.tools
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
