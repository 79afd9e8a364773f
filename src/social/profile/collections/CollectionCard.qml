import QtQuick
import Dravelin.Engine
import Dravelin.Media
import Dravelin.Ui

// One item, achievement or prize card of a player.
Card {
    id: root

    required property var record
    property bool canAct: false

    signal activated

    objectName: "collection" + record.id
    border.color: record.isActive ? Theme.accent : Theme.raised
    border.width: record.isActive ? 2 * Theme.line : Theme.line - 1

    Icon { anchors.centerIn: picture; visible: !picture.isLoaded; name: "image"; size: 8 * Theme.step; color: Theme.raised }
    DeliveredPicture {
        id: picture
        anchors { top: parent.top; topMargin: Theme.step; horizontalCenter: parent.horizontalCenter }
        width: (root.record.action ? 14 : 18) * Theme.step
        height: width
        key: root.record.key
        fillMode: Picture.Fit
        tellsFailures: false
    }
    Column {
        anchors { left: parent.left; right: parent.right; top: picture.bottom; margins: Theme.step }

        PlainLabel { width: parent.width; text: root.record.title; size: Theme.remarkSize; bold: true; centered: true }
        Paragraph { width: parent.width; text: root.record.detail; size: Theme.remarkSize; quiet: true; centered: true }
    }
    LinkButton {
        id: action
        objectName: "activate"
        anchors { bottom: parent.bottom; horizontalCenter: parent.horizontalCenter }
        width: parent.width
        visible: text !== ""
        enabled: root.canAct && root.record.isEligible
        text: root.record.action
        onClicked: root.activated()

        RowPress { button: action; subject: root.record.id }
    }
}
