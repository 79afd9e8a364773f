import QtQuick
import Dravelin.Ui

Item {
    id: root

    property alias text: caption.text
    property alias iconName: icon.name
    readonly property alias slider: volume

    signal moved

    width: parent.width
    height: volume.height

    Icon { id: icon; anchors { left: parent.left; verticalCenter: parent.verticalCenter } color: Theme.quietText }
    PlainLabel { id: caption; anchors { left: icon.right; right: volume.left; margins: Theme.gap; verticalCenter: parent.verticalCenter } }
    ValueSlider { id: volume; anchors.right: parent.right; onMoved: root.moved(); onHeldChanged: if (!held) root.moved() }
}
