import QtQuick
import Dravelin.Media
import Dravelin.Table
import Dravelin.Ui

// The room with its table, chairs and cards, as the lobby page and the game page show it. It fills its page; the seats
// keep clear of the insets, and its children stand in the free middle of the table. Further seats lie below the
// table, which then scrolls.
Item {
    id: root

    default property alias content: tableTop.data
    property bool game: false
    property real topInset: 0
    property real bottomInset: 0
    readonly property alias seats: places
    readonly property alias speakingSpot: spot
    readonly property rect middle: Qt.rect(tableTop.x, tableTop.y, tableTop.width, tableTop.height)
    // The place between the seats, into which no face, name or number reaches.
    readonly property rect clearing: Qt.rect(sideInset + seatSize / 2, topInset + seatSize,
                                             width - 2 * sideInset - seatSize, ringHeight - 2 * seatSize)

    readonly property real ringHeight: height - topInset - bottomInset
    // How many seats' heights the two ends of the table take from its sides.
    readonly property real endShare: 1.9
    readonly property real seatScale: Math.max(0.5, Math.min(1.15, ringHeight / (leftSide.count + endShare) / TableMetrics.seat))
    readonly property real seatSize: TableMetrics.seat * seatScale
    readonly property real sideInset: 15.5 * Theme.step

    function followChairs() {
        DynamicRoomManager.instance?.RepositionTemplateLocations()
    }

    onWidthChanged: Qt.callLater(followChairs)
    onTopInsetChanged: Qt.callLater(followChairs)
    onRingHeightChanged: Qt.callLater(followChairs)

    TemplatePositions {
        id: places
        game: root.game
        anchorHolder: cards
        rows: [leftSide, bottomEnd, rightSide, topEnd, group]
        imgDay: day
        imgNight: night
        speakingSpot: spot
        templateChair: TableChair {}
        templateAnchor: Item {
            property int seat
            // The layout moves the anchors of seats that have a chair; these are the places of those that have none.
            readonly property bool outside: seat >= TableMetrics.firstFurther
            readonly property point inGroup: TableMetrics.groupPlace(seat - TableMetrics.firstFurther, group.width)

            objectName: "Profile" + seat
            width: TableMetrics.seat
            height: width
            scale: outside ? 1 : root.seatScale
            Component.onCompleted: if (seat >= TableMetrics.firstModerator) {
                x = Qt.binding(() => (outside ? group.x + inGroup.x : root.width / 2) - width / 2)
                y = Qt.binding(() => (outside ? group.y + inGroup.y
                                    : seat === TableMetrics.firstModerator ? topEnd.y : bottomEnd.y) - height / 2)
            }
        }
    }

    Rectangle { anchors.fill: parent; color: Theme.page }
    ScrollArea {
        id: scroll
        anchors.fill: parent
        interactive: group.count > 0
        contentHeight: interactive ? group.y + group.height + root.bottomInset : height
        onInteractiveChanged: contentY = 0

        RoomBackgroundPicture { id: day; width: root.width; height: root.height; visible: night.opacity < 1 }
        RoomBackgroundPicture {
            id: night
            anchors.fill: day
            visible: opacity > 0
            opacity: places.night ? 1 : 0

            Behavior on opacity { NumberAnimation { duration: 2 * Theme.calm; easing.type: Theme.easing } }
        }
        Item {
            id: tableTop
            x: root.clearing.x + 3 * Theme.step
            y: root.clearing.y + TableMetrics.marker
            width: root.width - 2 * x
            height: root.clearing.height - 2 * TableMetrics.marker

            Item { id: spot; anchors.centerIn: parent }
        }

        SeatLine {
            id: leftSide
            row: TableMetrics.LeftSide
            seatScale: root.seatScale
            x: root.sideInset
            y: root.topInset + (root.ringHeight - height) / 2
            height: root.ringHeight - root.endShare * root.seatSize
        }
        SeatLine {
            id: rightSide
            row: TableMetrics.RightSide
            seatScale: root.seatScale
            x: root.width - root.sideInset
            y: leftSide.y
            height: leftSide.height
        }
        SeatLine {
            id: topEnd
            row: TableMetrics.TopEnd
            seatScale: root.seatScale
            x: (root.width - width) / 2
            y: root.topInset + root.seatSize / 2
            width: 2 * root.seatSize
        }
        SeatLine {
            id: bottomEnd
            row: TableMetrics.BottomEnd
            seatScale: root.seatScale
            x: topEnd.x
            y: root.topInset + root.ringHeight - root.seatSize / 2
            width: topEnd.width
        }
        SeatLine {
            id: group
            row: TableMetrics.Outside
            x: Theme.gap
            y: root.height + Theme.gap
            width: root.width - 2 * x
            height: Math.ceil(count / TableMetrics.groupColumns) * (TableMetrics.seat + Theme.gap)
        }
        Item { id: cards }
    }

    IconButton {
        objectName: "scrollHint"
        anchors { right: parent.right; bottom: parent.bottom; bottomMargin: root.bottomInset }
        visible: scroll.interactive && !scroll.atYEnd
        iconName: "keyboard_arrow_down"
        tint: Theme.accent
        filled: true
        onClicked: descent.start()
    }
    NumberAnimation {
        id: descent
        target: scroll
        property: "contentY"
        to: scroll.contentHeight - scroll.height
        duration: Theme.calm
        easing.type: Theme.easing
    }
}
