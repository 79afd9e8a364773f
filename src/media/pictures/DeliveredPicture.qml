import QtQuick
import Dravelin.Media

// The delivered picture of a key, such as "avatar/12", loaded while it is scrolled into sight.
SpritePicture {
    id: picture

    property alias key: catalogView.key
    property alias tellsFailures: catalogView.tellsFailures
    readonly property alias catalog: catalogView

    VisibleCatalogSpriteView {
        id: catalogView
        view: picture.view
    }
}
