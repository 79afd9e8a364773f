import QtQuick
import Dravelin.Engine
import Dravelin.Media

// A picture that some controller binds through `view`. It shows `fallback` meanwhile.
Picture {
    id: picture

    property alias fallback: spriteView.fallback
    readonly property alias view: spriteView
    readonly property bool isLoaded: spriteView.isLoaded

    DeliveredSpriteView {
        id: spriteView
        target: picture
    }
}
