import QtQuick
import Dravelin.Ui

Column {
    id: root

    property real emblemSize: 3 * Theme.touch

    width: parent.width

    Drawing { anchors.horizontalCenter: parent.horizontalCenter; width: root.emblemSize; height: width; source: "emblem.svg" }
    Heading { width: parent.width; text: "دراولین"; size: 1.5 * Theme.titleSize; centered: true }
    PlainLabel { width: parent.width; text: "شب می‌شود؛ به چه کسی اعتماد می‌کنی؟"; quiet: true; centered: true }
}
