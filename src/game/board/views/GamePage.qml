import QtQuick
import Dravelin.Engine
import Dravelin.Game
import Dravelin.Shell
import Dravelin.Table
import Dravelin.Ui

// The classic game, from the role reveal to the awards. It stays in the main scene, and shows its page during a game.
Item {
    readonly property alias tools: dock.tools

    anchors.fill: parent

    GamePlayManager {
        id: board
        parentAction: dock.tray
        parentActionDay: dock.dayTray
        parentPanelConfirm: confirmRows
        parentLoopBack: echoes
        templateAbility: AbilityToken {}
        templateVote: VoteToken {}
        panelConfirmInstance: ConfirmRow {}
        panels: prompts.controller
        swipeUI: swipePad
        txtMessage: line
        txtTimerGame: header.timer
        txtTimerDetailGame: header.caption
        imageTimeRemaining: header.clock
        txtNumberDayGame: header.day
        btnExitGame: dock.exitButton
        locationSpeakGame: table.speakingSpot
        clearing: table.clearing
        isSpotTaken: sight.hasPanel || confirmRows.children.length > 0
    }
    GameSession {
        id: session
        board: board
        table: table.seats
        roleReveal: reveal.controller
        roleCard: header.roleCard
        panelGame: page
        imgRole: header.rolePicture
        panelReconnecting: reconnecting
        placeInteraction: interaction
    }
    References {
        target: UIManager.instance

        property Item panelGame: page
        property Item panelRoleView: reveal
    }

    Item {
        id: page

        // What is told over the table would lie behind a panel. As long as one is open, the dock shows it.
        readonly property var told: [line.source, ...message.told, ...(interaction.children[0]?.told ?? [])]

        anchors.fill: parent
        visible: false
        onVisibleChanged: if (!visible) emojis.visible = false

        TableSight { id: sight; tray: dock.tray; spot: table.speakingSpot; onNeeded: help.visible = emojis.visible = false }
        ActionEchoes { id: echoes; rows: echoList.rows }
        InputBlocker {}
        TableView {
            id: table
            anchors.fill: parent
            game: true
            topInset: header.height + Theme.gap
            bottomInset: dock.height

            Spotlight { anchors.centerIn: parent; width: 1.5 * table.seatSize; seat: board.speaker }
        }
        Item {
            id: middle

            // The height that the message, the narrator's line and the echoes share.
            readonly property real room: (swipePad.visible ? swipePad.y : height) + Theme.margin

            x: table.middle.x
            y: table.middle.y
            width: table.middle.width
            height: table.middle.height

            Column {
                anchors { horizontalCenter: parent.horizontalCenter; top: parent.top; topMargin: -Theme.margin }
                width: confirmRows.width
                spacing: Theme.step

                MessagePanel {
                    id: message
                    mostHeight: (line.source ? 0.45 : 0.7) * middle.room
                    opacity: sight.hasPanel ? 0 : 1
                    enabled: !sight.hasPanel
                }
                Item {
                    anchors.horizontalCenter: parent.horizontalCenter
                    width: Math.min(middle.width, parent.width)
                    height: lineView.height + Theme.margin
                    visible: line.source !== ""
                    opacity: sight.hasPanel ? 0 : 1

                    Card { anchors.fill: parent; color: Theme.faded(Theme.page, 0.82); border.width: 0 }
                    ScrollArea {
                        id: lineView
                        objectName: "narratorLine"
                        anchors { left: parent.left; right: parent.right; margins: Theme.gap; verticalCenter: parent.verticalCenter }
                        height: Math.min(contentHeight, (message.visible ? 0.24 : 0.5) * middle.room - Theme.margin)
                        contentHeight: line.height

                        RichLabel {
                            id: line
                            width: parent.width
                            isSentence: true
                            bold: true
                            centered: true
                            wrapMode: Text.Wrap
                            onSourceChanged: lineView.contentY = 0
                        }
                        MoreBelow { view: lineView }
                    }
                }
                FollowingList {
                    id: echoList
                    objectName: "echoes"
                    width: parent.width
                    mostHeight: (message.visible || line.source ? 0.24 : 0.33) * middle.room
                    spacing: Theme.step
                    rowTemplate: ActionEcho { onClosed: echoes.Close(parent.index) }
                }
            }
            // What the room blocks for a while leaves the pad's own state alone.
            Item {
                anchors.fill: parent
                visible: !board.hasNoReactions

                SwipePad {
                    id: swipePad
                    anchors { bottom: parent.bottom; horizontalCenter: parent.horizontalCenter }
                    visible: false
                    // At night nobody may give a sign.
                    onVisibleChanged: if (!visible) emojis.visible = false
                }
            }
            Column {
                id: confirmRows
                anchors { bottom: parent.bottom; bottomMargin: swipePad.visible ? swipePad.height : 0; horizontalCenter: parent.horizontalCenter }
                width: table.clearing.width
                spacing: Theme.step
            }
        }
        BoardHeader {
            id: header
            width: parent.width
            board: board
            isPlayer: session.isPlayer
            onRoleClicked: help.open()
        }
        BoardDock {
            id: dock
            anchors.bottom: parent.bottom
            width: parent.width
            board: board
            session: session
            awaitsConfirmation: confirmRows.children.length > 0
            isAccused: header.isAccused
            told: sight.hasPanel ? page.told.filter(words => words).join(" \u200F— ") : ""
        }
        Item { id: interaction; anchors.fill: parent }
        EmojiSheet { id: emojis; game: true }
        RoleHelp { id: help }
        Prompts { id: prompts; anchors.fill: parent; panelMessage: message.controller }
        RoleReveal { id: reveal; anchors.fill: parent }
        ReconnectNotice {
            id: reconnecting
            isSilent: session.isSilent
            anchors { left: parent.left; leftMargin: Theme.gap; top: header.bottom; topMargin: Theme.step }
        }
    }
}
