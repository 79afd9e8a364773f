import QtQuick
import Dravelin.Ui

PlainLabel {
    size: Theme.headingSize
    bold: true
}
