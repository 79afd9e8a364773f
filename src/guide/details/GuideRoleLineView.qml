import QtQuick
import Dravelin.Guide
import Dravelin.Ui

// A line of role cards, under the name of their side where that begins.
Column {
    id: root

    required property var record
    required property int scenario
    readonly property color tint: GuideWords.tints[record.Side]

    signal chosen(var role)

    spacing: Theme.step

    Item {
        width: parent.width
        height: side.height
        visible: root.record.IsFirst

        Heading { id: side; anchors.left: parent.left; text: GuideWords.sides[root.record.Side]; color: root.tint }
        Rectangle {
            anchors { left: side.right; right: parent.right; leftMargin: Theme.gap; verticalCenter: parent.verticalCenter }
            height: Theme.line
            color: Theme.faded(root.tint, 0.3)
        }
    }
    Row {
        anchors.left: parent.left
        spacing: Theme.gap

        Repeater {
            model: root.record.Roles

            GuideRoleCard {
                required property var modelData

                objectName: "role" + modelData.roleCode
                width: (root.width - (GuideDetailsView.LineLength - 1) * Theme.gap) / GuideDetailsView.LineLength
                record: modelData
                scenario: root.scenario
                onClicked: root.chosen(record)
            }
        }
    }
}
