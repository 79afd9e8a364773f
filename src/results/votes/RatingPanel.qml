import QtQuick
import Dravelin.Results
import Dravelin.Ui

// The vote on a finished game.
ModalDialog {
    visible: false
    resources: GameRatingPanel { id: rating }
    title: "رضایت از بازی"
    iconName: "thumbs_up_down"
    message: rating.status
    onDismissed: rating.Close()
    buttons: [
        MainButton {
            objectName: "submitRating"
            visible: !rating.isStored
            text: rating.isRetry ? "تلاش مجدد همان رأی" : "ثبت رضایت"
            busy: rating.busy
            enabled: rating.canSubmit
            onClicked: rating.Submit()
        },
        QuietButton { objectName: "skipRating"; text: "بستن"; onClicked: rating.Close() }
    ]

    Row {
        id: stars
        width: parent.width
        spacing: Theme.step

        Repeater {
            model: 5

            IconButton {
                required property int index
                readonly property bool isLit: rating.chosen > index

                objectName: "rating" + (index + 1)
                width: (stars.width - 4 * stars.spacing) / 5
                iconName: isLit ? "star" : "star_border"
                iconSize: 8 * Theme.step
                tint: isLit ? Theme.accent : Theme.quietText
                enabled: rating.canChoose
                // What was chosen stays readable.
                opacity: enabled || isLit ? 1 : Theme.disabledOpacity
                onClicked: rating.Choose(index + 1)
            }
        }
    }
    Item {
        width: parent.width
        height: refresh.height

        PlainLabel {
            anchors { left: parent.left; right: refresh.left; verticalCenter: parent.verticalCenter }
            text: rating.countdown
            quiet: true
        }
        IconButton {
            id: refresh
            objectName: "refreshRating"
            anchors.right: parent.right
            iconName: "refresh"
            enabled: !rating.busy
            onClicked: rating.Refresh()
        }
    }
}
