import QtQuick
import Dravelin.App
import Dravelin.Ui

Column {
    id: root

    property real emblemSize: 3 * Theme.touch
    // On a picture the name stands without its emblem, and with a shadow.
    property bool overPicture: false
    readonly property int lettering: overPicture ? Text.Raised : Text.Normal

    width: parent.width

    Drawing { anchors.horizontalCenter: parent.horizontalCenter; visible: !root.overPicture; width: root.emblemSize; height: width; source: "emblem.svg" }
    Heading { width: parent.width; text: "دراولین"; size: 1.5 * Theme.titleSize; centered: true; style: root.lettering; styleColor: Theme.page }
    PlainLabel {
        width: parent.width; text: "شب می‌شود؛ به چه کسی اعتماد می‌کنید؟"
        quiet: !root.overPicture; centered: true; style: root.lettering; styleColor: Theme.page
    }
}
