import QtQuick
import QtQuick.Templates as T
import Dravelin.Media
import Dravelin.Ui

// The stickers of a pack, four in a row. Only those in sight are loaded.
GridView {
    id: root

    property alias pack: preview.pack
    // One of them has come.
    property bool isLoaded: false

    clip: true
    boundsBehavior: Flickable.StopAtBounds
    cellWidth: Math.floor(width / 4)
    cellHeight: cellWidth
    cacheBuffer: 0
    model: preview.stickers
    onModelChanged: isLoaded = false

    T.ScrollIndicator.vertical: ScrollMark {}

    delegate: Item {
        id: cell

        required property string modelData

        width: root.cellWidth
        height: root.cellHeight

        DeliveredPicture {
            anchors { fill: parent; margins: Theme.step }
            key: cell.modelData
            onIsLoadedChanged: if (isLoaded) root.isLoaded = true
        }
    }

    Item {
        StickerPackPreview { id: preview }
    }
}
