import QtQuick
import Dravelin.Ui

// The signed-in player's avatar in its frame.
Item {
    height: width

    IconBadge { anchors.centerIn: parent; size: 0.8 * parent.width; name: "person" }
}
