import QtQuick
import Dravelin.Media

AchievementCard {
    id: card
    width: parent ? parent.width : 0

    AchievementItemUI {
        deliveredIcon: card.icon
        txtTitle: card.titleLabel
        txtDetails: card.detailsLabel
        sliderProgress: card.progressLine
        toggleEnabled: card.doneMark
    }
}
