import QtQuick
import QtQuick.Templates as T
import Dravelin.Ui

// A bare vertical scroll view; its user gives the content height.
Flickable {
    id: root

    // Brings a control of ours into view.
    function follow(control: Item) {
        focused.follow(control)
    }

    clip: true
    contentWidth: width
    flickableDirection: Flickable.VerticalFlick
    boundsBehavior: Flickable.StopAtBounds
    maximumFlickVelocity: 8000
    flickDeceleration: 4000

    T.ScrollIndicator.vertical: ScrollMark {}

    FollowFocus { id: focused; view: root }
}
