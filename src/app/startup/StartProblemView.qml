import QtQuick
import Dravelin.Ui

// Fills a small window of its own, for nothing of the game is there yet.
Rectangle {
    id: root

    required property string advice
    property string detail

    function close() { Window.window.close() }

    width: body.scale * body.width
    height: body.scale * body.height
    color: Theme.page
    LayoutMirroring.enabled: true
    LayoutMirroring.childrenInherit: true
    Keys.onEscapePressed: close()
    Keys.onReturnPressed: close()
    Keys.onEnterPressed: close()

    Column {
        id: body

        readonly property real room: width - 2 * padding

        width: 76 * Theme.step
        padding: Theme.margin
        spacing: Theme.gap
        scale: 0.5
        transformOrigin: Item.TopLeft

        Heading { width: body.room; text: "بازی باز نشد" }
        Paragraph { width: body.room; text: root.advice }
        Paragraph { width: body.room; visible: text !== ""; text: root.detail; size: Theme.remarkSize; quiet: true }
        MainButton { width: body.room; text: "بستن"; focus: true; onClicked: root.close() }
    }
}
