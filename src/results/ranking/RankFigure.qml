import QtQuick
import Dravelin.Ui

// A number in its column, drawn smaller when it is long.
FittedLabel {
    leastSize: Theme.remarkSize / 2
    padding: Theme.step
    bold: true
    centered: true
}
