import QtQuick
import Dravelin.Clans
import Dravelin.Engine
import Dravelin.Game
import Dravelin.Media
import Dravelin.Shell
import Dravelin.Ui

// A clan: its summary, what the player can do there, and below it its members. However the clan was read, what its record
// (`Clan`) says is filled in by ClansManager::ApplyClanResult; for one more field that publishes a value, which is bound
// here. The treasury's totals are values of `clanWindow.controller`, as is how the reading stands.
Item {
    id: root

    readonly property ClansManager manager: ClansManager.instance
    readonly property alias connection: connection

    signal boardAsked

    anchors.fill: parent
    visible: false
    onVisibleChanged: if (!visible) memberDialog.visible = applicants.visible = false

    component Fact: ColumnCard {
        id: fact

        property string title
        property alias source: label.source

        visible: source !== ""
        spacing: Theme.step

        SectionTitle { text: fact.title }
        RichLabel { id: label; width: parent.width; wrapMode: Text.Wrap }
    }

    References {
        target: root.manager
        property Item panelShowClan: root
        property QtObject deliveredAppearance: appearance
        property Item txtGroupName: name
        property Item txtGroupSlogan: slogan
        property Item txtGroupRules: rules
        property Item txtGroupAdminMessage: message
        property Item txtGroupCount: members
        property Item txtGroupID: code
        property Item txtGroupScore: score
        property Item txtJoinType: joinType
        property Item txtGameCount: games
        property Item txtJoinFilters: filters
        property Item txtGroupClanID: number
        property Item btnSetteings: edit
        property Item btnJoinRequests: requests
        property Item btnOpenChatRoom: board
        property Item btnJoin: join
        property Item btnLeft: leave
    }
    ClanAppearanceView { id: appearance; avatar: crest.catalog; banner: banner.catalog }
    ConnectedClanPage { id: connection; manager: root.manager; members: list.binder; window: clanWindow.controller; onBoardAsked: root.boardAsked() }

    TitledPage {
        title: "کلن"
        onBack: root.manager.CloseClan()
        actions: [
            IconButton { id: requests; objectName: "joinRequests"; iconName: "person_add"; filled: true; onClicked: root.manager.ShowjoinRequest() },
            IconButton { id: edit; objectName: "editClan"; iconName: "edit"; filled: true; onClicked: root.manager.EditClan() }
        ]

        ClanMemberList {
            id: list
            objectName: "clanMembers"
            anchors.fill: parent
            properties: memberDialog.properties
            pages: clanWindow.members
            header: Item { width: list.width; height: summary.height + Theme.gap }
        }
        Column {
            id: summary
            parent: list.headerItem
            width: parent ? parent.width : 0
            spacing: Theme.gap

            Card {
                width: parent.width
                height: 34 * Theme.step

                ClanBanner { id: banner; anchors { fill: parent; margins: Theme.line } }
                Rectangle {
                    anchors { fill: parent; margins: Theme.line }
                    radius: Theme.radius
                    gradient: Gradient {
                        GradientStop { position: 0; color: Theme.faded(Theme.page, 0.2) }
                        GradientStop { position: 1; color: Theme.faded(Theme.page, 0.9) }
                    }
                }
                ClanCrest { id: crest; anchors { left: parent.left; bottom: parent.bottom; margins: Theme.gap } width: 18 * Theme.step }
                Column {
                    anchors { left: crest.right; right: parent.right; verticalCenter: crest.verticalCenter; margins: Theme.gap }
                    spacing: Theme.step

                    RichLabel { id: name; objectName: "clanName"; width: parent.width; size: Theme.headingSize; bold: true }
                    Row {
                        spacing: 3 * Theme.step

                        PlainLabel { id: number; size: Theme.remarkSize; quiet: true }
                        Remark { id: joinType; visible: text !== ""; iconName: "group_add"; tint: Theme.accent }
                    }
                }
                Spinner { anchors.centerIn: parent; visible: root.manager.isDuringLoad || clanWindow.controller.busy }
            }
            Paragraph { objectName: "clanStatus"; width: parent.width; visible: text !== ""; text: clanWindow.controller.status; centered: true; quiet: true }
            LinkButton {
                objectName: "retryClan"
                anchors.horizontalCenter: parent.horizontalCenter
                visible: clanWindow.controller.canRetry
                text: "تلاش دوباره"
                iconName: "refresh"
                onClicked: clanWindow.controller.Retry()
            }
            RichLabel { id: slogan; width: parent.width; visible: source !== ""; wrapMode: Text.Wrap; centered: true; color: Theme.accent }
            EvenRow {
                width: parent.width

                Figure { id: members; caption: "عضو" }
                Figure { id: games; caption: "بازی" }
                Figure { id: score; caption: "امتیاز" }
                Figure { id: code; caption: "کد" }
            }
            EvenRow {
                width: parent.width
                height: visibleChildren.length > 0 ? Theme.touch : 0

                MainButton { id: board; objectName: "openBoard"; text: "گفتگوی کلن"; iconName: "forum"; onClicked: root.boardAsked() }
                MainButton {
                    id: join; objectName: "joinClan"; text: "درخواست عضویت"
                    iconName: "group_add"; busy: root.manager.isChangingMembership
                    onClicked: root.manager.JoinToGroup()
                }
                QuietButton {
                    id: leave; objectName: "leaveClan"; text: root.manager.isAsking ? "پس گرفتن درخواست" : "خروج از کلن"
                    iconName: "logout"; tint: Theme.danger; busy: root.manager.isChangingMembership
                    onClicked: root.manager.leftFromGroup()
                }
                Paragraph {
                    objectName: "whyNotJoin"; height: Theme.touch; visible: root.manager.isTakenElsewhere
                    text: root.manager.isAsking ? "شما از کلن دیگری درخواست عضویت کرده‌اید." : "شما عضو کلن دیگری هستید."
                    centered: true; quiet: true; verticalAlignment: Text.AlignVCenter
                }
            }
            ColumnCard {
                spacing: Theme.step

                EvenRow {
                    width: parent.width

                    Figure { objectName: "clanGems"; text: clanWindow.controller.gem; caption: "الماس خزانه"; tint: Theme.gem }
                    Figure { text: clanWindow.controller.quotaAvailable; caption: "سهمیهٔ آزاد" }
                    Figure { text: clanWindow.controller.quotaTotal; caption: "همهٔ سهمیه‌ها" }
                }
                Paragraph {
                    width: parent.width; visible: text !== ""; text: clanWindow.controller.extraStats
                    size: Theme.remarkSize; quiet: true; centered: true
                }
                QuietButton {
                    objectName: "pendingReward"
                    width: parent.width
                    visible: clanWindow.actions.hasPendingReward
                    text: "پیگیری پاداش ناتمام"
                    iconName: "pending"
                    tint: Theme.accent
                    onClicked: clanWindow.actions.OpenPendingReward()
                }
            }
            Loader {
                width: parent.width
                visible: clanWindow.controller.canOpenRecords
                active: visible || item
                sourceComponent: ClanRecordsMenu { records: clanWindow.records }
            }
            ScrollList {
                id: badges
                width: parent.width
                height: visible ? 19 * Theme.step : 0
                visible: count > 0
                orientation: ListView.Horizontal
                reuseItems: true
                model: root.manager.badges
                delegate: VirtualRow { height: badges.height; width: 16 * Theme.step; rows: root.manager.badges; sourceComponent: ClanBadge {} }
            }
            Fact { id: message; title: "پیام مدیر" }
            Fact { id: rules; title: "قوانین" }
            ColumnCard {
                visible: filters.text !== ""
                spacing: Theme.step

                SectionTitle { text: "شرایط عضویت" }
                Paragraph { id: filters; width: parent.width }
            }
            TabStrip {
                objectName: "memberOrder"
                width: parent.width
                titles: ["اعضا به ترتیب نقش", "به ترتیب عضویت"]
                onActivated: index => clanWindow.members.ChangeSort(index)

                Binding on currentIndex { value: clanWindow.members.sort }
            }
        }
    }
    ClanMemberDialog { id: memberDialog; isChanging: clanWindow.actions.membershipBusy }
    Entry {
        place: memberDialog.entries
        content: ActionTile {
            objectName: "rewardMember"; visible: clanWindow.actions.canReward
            text: "پاداش"; iconName: "card_giftcard"; tint: Theme.accent
            onClicked: clanWindow.actions.OpenMemberAction(false)
        }
    }
    Entry {
        place: memberDialog.entries
        content: ActionTile {
            objectName: "entitleMember"; visible: clanWindow.actions.canEntitle
            enabled: !clanWindow.actions.titleBusy; text: "مسئولیت"; iconName: "assignment_ind"
            onClicked: clanWindow.actions.OpenMemberAction(true)
        }
    }
    ClanWindow { id: clanWindow }
    ClanRequestsPage { id: applicants }
}
