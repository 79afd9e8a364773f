import QtQuick
import Dravelin.Interaction
import Dravelin.Ui

// One of several answers, with a picture if it has an `imageId`. A click only tells; whoever holds the choice binds
// `selected`.
ButtonBase {
    id: root

    property int imageId: -1
    property bool selected: false
    property real leastHeight: Theme.touch

    implicitHeight: Math.max(leastHeight, implicitContentHeight + 2 * verticalPadding)
    ink: selected ? Theme.accentText : Theme.text
    size: Theme.textSize
    padding: Theme.gap
    horizontalPadding: padding

    background: Rectangle {
        radius: Theme.radius
        color: root.selected ? Theme.accent : root.down ? Theme.outline : root.hovered ? Qt.lighter(Theme.raised, 1.15) : Theme.raised
        border.color: root.selected ? Theme.accent : Theme.outline
        border.width: Theme.line

        Behavior on color { ColorAnimation { duration: Theme.quick } }
    }
    contentItem: Item {
        implicitWidth: picture.room + caption.implicitWidth
        implicitHeight: Math.max(picture.height, caption.contentHeight)

        AbilityPicture {
            id: picture

            readonly property real room: hasImage ? width + Theme.gap : 0

            anchors { left: parent.left; verticalCenter: parent.verticalCenter }
            width: 8 * Theme.step
            height: hasImage ? width : 0
            imageId: root.imageId
        }
        PlainLabel {
            id: caption
            anchors {
                left: parent.left; leftMargin: picture.room
                right: parent.right
                verticalCenter: parent.verticalCenter
            }
            text: root.text
            size: root.size
            bold: true
            centered: !picture.hasImage
            color: root.ink
            wrapMode: Text.Wrap
            maximumLineCount: 6
        }
    }
}
