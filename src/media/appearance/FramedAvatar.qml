import QtQuick
import Dravelin.Media

// An avatar under its frame. The frame fills the box, and the avatar the middle four fifths of it.
Item {
    id: box

    readonly property alias avatar: avatarPicture
    readonly property alias frame: framePicture

    SpritePicture {
        id: avatarPicture
        anchors.centerIn: parent
        width: 0.8 * box.width
        height: 0.8 * box.height
        fallback: Placeholders.avatar
    }

    SpritePicture {
        id: framePicture
        anchors.fill: parent
        fallback: Placeholders.frame
    }
}
