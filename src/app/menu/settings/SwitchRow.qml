import QtQuick
import Dravelin.Ui

Item {
    id: root

    property alias text: caption.text
    property alias firstText: pair.firstText
    property alias secondText: pair.secondText
    readonly property alias first: pair.first
    readonly property alias second: pair.second

    signal toggled

    width: parent.width
    height: pair.height

    Paragraph { id: caption; anchors { left: parent.left; right: pair.left; rightMargin: Theme.gap; verticalCenter: parent.verticalCenter } }
    TogglePair { id: pair; anchors.right: parent.right; width: 3 * Theme.touch; onToggled: root.toggled() }
}
