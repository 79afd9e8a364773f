import QtQuick
import Dravelin.Engine
import Dravelin.Guide
import Dravelin.Ui

// One scenario: its picture over its name, its maker and how much it is played.
SocialRowButton {
    id: root

    required property var record

    component Seal: Rectangle {
        property alias iconName: words.iconName
        property alias text: words.text
        property alias tint: words.tint

        width: words.width + 2 * Theme.step
        height: words.height + Theme.step
        radius: height / 2
        color: Theme.faded(Theme.page, 0.8)

        Remark { id: words; anchors.centerIn: parent }
    }

    subject: record.scenarioId
    scale: down ? 0.97 : 1

    background: Card {}

    GuidePicture {
        id: picture
        anchors { left: parent.left; right: parent.right; top: parent.top; margins: 2 * Theme.line }
        height: Math.round(0.72 * width)
        fillMode: Picture.Crop
        record: root.record

        RoundedCorners {}
    }
    Seal {
        readonly property int status: root.record.approvalStatus

        anchors { left: picture.left; top: picture.top; margins: Theme.step }
        iconName: status === 2 ? "verified" : status === 1 ? "science" : "hourglass_empty"
        text: status === 2 ? "تایید کامل" : status === 1 ? "تایید آزمایشی" : "در انتظار تایید"
        tint: status === 2 ? Theme.success : status === 1 ? Theme.accent : Theme.quietText
    }
    Seal {
        anchors { right: picture.right; top: picture.top; margins: Theme.step }
        visible: root.record.isOfficial
        iconName: "stars"
        text: "رسمی"
        tint: Theme.text
    }
    Column {
        anchors { left: parent.left; right: parent.right; top: picture.bottom; margins: Theme.gap; topMargin: Theme.step }

        PlainLabel { width: parent.width; text: root.record.title; bold: true }
        RichLabel { width: parent.width; source: GuideWords.creatorOf(root.record); size: Theme.remarkSize; quiet: true }
        Row {
            anchors.left: parent.left
            topPadding: Theme.step / 2
            spacing: Theme.gap

            Remark { iconName: "sports_esports"; text: GuideWords.grouped(root.record.playCount) }
            Remark { iconName: "trending_up"; text: GuideWords.grouped(root.record.trendScore) }
            Remark { iconName: "visibility"; text: GuideWords.grouped(root.record.viewCount) }
        }
    }
}
