import QtQuick
import Dravelin.Rooms
import Dravelin.Ui

PopupDialog {
    resources: PanelTalkTime {
        id: panel
        fields: [introduction.field, challenge.field, turn.field, defence.field, lastWords.field, chaos.field, derazNight.field, cityNight.field]
    }
    title: "زمان‌های صحبت"
    message: panel.obstacle || (panel.isConfigured ? "هر زمان به ثانیه" : "هر زمان به ثانیه، از 20 تا 300")
    buttons: MainButton { objectName: "applyTimes"; text: "اعمال"; onClicked: panel.SetTalkTime() }
    closeText: "انصراف"

    component Clock: Column {
        property alias title: caption.text
        property alias name: input.objectName
        readonly property alias field: input

        width: (clocks.width - clocks.spacing) / 2
        spacing: Theme.step / 2

        PlainLabel { id: caption; width: parent.width; size: Theme.remarkSize; quiet: true }
        InputField {
            id: input
            width: parent.width
            iconName: "timer"
            leftToRight: true
            maximumLength: panel.isConfigured ? 16 : 9
            inputMethodHints: panel.isConfigured ? Qt.ImhFormattedNumbersOnly : Qt.ImhDigitsOnly
            onAccepted: panel.SetTalkTime()
        }
    }

    Grid {
        id: clocks
        width: parent.width
        columns: 2
        spacing: Theme.gap

        Clock { id: introduction; name: "timeMoarefe"; title: panel.captions[0] }
        Clock { id: challenge; name: "timeChalenge"; title: panel.captions[1] }
        Clock { id: turn; name: "timeTurnNormal"; title: panel.captions[2] }
        Clock { id: defence; name: "timeDefaiie"; title: panel.captions[3] }
        Clock { id: lastWords; name: "timeKalamAkhar"; title: panel.captions[4] }
        Clock { id: chaos; name: "timeChaous"; title: panel.captions[5] }
        Clock { id: derazNight; name: "timeNightDeraz"; title: panel.captions[6] }
        Clock { id: cityNight; name: "timeNightCity"; title: panel.captions[7] }
    }
    EvenRow {
        width: parent.width
        spacing: 0

        LinkButton { objectName: "saveTimes"; text: "ذخیره"; iconName: "save"; onClicked: panel.SaveTalkTime() }
        LinkButton { objectName: "loadTimes"; text: "بازیابی"; iconName: "folder_open"; onClicked: panel.LoadTalkTime() }
        LinkButton { objectName: "resetTimes"; text: "پیش‌فرض"; iconName: "restore"; onClicked: panel.ResetTalkTime() }
    }
}
