import QtQuick
import Dravelin.Ui

PlainLabel {
    wrapMode: Text.Wrap
    elide: Text.ElideNone
    verticalAlignment: Text.AlignTop
    lineHeight: 1.15
}
