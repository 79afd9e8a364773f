import QtQuick
import Dravelin.Ui

SegmentTrack {
    id: root

    property var titles: []
    property int currentIndex: 0
    // What the titles ask for together, if one of them asks for more than an even share.
    readonly property real need: {
        let sum = 0
        let longest = 0
        for (let i = 0; i < tabs.children.length; ++i) {
            sum += tabs.children[i].implicitWidth
            longest = Math.max(longest, tabs.children[i].implicitWidth)
        }
        return longest * titles.length > width ? sum : 0
    }

    signal activated(int index)

    implicitWidth: titles.length * 2 * Theme.touch

    Row {
        id: tabs

        Repeater {
            model: root.titles

            Segment {
                required property int index
                required property string modelData

                width: root.width * (root.need ? implicitWidth / root.need : 1 / root.titles.length)
                height: root.height
                text: modelData
                chosen: index === root.currentIndex
                onClicked: {
                    root.currentIndex = index
                    root.activated(index)
                }
            }
        }
    }
}
