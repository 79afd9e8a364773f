import QtQuick
import QtQuick.Templates as T
import Dravelin.Ui

ListView {
    id: root

    clip: true
    spacing: Theme.gap
    boundsBehavior: Flickable.StopAtBounds
    maximumFlickVelocity: 8000
    flickDeceleration: 4000

    T.ScrollIndicator.vertical: ScrollMark {}

    EndStop { view: root }
    Connections {
        target: root.model as VirtualRows

        function onModelReset() {
            root.cancelFlick()
            root.positionViewAtBeginning()
        }
    }
}
