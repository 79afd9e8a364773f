import QtQuick
import Dravelin.App
import Dravelin.Ui

Card {
    width: parent ? parent.width : 0
    height: 16 * Theme.step
    border.color: claim.visible ? Theme.faded(Theme.accent, 0.6) : Theme.raised

    AchivementUI { id: reward; txtName: name; txtCounts: counts; txtAward: award; btnGetAward: claim; slider: progress; imgUsed: taken }
    Column {
        anchors { left: parent.left; right: prize.left; margins: 3 * Theme.step; verticalCenter: parent.verticalCenter }
        spacing: Theme.gap

        Item {
            width: parent.width
            height: name.height

            PlainLabel { id: name; anchors { left: parent.left; right: counts.left; rightMargin: Theme.step } bold: true }
            PlainLabel { id: counts; anchors { right: parent.right; verticalCenter: parent.verticalCenter } size: Theme.remarkSize; quiet: true }
        }
        ProgressLine { id: progress; width: parent.width; tint: taken.visible ? Theme.success : claim.visible ? Theme.accent : Theme.gem }
    }
    Item {
        id: prize
        anchors { right: parent.right; rightMargin: Theme.gap }
        width: 25 * Theme.step
        height: parent.height

        CurrencyChip { id: award; anchors.centerIn: parent; visible: !claim.visible && !taken.visible }
        MainButton {
            id: claim
            objectName: "claim"
            anchors.centerIn: parent
            width: parent.width
            text: "دریافت " + award.text
            iconName: "diamond"
            size: Theme.textSize
            onClicked: reward.GetAward()
        }
        Remark { id: taken; anchors.centerIn: parent; iconName: "check_circle"; text: "دریافت شد"; tint: Theme.success }
    }
}
