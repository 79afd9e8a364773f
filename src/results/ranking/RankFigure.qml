import QtQuick
import Dravelin.Ui

// A number in its column, drawn smaller when it is long.
PlainLabel {
    leftPadding: Theme.step
    rightPadding: Theme.step
    bold: true
    centered: true
    fontSizeMode: Text.HorizontalFit
    minimumPixelSize: Theme.remarkSize / 2
}
