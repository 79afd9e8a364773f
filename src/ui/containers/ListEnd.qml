import QtQuick
import Dravelin.Ui

// What stands below the last row of a list that comes in pages: the way to the next one, or why it has not come.
Column {
    id: root

    property int count: 0
    // Without it, the next three tell how the list stands, and the signals are heard.
    property PagedLoad pages: null
    property bool loading: pages?.loading ?? false
    property bool hasMore: pages?.hasMore ?? false
    property string problem: pages?.canRetry ? pages.status : ""

    signal more
    signal retry

    onMore: pages?.LoadMore()
    onRetry: pages?.Retry()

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
