import QtQuick
import Dravelin.Ui

// Two toggles of which exactly one is checked, whichever of them code sets.
SegmentTrack {
    id: root

    property alias firstText: firstToggle.text
    property alias secondText: secondToggle.text
    property alias checked: firstToggle.checked
    readonly property alias first: firstToggle
    readonly property alias second: secondToggle

    signal toggled

    implicitWidth: 2 * Math.max(firstToggle.implicitWidth, secondToggle.implicitWidth) + 2 * Theme.margin

    component Half: Segment {
        width: parent.width / 2
        height: parent.height
        checkable: true
        autoExclusive: true
    }

    Half {
        id: firstToggle
        anchors.left: parent.left
        text: "روشن"
        onCheckedChanged: secondToggle.checked = !checked
        onToggled: root.toggled()
    }
    Half {
        id: secondToggle
        anchors.right: parent.right
        text: "خاموش"
        onCheckedChanged: firstToggle.checked = !checked
        onToggled: root.toggled()
        Component.onCompleted: checked = !firstToggle.checked
    }
}
