import QtQuick
import Dravelin.App
import Dravelin.Kept
import Dravelin.Ui

// The titles that a player earns by playing, in three ladders of six steps.
Item {
    id: root

    // A ladder's place is its group, and also the kind of counter that climbs it.
    readonly property var ladders: [
        {
            title: "زمان بازی",
            task: "%1 دقیقه بازی کنید",
            goals: [60, 600, 1500, 5000, 15000, 40000],
            names: ["تازه‌وارد", "مهمان میز", "پای ثابت", "شب‌زنده‌دار", "کهنه‌کار", "افسانهٔ شهر"]
        },
        {
            title: "گردانندگی",
            task: "%1 دقیقه بازی بگردانید",
            goals: [30, 150, 600, 2000, 6000, 15000],
            names: ["دستیار", "راوی", "گرداننده", "داور", "سرداور", "فرمانروای شب"]
        },
        {
            title: "بردها",
            task: "%1 بازی را ببرید",
            goals: [1, 10, 40, 100, 300, 1000],
            names: ["نخستین برد", "حریف جدی", "برنده", "قهرمان", "شکست‌ناپذیر", "استاد بزرگ"]
        }
    ]
    property int group: 0

    function open() {
        group = 0
        manager.BindAchivement()
    }

    function milestones() {
        const all = []
        ladders.forEach((ladder, group) => ladder.goals.forEach((goal, step) => all.push({
            Id: all.length + 1,
            GroupId: group,
            InputType: group,
            Name: ladder.names[step],
            DescriptionFa: ladder.task.arg(goal),
            RequiredAmount: goal,
            IconKey: "achievement-icon/" + all.length
        })))
        return all
    }

    AchievementManagerNew {
        id: manager
        records: JSON.stringify(root.milestones())
        contentParent: pane.rows
        achievementTemplate: MilestoneRow {}
    }
    Row {
        id: groups
        anchors.horizontalCenter: parent.horizontalCenter
        spacing: Theme.gap

        Repeater {
            model: root.ladders

            ChoiceChip {
                required property int index
                required property var modelData

                text: modelData.title
                checkable: false
                ink: index === root.group ? Theme.accent : Theme.quietText
                onClicked: { root.group = index; manager.Bind(index) }
            }
        }
    }
    ScrollPane { id: pane; anchors { fill: parent; topMargin: groups.height + Theme.step } }
}
