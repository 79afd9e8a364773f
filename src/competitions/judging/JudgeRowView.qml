import QtQuick
import QtQuick.Templates as T
import Dravelin.Media
import Dravelin.Ui

// A candidate with the judge's rating. `record` is a `JudgeRow`.
Card {
    id: root

    required property var record
    property bool canRate: false
    readonly property bool isKnown: record.name !== ""
    readonly property bool isRated: record.rating > 0

    signal rated(int value)
    signal cleared

    objectName: "judge" + record.userId
    width: ListView.view ? ListView.view.width : 0
    height: 2 * Theme.touch + Theme.gap
    raised: isRated

    Item {
        id: player
        anchors { left: parent.left; right: parent.right; top: parent.top; leftMargin: Theme.gap; topMargin: Theme.step }
        height: Theme.touch

        DeliveredPicture {
            id: picture
            anchors { left: parent.left; verticalCenter: parent.verticalCenter }
            width: 9 * Theme.step
            height: width
            key: root.record.picture
            fallback: Placeholders.avatar
            tellsFailures: false
        }
        Column {
            anchors { left: picture.right; right: rating.left; leftMargin: Theme.gap; rightMargin: Theme.gap; verticalCenter: parent.verticalCenter }

            PlainLabel { width: parent.width; text: root.isKnown ? root.record.name : "در حال دریافت نام…"; bold: root.isKnown; quiet: !root.isKnown }
            PlainLabel { width: parent.width; text: "امتیاز بازی: \u200E" + root.record.gameScore; size: Theme.remarkSize; quiet: true }
        }
        PlainLabel {
            id: rating
            anchors { right: clear.left; verticalCenter: parent.verticalCenter }
            text: root.isRated ? root.record.rating : "بدون امتیاز"
            size: root.isRated ? Theme.headingSize : Theme.remarkSize
            bold: root.isRated
            quiet: !root.isRated
        }
        IconButton {
            id: clear
            objectName: "clearRating" + root.record.userId
            anchors.right: parent.right
            iconName: "close"
            enabled: slider.enabled && root.isRated
            onClicked: root.cleared()
        }
    }
    ValueSlider {
        id: slider
        objectName: "rate" + root.record.userId
        anchors { left: parent.left; right: parent.right; top: player.bottom; leftMargin: Theme.gap; rightMargin: Theme.gap }
        enabled: root.isKnown && root.canRate
        from: 1
        to: 10
        stepSize: 1
        snapMode: T.Slider.SnapAlways
        onMoved: root.rated(value)
        Keys.onReturnPressed: root.rated(value)

        Binding on value { value: root.record.rating || 1 }
    }
}
