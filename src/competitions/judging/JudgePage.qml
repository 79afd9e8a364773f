import QtQuick
import Dravelin.Competitions
import Dravelin.Ui

// The sheet of one judge: a minute to rate the players that are tied for a prize.
TitledPage {
    visible: false
    resources: JudgePanel { id: panel }
    title: "داوری رقابت"
    onBack: panel.Close()
    actions: IconButton { objectName: "refreshJudging"; iconName: "refresh"; filled: true; enabled: !panel.busy; onClicked: panel.Refresh() }

    Column {
        id: head
        width: parent.width
        spacing: Theme.step

        PlainLabel {
            width: parent.width
            text: "زمان باقی‌مانده: " + panel.remaining + " ثانیه"
            size: Theme.headingSize
            bold: true
            color: panel.remaining > 10 ? Theme.accent : Theme.danger
        }
        ProgressLine { width: parent.width; to: 60; value: panel.remaining; tint: panel.remaining > 10 ? Theme.accent : Theme.danger }
        Paragraph { width: parent.width; text: panel.status; size: Theme.remarkSize }
    }
    ScrollList {
        objectName: "judgeRows"
        anchors { left: parent.left; right: parent.right; top: head.bottom; bottom: foot.top; topMargin: Theme.gap; bottomMargin: Theme.gap }
        spacing: Theme.step
        model: panel.rows
        delegate: JudgeRowView {
            canRate: panel.canRate
            onRated: value => panel.Rate(record.userId, value)
            onCleared: panel.Clear(record.userId)
        }
    }
    Column {
        id: foot
        anchors.bottom: parent.bottom
        width: parent.width
        spacing: Theme.gap

        Paragraph {
            width: parent.width
            text: "امتیازها فقط ترتیب جوایزِ افراد هم‌امتیاز را مشخص می‌کنند. اسلایدر دست‌نخورده رأی نیست؛ برگهٔ ناقص هم قابل ثبت است."
            size: Theme.remarkSize
            quiet: true
        }
        MainButton {
            objectName: "finalizeJudging"
            width: parent.width
            text: panel.isFinal ? "برگه نهایی شده" : "ثبت نهایی برگه"
            iconName: panel.isFinal ? "check" : "gavel"
            enabled: panel.canFinalize
            onClicked: panel.Finalize()
        }
    }
}
