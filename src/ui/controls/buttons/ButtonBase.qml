import QtQuick
import Dravelin.Ui

// A button with a caption, which may have an icon.
ButtonShell {
    id: root

    property int size: Theme.headingSize
    // The least that stays free at each end of the caption.
    property int edge: Theme.step

    iconSize: Math.round(size * 1.2)
    horizontalPadding: 3 * Theme.step
    spacing: Theme.step

    contentItem: Item {
        id: face

        readonly property real iconRoom: root.iconName ? root.iconSize + (root.text ? root.spacing : 0) : 0

        implicitWidth: iconRoom + Math.ceil(caption.implicitWidth)

        Row {
            anchors.centerIn: parent
            spacing: root.spacing
            visible: !root.busy

            Icon {
                anchors.verticalCenter: parent.verticalCenter
                visible: root.iconName !== ""
                name: root.iconName
                size: root.iconSize
                color: root.ink
            }
            FittedLabel {
                id: caption
                anchors.verticalCenter: parent.verticalCenter
                width: Math.min(Math.ceil(implicitWidth), root.width - 2 * root.edge - face.iconRoom)
                visible: root.text !== ""
                text: root.text
                size: root.size
                bold: true
                centered: true
                color: root.ink
            }
        }
    }
}
