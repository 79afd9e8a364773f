import QtQuick
import Dravelin.Results
import Dravelin.Ui

// The player's achievements in their groups. Whoever shows them answers `groupChosen`.
Item {
    id: root

    property alias celebration: achievements.celebration
    readonly property alias controller: achievements
    readonly property bool hasNotice: achievements.status !== "" && !achievements.loading

    signal groupChosen(int group)

    HomeAchievementsController { id: achievements }
    Row {
        id: groups
        anchors.horizontalCenter: parent.horizontalCenter
        spacing: Theme.gap

        Repeater {
            model: ["بازی", "گردانندگی", "بردها"]

            ChoiceChip {
                required property int index
                required property string modelData

                objectName: "achievementGroup" + index
                text: modelData
                checkable: false
                enabled: !achievements.mutating
                ink: index === achievements.group ? Theme.accent : Theme.quietText
                onClicked: root.groupChosen(index)
            }
        }
    }
    ListFaces {
        anchors { fill: parent; topMargin: groups.height + Theme.step }
        count: list.count
        loading: achievements.loading
        error: achievements.canRetry ? achievements.status : ""
        emptyIcon: "military_tech"
        emptyText: achievements.status || "دستاوردی برای نمایش وجود ندارد."
        loadingText: achievements.status
        onRetry: achievements.Refresh()

        ScrollList {
            id: list
            anchors.fill: parent
            bottomMargin: root.hasNotice ? notice.height + spacing : 0
            reuseItems: true
            model: achievements.cards
            delegate: HomeAchievementRow {
                width: ListView.view.width
                ready: achievements.ready
                onClaimed: id => achievements.Claim(id)
            }
        }
        Card {
            id: notice
            anchors { left: parent.left; right: parent.right; bottom: parent.bottom }
            height: note.height + 2 * Theme.gap
            raised: true
            visible: root.hasNotice && list.count > 0

            InputBlocker {}
            Paragraph {
                id: note
                objectName: "achievementStatus"
                anchors { left: parent.left; right: retry.visible ? retry.left : parent.right; margins: 3 * Theme.step; verticalCenter: parent.verticalCenter }
                text: achievements.status
            }
            IconButton {
                id: retry
                objectName: "retryAchievements"
                anchors { right: parent.right; verticalCenter: parent.verticalCenter }
                visible: achievements.canRetry
                iconName: "refresh"
                tint: Theme.accent
                onClicked: achievements.Refresh()
            }
        }
    }
}
