import QtQuick
import Dravelin.Ui

InputField {
    property bool digits: false
    // Says what was wrong with the form, until the player types on.
    property FormMessage formMessage

    width: parent.width
    leftToRight: password || digits

    onTextEdited: if (formMessage && !formMessage.isGoodNews) formMessage.text = ""
    Component.onCompleted: if (digits) inputMethodHints = Qt.ImhDigitsOnly
}
