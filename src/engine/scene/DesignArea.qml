import QtQuick

// The root of everything on the stage; the stage sizes and scales it. All below it runs from right to left.
Item {
    transformOrigin: Item.TopLeft
    clip: true

    LayoutMirroring.enabled: true
    LayoutMirroring.childrenInherit: true

    Item {
        objectName: "SafeArea"
    }
}
