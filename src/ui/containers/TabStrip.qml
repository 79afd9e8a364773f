import QtQuick
import Dravelin.Ui

SegmentTrack {
    id: root

    property var titles: []
    property int currentIndex: 0

    signal activated(int index)

    implicitWidth: titles.length * 2 * Theme.touch

    Row {
        Repeater {
            model: root.titles

            Segment {
                required property int index
                required property string modelData

                width: root.width / root.titles.length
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
