import QtQuick
import Dravelin.Media
import Dravelin.Ui

Card {
    width: parent ? parent.width : 0
    height: 18 * Theme.step

    AchievementItemUI { deliveredIcon: icon; txtTitle: title; txtDetails: details; sliderProgress: progress; toggleEnabled: done }
    SpritePicture {
        id: picture
        anchors { left: parent.left; top: parent.top; bottom: parent.bottom; margins: Theme.gap }
        width: height
        opacity: done.visible ? 1 : Theme.disabledOpacity

        AchievementIconView { id: icon; view: picture.view }
    }
    Column {
        anchors { left: picture.right; right: parent.right; margins: 3 * Theme.step; verticalCenter: parent.verticalCenter }
        spacing: Theme.step

        PlainLabel { id: title; width: parent.width; bold: true }
        PlainLabel { id: details; width: parent.width; size: Theme.remarkSize; quiet: true }
        ProgressLine { id: progress; width: parent.width }
        Remark { id: done; anchors.left: parent.left; iconName: "check_circle"; text: "به دست آمد"; tint: Theme.success }
    }
}
