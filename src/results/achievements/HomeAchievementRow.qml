import QtQuick
import Dravelin.Media
import Dravelin.Ui

// One of the player's achievements, with what it pays or the button that claims that.
AchievementCard {
    id: root

    required property var record
    property bool ready: false

    signal claimed(int id)

    objectName: "achievement" + root.record.id
    border.color: root.record.canClaim ? Theme.faded(Theme.accent, 0.6) : Theme.raised
    icon.key: root.record.icon
    titleLabel.text: root.record.title
    detailsLabel { text: root.record.details; visible: !root.record.isClaimed; wrapMode: Text.Wrap; maximumLineCount: 2 }
    progressLine { value: root.record.progress; visible: !root.record.isClaimed && !root.record.canClaim && root.record.progress < 1 }
    doneMark { text: root.record.details; visible: root.record.isClaimed }

    trailing: [
        CurrencyChip { visible: root.record.diamonds > 0 && !root.record.isClaimed && !root.record.canClaim; text: root.record.diamonds },
        MainButton {
            // The row may show another achievement before the finger is lifted.
            property int pressedId

            objectName: "claim" + root.record.id
            visible: root.record.canClaim
            enabled: root.ready
            text: root.record.diamonds > 0 ? "دریافت " + root.record.diamonds : "دریافت"
            iconName: root.record.diamonds > 0 ? "diamond" : "redeem"
            size: Theme.textSize
            onPressed: pressedId = root.record.id
            onClicked: if (pressedId === root.record.id) root.claimed(pressedId)
        }
    ]
}
