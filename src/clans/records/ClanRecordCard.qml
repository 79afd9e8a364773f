import QtQuick
import Dravelin.Clans
import Dravelin.Engine
import Dravelin.Media
import Dravelin.Ui

// An achievement of the clan, or one of its special users.
SocialRowButton {
    id: root

    required property var record
    required property ClanRecordsPanel records
    readonly property bool isUser: record.userId > 0
    readonly property bool isClaimable: record.canClaim && records.mayClaim

    objectName: "record" + record.key
    subject: record.key
    enabled: (isUser || (isClaimable && !records.claiming)) && !records.pages.loading
    onClicked: records.RowClicked(record.key)

    background: Card { raised: root.down; border.color: root.isClaimable ? Theme.faded(Theme.accent, 0.6) : Theme.raised }

    DeliveredPicture {
        id: picture
        anchors { left: parent.left; right: parent.right; top: parent.top; margins: Theme.step }
        height: width * 1.2
        key: root.record.artwork
        fillMode: Picture.Fit
        tellsFailures: false
        opacity: root.isUser || root.record.isClaimed || root.isClaimable ? 1 : Theme.disabledOpacity
    }
    Column {
        anchors { left: parent.left; right: parent.right; top: picture.bottom; margins: Theme.step }
        spacing: Theme.step / 2

        PlainLabel { width: parent.width; visible: root.isUser; text: "کاربر ویژه"; size: Theme.remarkSize; quiet: true; centered: true }
        PlainLabel {
            width: parent.width; text: root.record.heading; textFormat: root.isUser ? Text.StyledText : Text.PlainText
            size: Theme.remarkSize; bold: true; centered: true
        }
        ProgressLine { width: parent.width; visible: !root.isUser && !root.record.isClaimed; value: root.record.progress }
        Paragraph {
            width: parent.width
            text: root.record.detail
            maximumLineCount: root.isClaimable ? 4 : 6
            elide: Text.ElideRight
            size: Theme.remarkSize
            centered: true
            color: !root.isUser ? Theme.quietText : [Theme.accent, Theme.success, Theme.danger][root.record.state]
        }
        CurrencyChip { anchors.horizontalCenter: parent.horizontalCenter; visible: root.record.diamonds !== ""; text: root.record.diamonds }
    }
    Card {
        anchors { left: parent.left; right: parent.right; bottom: parent.bottom; margins: Theme.step }
        height: Theme.touch - 2 * Theme.gap
        visible: root.isClaimable
        color: Theme.accent

        PlainLabel { anchors.centerIn: parent; text: "دریافت دستاورد"; size: Theme.remarkSize; bold: true; color: Theme.accentText }
    }
}
