import QtQuick
import Dravelin.Ui

Row {
    property alias text: number.text

    spacing: Theme.step / 2

    PlainLabel { id: number; size: Theme.remarkSize; quiet: true }
    PlainLabel { text: "برد"; size: Theme.remarkSize; quiet: true }
}
