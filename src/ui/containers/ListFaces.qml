import QtQuick
import Dravelin.Ui

// The four faces of a list: loading, empty, failed and filled. Rows that are there stay while more are loading.
Item {
    id: root

    enum Face { Loading, Empty, Failed, Filled }

    default property alias content: holder.data
    property int count: 0
    // Of a list that comes in pages. Without it, the next three tell how the list stands, and `retry` is heard.
    property PagedLoad pages: null
    property bool loading: pages?.loading ?? false
    property string error: pages?.canRetry ? pages.status : ""
    property string emptyText: pages?.status || "هنوز چیزی اینجا نیست."
    property string emptyIcon: "inbox"
    property color ink: Theme.quietText
    readonly property int face: count > 0 ? ListFaces.Filled
                              : loading ? ListFaces.Loading
                              : error ? ListFaces.Failed : ListFaces.Empty

    signal retry

    onRetry: pages?.Retry()

    Item { id: holder; anchors.fill: parent }
    Spinner { anchors.centerIn: parent; visible: root.face === ListFaces.Loading }
    EmptyState {
        readonly property bool failed: root.face === ListFaces.Failed

        anchors.centerIn: parent
        visible: failed || root.face === ListFaces.Empty
        iconName: failed ? "cloud_off" : root.emptyIcon
        tint: failed ? Theme.danger : Theme.accent
        ink: root.ink
        text: failed ? root.error : root.emptyText
        actionText: failed ? "تلاش دوباره" : ""
        onTriggered: root.retry()
    }
    Card {
        anchors { horizontalCenter: parent.horizontalCenter; bottom: parent.bottom; bottomMargin: Theme.gap }
        width: 8 * Theme.step
        height: width
        radius: width / 2
        raised: true
        visible: root.loading && root.face === ListFaces.Filled

        Spinner { anchors.centerIn: parent; size: Theme.iconSize }
    }
}
