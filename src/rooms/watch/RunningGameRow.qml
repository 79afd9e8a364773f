import QtQuick
import Dravelin.Rooms
import Dravelin.Ui

Card {
    height: emblem.height + 2 * Theme.gap

    RunnedGameItem { id: game; txtRoomName: name; txtDate: start; txtSenario: scenario; imgSenario: emblem; txtAdminRequestCount: requests }
    ScenarioEmblem { id: emblem; anchors { left: parent.left; top: parent.top; margins: Theme.gap } width: 13 * Theme.step }
    Column {
        anchors { left: emblem.right; right: watch.left; margins: Theme.gap; verticalCenter: parent.verticalCenter }
        spacing: Theme.step
        clip: true

        Heading { id: name; width: parent.width; height: 6 * Theme.step }
        Row {
            anchors.left: parent.left
            spacing: Theme.gap

            PlainLabel { id: scenario; width: Math.min(implicitWidth, 25 * Theme.step); size: Theme.remarkSize; bold: true; color: Theme.accent }
            IconFact { id: start; iconName: "schedule" }
            IconFact { id: requests; objectName: "adminRequests"; iconName: "flag"; tint: Theme.danger }
        }
    }
    QuietButton {
        id: watch
        objectName: "watchGame"
        anchors { right: parent.right; rightMargin: Theme.gap; verticalCenter: parent.verticalCenter }
        topInset: Theme.step
        bottomInset: Theme.step
        text: "تماشا"
        iconName: "visibility"
        size: Theme.textSize
        tint: Theme.accent
        onClicked: game.Watch()

        RowPress { button: watch; subject: game.guid }
    }
}
