import QtQuick
import Dravelin.Ui

// Where features put their entries. A place is null while the page that holds it has not been made.
QtObject {
    // BarButtons at the foot of the main page.
    property Item mainBar
    // ListRows on the own profile.
    property Item profileRows
    // ColumnCards on the settings page.
    property Item settingsCards
    // One IconButton each, in the menu of the quick-access button.
    property Item quickAssistant
    property Item quickPrivateChat
    property Item quickFriends
    property Item quickClan
    property AiAgentController quickAccess
}
