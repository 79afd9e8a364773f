import QtQuick
import Dravelin.Media
import Dravelin.Ui

// It grows to its place's size, sways once to each side and stays a while. The name below it stays in sight.
Item {
    id: root

    readonly property real growth: 1.5
    readonly property int growMs: 450
    readonly property int swayMs: 450
    readonly property int stayMs: 1750

    anchors.fill: parent

    StickerDisplaySlot { id: slot; view: sticker.view }
    SpritePicture {
        id: sticker
        anchors { centerIn: parent; verticalCenterOffset: -Theme.gap }
        width: parent.width / root.growth
        height: width
    }

    SequentialAnimation {
        running: slot.isPlaying
        onFinished: slot.Clear()

        Movement { property: "scale"; to: root.growth; duration: root.growMs }
        Movement { property: "rotation"; to: -15; duration: root.swayMs }
        Movement { property: "rotation"; to: 15; duration: 2 * root.swayMs }
        Movement { property: "rotation"; to: 0; duration: root.swayMs }
        PauseAnimation { duration: root.stayMs }
    }

    component Movement: NumberAnimation {
        target: sticker
        easing { type: Easing.BezierSpline; bezierCurve: [1 / 3, 0, 2 / 3, 1, 1, 1] }
    }
}
