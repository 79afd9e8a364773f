import QtQuick
import Dravelin.Engine
import Dravelin.Media
import Dravelin.Ui

// A prize and who gets it. `record` is a `CompetitionAwardRow`.
Card {
    id: root

    required property var record

    objectName: "award" + record.rank
    width: ListView.view ? ListView.view.width : 0
    height: 16 * Theme.step
    raised: record.isGranted

    PlainLabel {
        id: rank
        anchors { left: parent.left; verticalCenter: parent.verticalCenter }
        width: 8 * Theme.step
        text: root.record.rank
        size: Theme.headingSize
        bold: true
        centered: true
        color: root.record.rank === 1 ? Theme.cup : Theme.quietText
    }
    DeliveredPicture {
        id: picture
        anchors { left: rank.right; verticalCenter: parent.verticalCenter }
        width: root.record.picture ? 12 * Theme.step : 0
        height: 12 * Theme.step
        key: root.record.picture
        fillMode: Picture.Fit
        tellsFailures: false
    }
    Column {
        anchors {
            left: picture.right; right: gems.left; leftMargin: picture.width > 0 ? Theme.gap : 0
            rightMargin: Theme.gap; verticalCenter: parent.verticalCenter
        }

        PlainLabel { width: parent.width; text: root.record.name; bold: true }
        PlainLabel { width: parent.width; text: root.record.title; quiet: true }
        Remark {
            anchors.left: parent.left
            iconName: root.record.isGranted ? "check" : "schedule"
            text: root.record.isGranted ? "اعطا شد" : "در انتظار اعطا"
            tint: root.record.isGranted ? Theme.success : Theme.quietText
        }
    }
    PlainLabel {
        id: gems
        anchors { right: parent.right; rightMargin: Theme.gap; verticalCenter: parent.verticalCenter }
        text: root.record.diamonds + " الماس"
        bold: true
        color: Theme.gem
    }
}
