import QtQuick
import Dravelin.Engine
import Dravelin.Game
import Dravelin.Media
import Dravelin.Rooms
import Dravelin.Shell
import Dravelin.Ui

// What the player sees while the matchmaker looks for a table.
TitledPage {
    id: root

    readonly property alias manager: matchmaker

    visible: false
    resources: [
        Page {},
        References { target: UIManager.instance; property Item panelMatchMaker: root },
        MatchmakerManager { id: matchmaker; imgMatchmaker: role; txtMatchmaker: status; txtTitleMatchmaker: scenario }
    ]
    title: "بازی سریع"
    onBack: matchmaker.LeftFromMatchmaker()

    component CardBack: Card {
        anchors.fill: parent
        raised: true
        radius: 2 * Theme.radius
        transformOrigin: Item.Bottom

        Icon { anchors.centerIn: parent; name: "theater_comedy"; size: 1.5 * Theme.touch; color: Theme.outline }
    }

    Column {
        anchors { centerIn: parent; verticalCenterOffset: -1.5 * Theme.touch }
        width: parent.width
        spacing: Theme.margin

        Heading { id: scenario; width: parent.width; bottomPadding: Theme.margin; size: Theme.titleSize; centered: true; color: Theme.accent }
        Item {
            anchors.horizontalCenter: parent.horizontalCenter
            width: 4 * Theme.touch
            height: width * 4 / 3

            CardBack { rotation: -14; scale: 0.92; raised: false }
            CardBack { rotation: 14; scale: 0.92; raised: false }
            CardBack {}
            PublicRolePicture { id: role; anchors.fill: parent }
        }
        Item {
            width: parent.width
            height: Theme.touch

            Spinner { anchors { horizontalCenter: parent.horizontalCenter; bottom: parent.bottom } visible: !matchmaker.hasFailed }
            IconBadge {
                anchors { horizontalCenter: parent.horizontalCenter; bottom: parent.bottom }
                visible: matchmaker.hasFailed; name: "cloud_off"; color: Theme.danger
            }
        }
        Paragraph { id: status; width: parent.width; visible: !matchmaker.hasFailed; centered: true }
        Paragraph { width: parent.width; visible: matchmaker.hasFailed; centered: true; text: "جستجوی اتاق انجام نشد." }
    }
    EvenRow {
        anchors.bottom: parent.bottom
        width: parent.width

        MainButton { objectName: "retryMatch"; visible: matchmaker.hasFailed; text: "تلاش دوباره"; onClicked: matchmaker.Retry() }
        QuietButton { objectName: "leaveMatch"; text: "انصراف"; onClicked: matchmaker.LeftFromMatchmaker() }
    }
}
