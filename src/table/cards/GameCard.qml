import QtQuick
import Dravelin.Media
import Dravelin.Table
import Dravelin.Ui

// The card of one seat. Short-lived reactions and lasting badges each have a place on the side that faces the room's middle.
Item {
    id: root

    readonly property int row: !card.isLargeMode ? card.group
                             : card.seat === TableMetrics.firstModerator ? TableMetrics.TopEnd : TableMetrics.BottomEnd
    readonly property bool atAnEnd: row === TableMetrics.TopEnd || row === TableMetrics.BottomEnd
    readonly property int inwards: card.isLeft !== atAnEnd ? 1 : -1
    readonly property point reactionPlace: markerPlace(-1)
    readonly property point badgePlace: markerPlace(1)

    function markerPlace(slot: int): point {
        const reach = TableMetrics.avatar / 2 + (atAnEnd ? Theme.gap : 3 * Theme.step)
        return Qt.point(width / 2 + inwards * reach, TableMetrics.avatarY - Theme.step + slot * TableMetrics.marker / 2)
    }

    width: TableMetrics.seat
    height: width

    GameItem {
        id: card
        txtDisplayname: name
        txtDisplaynameTop: upperName
        txtPlayerNameCenter: moderatorName
        roomAppearance: avatar.appearance
        handleCenterAvatar: face
        imgChair: chair
        imgSpeak: speaking
        imgMicrophone: microphone
        imgHand: hand
        tag_Img: tag
        txtTagTmp: tag.label
        color1: Theme.gem
        color2: Theme.success
        color3: Theme.independent
        color4: Theme.accent
        color5: Theme.danger
        actLike: like
        actDisLike: dislike
        actVote: vote
        actSupport: support
        actHate: hate
        actChalenge: challenge
        imageGetChalesh: granted
        actVoteCount: voteCount
        voteOpenColour: Theme.gem
        voteConfirmedColour: Theme.accent
        voteForDeadColour: Theme.danger
        panelDangVote: extraVotes
        txtDangVote: extraVotes
        actEmoji: emoji
        deliveredEmojiPlayer: emojiPlayer
        actRole: role
        imgRole: rolePicture
        txtRole: roleName
        deliveredRoles: roleImages
        actInternetState: offline
        btnHate: hateButton
        btnSupport: supportButton
    }
    RoomEmojiPlayer { id: emojiPlayer }
    RoomRoleImages { id: roleImages; owner: card; left: rolePicture.roleView }

    ChairPicture { id: chair; row: root.row; visible: false }
    MouseArea {
        id: tap
        anchors.fill: parent
        onClicked: card.showUserProperties()
        onPressAndHold: card.ShowTools()
    }

    Item {
        id: face
        x: (root.width - width) / 2
        y: TableMetrics.avatarY - height / 2
        width: TableMetrics.avatar
        height: width
        scale: tap.pressed ? 0.94 : 1

        Rectangle {
            anchors { fill: parent; margins: -1.75 * Theme.step }
            visible: speaking.visible
            radius: width / 2
            color: Theme.faded(Theme.success, 0.45)
            border.color: Theme.success
            border.width: 2 * Theme.line
        }
        CardAvatar { id: avatar; anchors { fill: parent; margins: -parent.width / 8 } opacity: role.isKnown ? 0 : card.dye ? 0.75 : 1 }
        Rectangle {
            id: offline
            anchors.fill: parent
            visible: false
            radius: width / 2
            color: Theme.scrim

            Icon { anchors.centerIn: parent; name: "signal_wifi_off"; color: Theme.danger }
        }
    }

    NamePlate {
        id: name
        anchors.horizontalCenter: parent.horizontalCenter
        y: face.y + face.height
        ink: card.dye ? Theme.quietText : card.isMine ? Theme.accent : Theme.text
        border.color: card.dye ? Theme.danger : card.isMine ? Theme.accent : Theme.outline
    }
    NamePlate {
        id: moderatorName
        anchors.horizontalCenter: parent.horizontalCenter
        y: name.y
        visible: false
        ink: name.ink
        color: Theme.raised
        border.color: Theme.independent
    }
    NamePlate {
        id: upperName
        anchors { horizontalCenter: parent.horizontalCenter; bottom: face.top }
        visible: false
        ink: name.ink
    }
    CardTag {
        id: tag
        anchors.horizontalCenter: parent.horizontalCenter
        y: upperName.visible ? name.y : face.y - height + Theme.step
        opacity: role.isKnown ? 0 : 1
    }

    CardMarker {
        id: speaking
        middle: Qt.point(root.width / 2 - root.inwards * TableMetrics.avatar / 2, face.y + face.height - width / 2)
        width: 4 * Theme.step
        color: Theme.success
        iconName: microphone.hasImage ? "" : "mic"

        DeliveredPicture { id: microphone; anchors.fill: parent; tellsFailures: false }
    }
    MicrophoneMark { owner: card; x: speaking.x; y: speaking.y; opacity: role.isKnown ? 0 : 1 }
    Item {
        id: role

        // Then the avatar and its marks are not seen, as they would stick out at the sides of the card.
        readonly property bool isKnown: visible && roleName.text !== ""

        anchors.fill: parent
        visible: false

        RolePicture {
            id: rolePicture
            anchors { horizontalCenter: parent.horizontalCenter; bottom: parent.top; bottomMargin: -name.y }
            width: 0.75 * height
            height: TableMetrics.avatar + Theme.gap
            title: roleName
        }
        Rectangle {
            anchors.fill: roleName
            visible: role.isKnown
            radius: Theme.step
            color: Theme.page
        }
        PlainLabel {
            id: roleName
            anchors { horizontalCenter: parent.horizontalCenter; bottom: rolePicture.bottom }
            width: Math.min(root.width, implicitWidth + 1)
            height: tag.height
            leftPadding: Theme.step
            rightPadding: Theme.step
            size: TableMetrics.tagSize
            bold: true
            centered: true
            color: Theme.accent
        }
    }

    CardMarker { id: like; middle: root.reactionPlace; color: Theme.success; iconName: "thumb_up" }
    CardMarker { id: dislike; middle: root.reactionPlace; color: Theme.danger; iconName: "thumb_down" }
    CardMarker { id: support; middle: root.reactionPlace; color: Theme.gem; iconName: "favorite" }
    CardMarker { id: hate; middle: root.reactionPlace; color: Theme.danger; iconName: "gps_fixed" }
    CardMarker {
        id: vote
        middle: root.reactionPlace
        color: hand.hasImage ? Theme.raised : Theme.accent
        iconName: hand.hasImage ? "" : "pan_tool"

        DeliveredPicture { id: hand; anchors.fill: parent; tellsFailures: false }
    }

    // All seats may show a count at once, so it keeps to its own card.
    CardMarker {
        id: voteCount

        readonly property int inwards: TableMetrics.towardsTable(root.row).x || (card.isLeft ? -1 : 1)

        middle: Qt.point((root.width + inwards * TableMetrics.avatar) / 2, TableMetrics.avatarY + Theme.step)
        width: 5.5 * Theme.step
    }
    // Names another seat, so it must not look like the number of this one.
    CardMarker {
        id: extraVotes
        middle: Qt.point((root.width - root.inwards * TableMetrics.avatar) / 2, face.y)
        width: 8 * Theme.step
        height: 4.5 * Theme.step
        color: Theme.danger
        iconName: "gps_fixed"
    }
    CardButton {
        id: challenge
        middle: root.badgePlace
        color: Theme.independent
        iconName: "flash_on"
        onClicked: card.moveChalangeToMe()

        CardMarker {
            id: granted
            middle: Qt.point(challenge.width - Theme.step, Theme.step)
            width: TableMetrics.plate
            color: Theme.success
            iconName: "check"
        }
    }
    CardButton { id: hateButton; middle: root.badgePlace; color: Theme.raised; ink: Theme.danger; iconName: "gps_fixed"; onClicked: card.SendHate() }
    CardButton { id: supportButton; middle: root.badgePlace; color: Theme.raised; ink: Theme.gem; iconName: "favorite"; onClicked: card.SendSupport() }

    Item { id: emoji; anchors { fill: face; margins: -Theme.gap } }
}
