import QtQuick
import Dravelin.Ui

// A guide of any length.
ScrollList {
    spacing: 0
    delegate: Paragraph {
        required property string modelData

        width: ListView.view.width
        text: modelData
        lineHeight: 1.35
    }
}
