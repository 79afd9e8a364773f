import QtQuick
import Dravelin.Clans
import Dravelin.Ui

// The members of the shown clan. What else belongs to the clan can stand in its `header`, and scrolls with them.
ScrollList {
    id: root

    readonly property alias binder: members
    property alias properties: members.properties
    required property ClanMemberPages pages
    property bool isUntouched: true

    spacing: Theme.step
    reuseItems: true
    currentIndex: -1
    model: members.listview
    // The header only grows to its height once its texts are there.
    onOriginYChanged: if (isUntouched) positionViewAtBeginning()
    onMovementStarted: isUntouched = false
    delegate: VirtualRow {
        width: root.width
        rows: members.listview
        sourceComponent: ClanMemberRow { onTapped: id => members.Open(id) }
    }
    footer: Item {
        width: root.width
        height: members.loading || members.failed || root.pages.hasMore ? Theme.touch + 2 * Theme.gap : 0

        Spinner { anchors.centerIn: parent; visible: members.loading }
        LinkButton {
            objectName: "retryMembers"
            anchors.centerIn: parent
            visible: members.failed
            text: "تلاش دوباره"
            iconName: "refresh"
            onClicked: members.Retry()
        }
        QuietButton {
            objectName: "moreMembers"
            anchors.centerIn: parent
            visible: root.pages.hasMore && !members.loading && !members.failed
            text: "بیشتر"
            onClicked: root.pages.LoadMore()
        }
    }

    Connections { target: members.listview; function onModelReset() { root.isUntouched = true } }
    Item {
        PanelClanMemberBinder { id: members; paging: endPaging }
        ScrollEndPaging { id: endPaging; scroll: root }
    }
}
