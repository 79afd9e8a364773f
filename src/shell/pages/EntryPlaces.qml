import QtQuick
import Dravelin.Ui

// Where features put their entries. A place is null while the page that holds it has not been made.
QtObject {
    // BarButtons at the foot of the main page. There are seven, which fill it.
    property Item mainBar
    // ListRows on the own profile.
    property Item profileRows
    // ColumnCards on the settings page.
    property Item settingsCards
    // IconButtons over the room list.
    property Item roomListTools
    // Rows at the head of the page on which a room is made.
    property Item roomKinds
    // The lobby of a room: buttons at its head, ActionTiles in its owner's menu, CountChips for what is locked, and
    // lines for everybody.
    property Item lobbyTools
    property Item lobbyMenu
    property Item lobbySigns
    property Item lobbyNotices
    // QuietButtons on the results of a game, over the way home.
    property Item gameResults
    // ActionTiles on the panel of a member, and under them those of a game's moderator.
    property Item playerActions
    property Item moderatorActions
    // IconButtons beside the microphone at the table of a game.
    property Item gameTools
    // One IconButton each, in the menu of the quick-access button.
    property Item quickAssistant
    property Item quickPrivateChat
    property Item quickFriends
    property Item quickClan
    property AiAgentController quickAccess
}
