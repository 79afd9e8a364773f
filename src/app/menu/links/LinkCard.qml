import QtQuick
import Dravelin.Services
import Dravelin.Ui

// Buttons for those of the links that lead anywhere; without any it is not shown.
ColumnCard {
    id: root

    property alias title: heading.text
    // Each is [the operation of MorvaneService, the caption, the icon].
    property var links: []
    readonly property var working: links.filter(link => MorvaneService.instance.HasTarget(link[0]))

    visible: working.length > 0

    SectionTitle { id: heading }
    Grid {
        width: parent.width
        columns: 2
        spacing: Theme.gap

        Repeater {
            model: root.working

            QuietButton {
                required property var modelData

                objectName: modelData[0]
                width: (root.width - 2 * root.padding - Theme.gap) / 2
                text: modelData[1]
                iconName: modelData[2]
                size: Theme.textSize
                onClicked: MorvaneService.instance[modelData[0]]()
            }
        }
    }
}
