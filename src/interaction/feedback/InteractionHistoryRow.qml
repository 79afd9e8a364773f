import QtQuick
import Dravelin.Interaction
import Dravelin.Ui

// One line of a history, drawn by its category. A "day" is the heading of those below it.
Item {
    id: root

    property string category
    property alias header: title.text
    property alias body: words.text
    // Whether only this player knows it; null says neither.
    property var privateEntry: null
    property alias imageLayers: picture.layers
    readonly property bool isHeading: category === "day"
    readonly property color tint: category === "information" ? Theme.gem
                                : category === "action" ? Theme.accent
                                : category === "inquiry" ? Theme.independent : Theme.success

    width: parent?.width ?? 0
    height: isHeading ? lines.height + Theme.gap : Math.max(lines.height, badge.height) + 3 * Theme.step

    Card { anchors.fill: parent; visible: !root.isHeading }
    IconBadge {
        id: badge
        anchors { left: parent.left; leftMargin: Theme.gap }
        y: 1.5 * Theme.step
        visible: !root.isHeading
        size: 5 * Theme.step
        name: root.category === "information" ? "info"
            : root.category === "action" ? "touch_app"
            : root.category === "inquiry" ? "policy" : "campaign"
        color: root.tint
    }
    Column {
        id: lines
        anchors {
            left: root.isHeading ? parent.left : badge.right
            right: parent.right
            leftMargin: root.isHeading ? 0 : Theme.gap
            rightMargin: root.isHeading ? 0 : Theme.gap
            verticalCenter: parent.verticalCenter
        }
        spacing: Theme.step / 2

        PlainLabel {
            id: title
            anchors.left: parent.left
            width: parent.width - (scope.visible ? scope.width + Theme.gap : 0)
            visible: text !== ""
            size: root.isHeading ? Theme.headingSize : Theme.remarkSize
            bold: true
            color: root.isHeading ? Theme.accent : root.tint
            wrapMode: Text.Wrap
            maximumLineCount: 4
        }
        Paragraph { id: words; width: parent.width; visible: text.trim() !== "" }
        RecordedImage { id: picture; anchors.left: parent.left; width: 24 * Theme.step; height: width }
    }
    Remark {
        id: scope
        anchors { right: parent.right; top: lines.top; rightMargin: Theme.gap }
        visible: root.privateEntry !== null
        iconName: root.privateEntry ? "lock" : "public"
        text: root.privateEntry ? "اطلاعات من" : "عمومی"
    }
}
