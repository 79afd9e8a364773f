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
    // What is being waited for, under the spinner.
    property string loadingText: ""
    property color ink: Theme.quietText
    readonly property int face: count > 0 ? ListFaces.Filled
                              : loading ? ListFaces.Loading
                              : error ? ListFaces.Failed : ListFaces.Empty

    signal retry

    onRetry: pages?.Retry()

    // Most lists never show most of these, so each is made when it is first seen.
    component Face: Loader { active: visible || item }

    Item { id: holder; anchors.fill: parent }
    Face {
        anchors.centerIn: parent
        width: parent.width
        visible: root.face === ListFaces.Loading
        sourceComponent: Column {
            spacing: Theme.gap

            Spinner { anchors.horizontalCenter: parent.horizontalCenter }
            Paragraph { width: parent.width; visible: text !== ""; text: root.loadingText; centered: true; color: root.ink }
        }
    }
    Face {
        anchors.centerIn: parent
        width: parent.width
        visible: root.face === ListFaces.Empty || root.face === ListFaces.Failed
        sourceComponent: EmptyState {
            readonly property bool failed: root.face === ListFaces.Failed
            // A page may have come empty, and another follow.
            readonly property bool leadsOn: !failed && (root.pages?.hasMore ?? false)

            iconName: failed ? "cloud_off" : root.emptyIcon
            tint: failed ? Theme.danger : Theme.accent
            ink: root.ink
            text: failed ? root.error : root.emptyText
            actionText: failed ? "تلاش دوباره" : leadsOn ? "بیشتر" : ""
            onTriggered: leadsOn ? root.pages.LoadMore() : root.retry()
        }
    }
    Face {
        anchors { horizontalCenter: parent.horizontalCenter; bottom: parent.bottom; bottomMargin: Theme.gap }
        visible: root.loading && root.face === ListFaces.Filled
        sourceComponent: Card {
            width: 8 * Theme.step
            height: width
            radius: width / 2
            raised: true

            Spinner { anchors.centerIn: parent; size: Theme.iconSize }
        }
    }
}
