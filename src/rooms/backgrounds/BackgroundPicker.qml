import QtQuick
import Dravelin.Rooms
import Dravelin.Ui

TitledPage {
    readonly property alias picker: picker

    visible: false
    resources: RoomBackgroundPicker { id: picker; rows: grid; confirm: confirm; cellTemplate: BackgroundCell { width: grid.cellWidth } }
    title: "انتخاب پس‌زمینهٔ اتاق"
    gradient: null
    color: Theme.page
    onBack: visible = false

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
