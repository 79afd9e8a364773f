import QtQuick
import Dravelin.Engine
import Dravelin.Media
import Dravelin.Ui

// A card that can be won, as a button.
SocialRowButton {
    id: root

    // The key of its picture.
    property string artwork
    property string detail
    property bool chevron: false

    width: parent ? parent.width : 0
    height: Theme.touch + Theme.step

    background: Card { raised: root.down }

    DeliveredPicture {
        id: picture
        anchors { left: parent.left; leftMargin: Theme.gap; verticalCenter: parent.verticalCenter }
        width: root.artwork ? 10 * Theme.step : 0
        height: 10 * Theme.step
        key: root.artwork
        fillMode: Picture.Fit
        tellsFailures: false
    }
    Column {
        anchors { left: picture.right; right: arrow.left; margins: picture.width > 0 ? Theme.gap : 0; verticalCenter: parent.verticalCenter }

        PlainLabel { width: parent.width; text: root.text; bold: true }
        PlainLabel { width: parent.width; visible: text !== ""; text: root.detail; size: Theme.remarkSize; quiet: true }
    }
    Icon {
        id: arrow
        anchors { right: parent.right; rightMargin: Theme.gap; verticalCenter: parent.verticalCenter }
        width: visible ? implicitWidth : 0; visible: root.chevron; name: "chevron_left"; color: Theme.quietText
    }
}
