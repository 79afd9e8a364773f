import QtQuick
import Dravelin.Social
import Dravelin.Ui

// The signed-in player's own friends, followers and requests.
Item {
    id: root

    anchors.fill: parent
    visible: false

    TitledPage {
        title: "ارتباطات من"
        onBack: root.visible = false

        SocialView { anchors.fill: parent }
    }
}
