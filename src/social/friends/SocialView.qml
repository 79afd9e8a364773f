import QtQuick
import Dravelin.Social
import Dravelin.Ui

// A player's friends, followers and whom they follow; for another player, also how the two stand to each other.
Item {
    id: root

    // 0 is the signed-in player.
    property alias userId: panel.target
    property bool isOnCard: false

    SocialPanel { id: panel; otherProfile: root.isOnCard }

    Column {
        id: head
        width: parent.width
        spacing: Theme.gap

        EvenRow {
            width: parent.width

            Figure { objectName: "friendsCount"; text: panel.friendsCount; caption: "دوست" }
            Figure { objectName: "followersCount"; text: panel.followersCount; caption: "دنبال‌کننده" }
            Figure { objectName: "followingCount"; text: panel.followingCount; caption: "دنبال‌شده" }
        }
        LinkButton {
            anchors.horizontalCenter: parent.horizontalCenter
            visible: panel.summaryFailed
            enabled: !panel.busy
            text: "تلاش دوباره"
            iconName: "refresh"
            onClicked: panel.RetrySummary()
        }
        EvenRow {
            width: parent.width
            visible: root.isOnCard && !panel.isOwn
            enabled: panel.canRelate && !panel.busy

            // With one button a double tap would take back what it has just sent.
            MainButton {
                objectName: "friendAction"; visible: !panel.endsFriendship
                text: panel.friendLabel; size: Theme.textSize; onClicked: panel.FriendClicked()
            }
            QuietButton {
                objectName: "friendAction"; visible: panel.endsFriendship
                text: panel.friendLabel; size: Theme.textSize; onClicked: panel.FriendClicked()
            }
            QuietButton { objectName: "rejectAction"; visible: panel.canReject; text: "رد درخواست"; size: Theme.textSize; onClicked: panel.RejectClicked() }
            QuietButton { objectName: "followAction"; text: panel.followLabel; size: Theme.textSize; onClicked: panel.FollowClicked() }
        }
        TabStrip {
            objectName: "socialTabs"
            width: parent.width
            enabled: !panel.busy
            titles: (root.isOnCard ? [] : ["درخواست‌ها"]).concat(["دوستان", "دنبال‌کنندگان", "دنبال‌شده‌ها"], root.isOnCard ? [] : ["تنظیمات"])
            onActivated: index => panel.SelectTab(index)

            Binding on currentIndex { value: panel.tab }
        }
    }
    ListFaces {
        id: faces
        anchors { fill: parent; topMargin: head.height + Theme.gap }
        visible: !panel.isSettings
        count: list.count
        pages: panel.pages
        // It cannot be asked for again while the counts are on their way.
        loading: panel.pages.loading || (panel.busy && panel.pages.canRetry)
        emptyIcon: panel.pages.status ? "lock" : "group"
        emptyText: panel.pages.status || "موردی برای نمایش وجود ندارد."
        loadingText: "در حال دریافت…"

        ScrollList {
            id: list
            objectName: "socialList"
            anchors.fill: parent
            spacing: Theme.step
            reuseItems: true
            model: panel.users
            delegate: SocialRow { width: list.width; lists: panel }
            footer: ListEnd {
                width: list.width
                count: list.count
                pages: panel.pages
                loading: panel.busy
            }
        }
    }
    ColumnCard {
        anchors { top: head.bottom; topMargin: Theme.gap }
        visible: panel.isSettings

        SectionTitle { text: "دیگران ببینند:" }
        Column {
            width: parent.width
            enabled: panel.privacyReady && !panel.busy

            SwitchToggle {
                objectName: "showFriends"
                width: parent.width
                text: "دوستان من"
                onToggled: panel.showFriends = checked

                Binding on checked { value: panel.showFriends }
            }
            SwitchToggle {
                objectName: "showFollowers"
                width: parent.width
                text: "دنبال‌کنندگان من"
                onToggled: panel.showFollowers = checked

                Binding on checked { value: panel.showFollowers }
            }
            SwitchToggle {
                objectName: "showFollowing"
                width: parent.width
                text: "کسانی که دنبال می‌کنم"
                onToggled: panel.showFollowing = checked

                Binding on checked { value: panel.showFollowing }
            }
        }
        Paragraph { width: parent.width; text: panel.pages.loading ? faces.loadingText : panel.pages.status; quiet: true }
        MainButton {
            objectName: "savePrivacy"
            width: parent.width
            visible: !panel.pages.canRetry
            enabled: panel.privacyReady
            busy: panel.busy
            text: "ذخیره"
            onClicked: panel.Save()
        }
        QuietButton {
            width: parent.width
            visible: panel.pages.canRetry
            busy: panel.busy
            text: "تلاش دوباره"
            onClicked: panel.pages.Retry()
        }
    }
}
