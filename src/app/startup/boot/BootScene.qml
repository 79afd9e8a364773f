import QtQuick
import Dravelin.App
import Dravelin.Ui

// The first frame, kept cheap: it stands while the sound output settles and the main scene is put together.
Rectangle {
    color: Theme.page

    AudioSettingsSetter {}
    Heading { anchors.centerIn: parent; text: "دراولین"; size: 1.5 * Theme.titleSize }
}
