import QtQuick
import Dravelin.Ui

// What stands below the last row of a list that comes in pages: the way to the next one, or why it has not come.
Column {
    id: root

    property int count: 0
    property bool loading: false
    property bool hasMore: false
    property string problem

    signal more
    signal retry

    width: parent ? parent.width : 0
    visible: count > 0
    topPadding: Theme.gap
    spacing: Theme.step

    // Its line is always there: the button must not slip out of sight.
    Paragraph { width: parent.width; text: root.problem || " "; quiet: true; centered: true }
    QuietButton {
        objectName: "more"
        anchors.horizontalCenter: parent.horizontalCenter
        visible: root.hasMore || root.problem !== ""
        busy: root.loading
        text: root.problem ? "تلاش دوباره" : "بیشتر"
        onClicked: root.problem ? root.retry() : root.more()
    }
}
