import QtQuick

// Where features put their entries. A place is null while the page that holds it has not been made.
QtObject {
    // BarButtons at the foot of the main page.
    property Item mainBar
    // ListRows on the own profile.
    property Item profileRows
    // ColumnCards on the settings page.
    property Item settingsCards
}
