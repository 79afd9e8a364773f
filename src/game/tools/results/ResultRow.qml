import QtQuick
import Dravelin.Game
import Dravelin.Media
import Dravelin.Table
import Dravelin.Ui

// What one member played, did and won.
Item {
    width: parent.width
    height: head.height + (words.height > 0 ? words.height + 1.5 * Theme.step : 0)

    GameResaultItem {
        id: row
        txtDisplayname: name
        txtDisplaynameTop: furtherName
        roomAppearance: avatar.appearance
        imgSpeak: speaking
        tag_Img: tag
        txtTagTmp: tag.label
        color1: Theme.gem
        color2: Theme.success
        color3: Theme.independent
        color4: Theme.accent
        color5: Theme.danger
        txtRoomId: seat
        txtCup: cups
        txtGem: gems
        txtRole: roleName
        deliveredRole: rolePicture.binding
        grid: deeds
        parentWorks: deeds
        templateWorks: ResultDeed { width: deeds.cellSize.width; height: deeds.cellSize.height }
        parentInteractionWorks: words
        templateInteractionWork: DeedWords {}
        colorDeraz: Theme.deraz
        colorCity: Theme.citizen
        colorOther: Theme.independent
    }

    Card {
        anchors.fill: parent
        raised: row.isMine || tap.pressed
        border.color: row.isMine ? Theme.accent : Theme.raised
    }
    PlainButton { id: tap; anchors.fill: parent; onClicked: row.ShowProperties() }

    Item {
        id: head
        width: parent.width
        height: Math.max(14 * Theme.step, deeds.height + Theme.gap)

        CardAvatar {
            id: avatar
            anchors { left: parent.left; leftMargin: Theme.step; verticalCenter: parent.verticalCenter }
            width: 12 * Theme.step
            height: width

            NumberDisc { id: seat; anchors { left: parent.left; bottom: parent.bottom } width: 4.5 * Theme.step; tint: Theme.text; scale: 0.85 }
            Rectangle {
                id: speaking
                anchors { right: parent.right; bottom: parent.bottom }
                width: 4 * Theme.step
                height: width
                visible: false
                radius: width / 2
                color: Theme.success

                Icon { anchors.centerIn: parent; name: "mic"; size: Theme.remarkSize; color: Theme.accentText }
            }
            MicrophoneMark { owner: row; anchors.fill: speaking }
        }
        Item { id: name; property string text }
        Item { id: furtherName; property string text }
        Column {
            anchors { left: avatar.right; right: deeds.left; margins: Theme.step; verticalCenter: parent.verticalCenter }
            clip: true

            CardTag { id: tag; anchors.left: parent.left; room: parent.width }
            RichLabel {
                width: parent.width
                height: 4.5 * Theme.step
                source: (name.text || furtherName.text).trim() || "بی‌نام"
                color: row.isMine ? Theme.accent : Theme.text
                bold: true
            }
            FittedLabel {
                id: roleName
                width: parent.width
                height: 4.5 * Theme.step
                color: Theme.quietText
                leastSize: TableMetrics.tagSize
            }
        }
        Grid {
            id: deeds

            property size cellSize

            anchors { right: winnings.left; rightMargin: Theme.gap; verticalCenter: parent.verticalCenter }
            columns: 3
        }
        Column {
            id: winnings
            anchors { right: rolePicture.left; rightMargin: Theme.step; verticalCenter: parent.verticalCenter }
            width: Math.max(13 * Theme.step, cups.implicitWidth, gems.implicitWidth)
            spacing: Theme.step / 2

            CurrencyChip { id: cups; width: parent.width; height: 5.5 * Theme.step; kind: CurrencyChip.Cup }
            CurrencyChip { id: gems; width: parent.width; height: cups.height; kind: CurrencyChip.Gem }
        }
        PublicRolePicture {
            id: rolePicture
            anchors { right: parent.right; rightMargin: Theme.step; verticalCenter: parent.verticalCenter }
            width: 0.75 * height
            height: avatar.height
        }
    }
    Flow {
        id: words
        anchors { left: parent.left; right: parent.right; top: head.bottom; leftMargin: Theme.gap; rightMargin: Theme.gap }
        spacing: Theme.step
    }
}
