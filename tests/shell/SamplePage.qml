import QtQuick

Item {
    readonly property alias rows: list

    anchors.fill: parent

    Text { text: "sample page" }
    Column { id: list; y: 100 }
}
