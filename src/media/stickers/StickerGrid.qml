import QtQuick
import QtQuick.Templates as T
import Dravelin.Media
import Dravelin.Ui

// The stickers of a pack, four in a row. Only those in sight are loaded.
GridView {
    id: root

    property alias pack: preview.pack
    // At least one of the stickers has been loaded.
    property bool isLoaded: false
    // The stickers can be tapped.
    property bool picks: false
    property bool locked: false
    property string chosen

    signal picked(string key)

    clip: true
    boundsBehavior: Flickable.StopAtBounds
    cellWidth: Math.floor(width / 4)
    cellHeight: cellWidth
    cacheBuffer: 0
    model: preview.stickers
    onModelChanged: isLoaded = false

    T.ScrollIndicator.vertical: ScrollMark {}

    delegate: PlainButton {
        id: cell

        required property string modelData

        objectName: modelData
        width: root.cellWidth
        height: root.cellHeight
        enabled: root.picks && !root.locked
        scale: down ? 0.94 : 1
        onClicked: root.picked(modelData)

        background: Rectangle {
            anchors { fill: parent; margins: Theme.step / 2 }
            visible: cell.down || root.chosen === cell.modelData
            radius: Theme.radius
            color: cell.down ? Theme.raised : Theme.faded(Theme.accent, 0.16)
        }

        DeliveredPicture {
            anchors { fill: parent; margins: Theme.step }
            key: cell.modelData
            opacity: root.locked ? Theme.disabledOpacity : 1
            onIsLoadedChanged: if (isLoaded) root.isLoaded = true
        }
        LockMark { visible: root.locked }
    }

    Item {
        StickerPackPreview { id: preview }
    }
}
