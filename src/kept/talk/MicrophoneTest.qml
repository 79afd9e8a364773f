import QtQuick
import Dravelin.Engine
import Dravelin.Kept
import Dravelin.Ui

// For developers: hear yourself. Its texts are English, so it runs left to right.
Rectangle {
    anchors.fill: parent
    color: Theme.page
    LayoutMirroring.enabled: false
    LayoutMirroring.childrenInherit: true

    AndroidNativeSound {}
    AndroidNativeMicPlayer { id: player; sliderLevel: level }

    Column {
        anchors.fill: parent
        anchors.margins: Theme.margin
        spacing: Theme.gap

        Heading { width: parent.width; text: "Microphone test" }
        Paragraph { width: parent.width; text: "Put on headphones: what the speakers play is taken out of the microphone." }
        MainButton {
            width: parent.width
            text: player.isRecording ? "Close the microphone" : "Open the microphone"
            onClicked: player.isRecording ? player.StopMic() : player.StartMic()
        }
        PlainLabel { text: "Level" }
        ProgressLine { id: level; width: parent.width }
        SwitchToggle {
            width: parent.width
            leftPadding: 0
            text: "Loudspeaker"
            checked: player.SpeakerMode
            onToggled: player.SwapSpeakerMode()
        }
        SwitchToggle { width: parent.width; leftPadding: 0; text: "Automatic gain"; onToggled: player.SetAutoGainProcess(checked) }
        SwitchToggle { width: parent.width; leftPadding: 0; text: "Fixed gain"; onToggled: player.SetGainProcess(checked) }
        ValueSlider { width: parent.width; from: 0; to: 4; value: 1; onMoved: player.SetGain(value) }
        InputField {
            width: parent.width
            placeholderText: "Most iterations"
            leftToRight: true
            onAccepted: player.SetIteration(text)
        }
    }
}
