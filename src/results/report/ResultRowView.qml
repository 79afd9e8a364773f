import QtQuick
import Dravelin.Media
import Dravelin.Ui

// A row of results: its place, picture, words and number. `record` is a `ResultRow`.
PlainButton {
    id: root

    required property var record

    objectName: "result" + record.id
    width: ListView.view ? ListView.view.width : 0
    height: Theme.touch + Theme.step
    enabled: record.opens

    background: Card {
        raised: root.record.isOwn || root.down
        border.color: root.record.isOwn ? Theme.accent : Theme.raised
    }

    Component {
        id: scenario

        ScenarioPicture { scenario: root.record.scenario; RoundedCorners { ground: root.down ? Theme.raised : Theme.panel } }
    }
    Component {
        id: avatar

        DeliveredPicture { key: root.record.picture; fallback: Placeholders.avatar; tellsFailures: false }
    }
    Component {
        id: icon

        DeliveredPicture { key: root.record.picture; tellsFailures: false }
    }

    FittedLabel {
        id: rank
        anchors { left: parent.left; verticalCenter: parent.verticalCenter }
        width: text ? 8 * Theme.step : Theme.gap
        text: root.record.rank
        bold: true
        quiet: true
        centered: true
        leastSize: Theme.step
    }
    Loader {
        id: picture
        anchors { left: rank.right; verticalCenter: parent.verticalCenter }
        width: sourceComponent ? 9 * Theme.step : 0
        height: width
        sourceComponent: root.record.scenario >= 0 ? scenario : !root.record.picture ? null : root.record.rank ? avatar : icon
    }
    Column {
        anchors {
            left: picture.right; right: value.left; leftMargin: picture.width > 0 ? Theme.gap : 0
            rightMargin: Theme.gap; verticalCenter: parent.verticalCenter
        }

        PlainLabel { width: parent.width; text: root.record.title; bold: true }
        PlainLabel { width: parent.width; visible: text !== ""; text: root.record.detail; size: Theme.remarkSize; quiet: true }
    }
    PlainLabel {
        id: value

        readonly property bool isLong: text.length > 7

        anchors { right: arrow.visible ? arrow.left : parent.right; rightMargin: arrow.visible ? Theme.step : Theme.gap; verticalCenter: parent.verticalCenter }
        text: root.record.value
        size: isLong ? Theme.remarkSize : Theme.headingSize
        bold: !isLong
        quiet: isLong
        centered: true
        maximumLineCount: 2
    }
    Icon {
        id: arrow
        anchors { right: parent.right; rightMargin: Theme.gap; verticalCenter: parent.verticalCenter }
        visible: root.record.opens
        name: "chevron_left"
        color: Theme.quietText
    }
}
