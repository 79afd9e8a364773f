import QtQuick
import Dravelin.Ui

InputField {
    property bool digits: false

    width: parent.width
    leftToRight: password || digits

    Component.onCompleted: if (digits) inputMethodHints = Qt.ImhDigitsOnly
}
