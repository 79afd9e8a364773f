import QtQuick
import QtQuick.Layouts
import Dravelin.Table
import Dravelin.Talk
import Dravelin.Ui

// The player's voice, in one row of a room page. What is declared in it joins the row's end.
RowLayout {
    id: root

    // Stands in place of the microphone's state.
    property string text
    property bool records: true
    property alias quotaShown: quota.visible
    readonly property alias quota: quota
    readonly property alias textPlace: texts

    readonly property string trouble: ZVoip.instance.trouble
    readonly property bool isDown: trouble !== ""
    readonly property string stateText: {
        if (RoomListening.instance.isListening)
            return "در حال شنود اتاق"
        const right = MicrophoneRight.instance
        if (!right.hasSeat)
            return "برای صحبت کردن بنشینید"
        if (right.microphone === LobbyItem.Open)
            return "میکروفن باز است"
        if (ZVoip.instance.isOpening)
            return "میکروفن در حال باز شدن است"
        if (right.waitsForQuota)
            return "میکروفن تا پر شدن نوار قفل است"
        return right.microphone === LobbyItem.Closed ? "میکروفن بسته است" : "میکروفن قفل است"
    }

    objectName: "PanelMicCustom"
    height: Theme.touch
    spacing: 0

    MicrophoneButton { id: microphone }
    Column {
        id: texts
        Layout.fillWidth: true
        Layout.leftMargin: Theme.step
        Layout.rightMargin: Theme.step
        spacing: Theme.step

        Paragraph {
            width: parent.width
            text: root.trouble || root.text || root.stateText
            size: Theme.remarkSize
            maximumLineCount: 2
            color: root.isDown ? Theme.danger : microphone.isOpen && !root.text ? Theme.success : Theme.quietText
        }
        Row {
            visible: ReportRecorder.instance.isRecording
            spacing: Theme.step

            Icon { name: "fiber_manual_record"; size: Theme.textSize; color: Theme.danger }
            PlainLabel { text: "در حال ضبط"; size: Theme.remarkSize }
            PlainLabel { text: ReportRecorder.instance.remainSec; size: Theme.remarkSize; bold: true }
        }
        FillTrack { id: quota; width: parent.width; height: Theme.step; visible: false; tint: Theme.accent }
    }
    Row {
        Layout.preferredHeight: Theme.touch
        visible: RoomListening.instance.isListening

        // It lasts through the game, where no other button ends it.
        BarButton {
            objectName: "endListening"; width: 14 * Theme.step; text: "پایان شنود"; iconName: "close"
            onClicked: RoomListening.instance.ListenToRoom()
        }
    }
    IconButton {
        objectName: "btnSpeaker"
        filled: true
        iconName: root.isDown ? "volume_off" : ZVoip.instance.isSpeckerOn ? "volume_up" : "volume_down"
        tint: ZVoip.instance.isSpeckerOn ? Theme.text : Theme.quietText
        onClicked: ZVoip.instance.ChangeSpeaker()
    }
    IconButton {
        objectName: "record"
        visible: root.records || ReportRecorder.instance.isRecording
        iconName: ReportRecorder.instance.isRecording ? "stop" : "fiber_manual_record"
        tint: Theme.danger
        filled: true
        onClicked: ReportRecorder.instance.DoRecord()
    }
}
