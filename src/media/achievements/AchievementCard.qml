import QtQuick
import Dravelin.Media
import Dravelin.Ui

// The picture of an achievement, what it is for and how far the player has come. What `trailing` holds stands at its end.
Card {
    property alias trailing: end.data
    readonly property alias icon: iconView
    readonly property alias titleLabel: title
    readonly property alias detailsLabel: details
    readonly property alias progressLine: progress
    readonly property alias doneMark: done

    height: 18 * Theme.step

    SpritePicture {
        id: picture
        anchors { left: parent.left; top: parent.top; bottom: parent.bottom; margins: Theme.gap }
        width: height
        opacity: done.visible ? 1 : Theme.disabledOpacity

        AchievementIconView { id: iconView; view: picture.view }
    }
    Column {
        anchors { left: picture.right; right: end.left; margins: 3 * Theme.step; verticalCenter: parent.verticalCenter }
        spacing: Theme.step

        PlainLabel { id: title; width: parent.width; bold: true }
        PlainLabel { id: details; width: parent.width; size: Theme.remarkSize; quiet: true }
        ProgressLine { id: progress; width: parent.width }
        Remark { id: done; anchors.left: parent.left; iconName: "check_circle"; text: "به دست آمد"; tint: Theme.success }
    }
    Row { id: end; anchors { right: parent.right; rightMargin: 3 * Theme.step; verticalCenter: parent.verticalCenter } }
}
