import QtQuick
import Dravelin.Social
import Dravelin.Ui

// The signed-in player's own friends, followers and requests.
TitledPage {
    id: root

    visible: false
    title: "ارتباطات من"
    onBack: root.visible = false

    SocialView { anchors.fill: parent }
}
