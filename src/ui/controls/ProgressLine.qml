import QtQuick
import QtQuick.Templates as T
import Dravelin.Ui

T.ProgressBar {
    id: root

    property color tint: Theme.accent

    implicitWidth: 4 * Theme.touch
    implicitHeight: Theme.gap

    contentItem: FillTrack { share: root.position; tint: root.tint }
}
