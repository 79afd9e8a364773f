import QtQuick

// What an emoji plays on: made in code, and as large as whatever it is put on.
Item {
    objectName: "EmojiPlayback"
    anchors.fill: parent
}
