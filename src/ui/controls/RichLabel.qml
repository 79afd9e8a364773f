import QtQuick
import Dravelin.Ui

// Shows a player's or server's text with the markup that the sanitiser allows.
PlainLabel {
    id: root

    property string source
    property alias isSentence: writer.isSentence

    onSourceChanged: writer.SetRichText(source)
    Component.onCompleted: if (source) writer.SetRichText(source)

    InteractionLabel { id: writer; styled: root; longest: root.maximumLineCount === 1 ? 300 : 1800 }
}
