import QtQuick
import Dravelin.Engine

// The root of everything on the stage; the stage sizes and scales it. All below it runs from right to left.
Item {
    y: -Stage.raised * scale
    transformOrigin: Item.TopLeft
    clip: true

    LayoutMirroring.enabled: true
    LayoutMirroring.childrenInherit: true

    Behavior on y { NumberAnimation { duration: 200; easing.type: Easing.OutCubic } }

    Item {
        objectName: "SafeArea"
    }
}
