import QtQuick
import Dravelin.Ui

PlainLabel {
    width: parent.width
    bold: true
    color: Theme.accent
}
