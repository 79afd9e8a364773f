import QtQuick
import QtQuick.Templates as T
import Dravelin.Ui

// A bare vertical scroll view; its user gives the content height.
Flickable {
    id: root

    clip: true
    contentWidth: width
    flickableDirection: Flickable.VerticalFlick
    boundsBehavior: Flickable.StopAtBounds
    maximumFlickVelocity: 8000
    flickDeceleration: 4000

    T.ScrollIndicator.vertical: ScrollMark {}

    EndStop { view: root }
}
