import QtQuick
import Dravelin.Rooms
import Dravelin.Ui

Item {
    id: root

    readonly property alias picker: picker

    anchors.fill: parent
    visible: false

    RoomBackgroundPicker { id: picker; rows: grid; confirm: confirm; cellTemplate: BackgroundCell { width: grid.cellWidth } }
    TitledPage {
        title: "انتخاب پس‌زمینهٔ اتاق"
        gradient: null
        color: Theme.page
        onBack: root.visible = false

        ScrollPane {
            anchors { fill: parent; bottomMargin: confirm.height + Theme.gap }

            Grid {
                id: grid

                readonly property real cellWidth: Math.max(100, (width - spacing * (columns - 1)) / columns)

                width: parent.width
                columns: width >= 850 ? 3 : 2
                spacing: Theme.gap
            }
        }
        MainButton {
            id: confirm; objectName: "confirmBackground"
            anchors.bottom: parent.bottom; width: parent.width; text: "انتخاب"
            onClicked: picker.Apply()
        }
    }
}
