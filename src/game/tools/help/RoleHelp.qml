import QtQuick
import Dravelin.Game
import Dravelin.Media
import Dravelin.Ui

// The roles of the room's scenario, and what each of them does.
Item {
    id: root

    readonly property alias binder: help

    function open() {
        help.SetSenarioByNetworkManager()
        visible = true
    }

    function openInLobby() {
        help.SetSenarioByNetworkManagerLobby()
        visible = true
    }

    anchors.fill: parent
    visible: false
    onVisibleChanged: sides.contentY = 0

    HelpBinder {
        id: help
        txtSenarioName: page.titleLabel
        templateHelp: HelpCard {}
        rootDeraz: deraz.cards
        rootCity: city.cards
        rootMostaghel: independent.cards
        panelRoleDetail: detail
        txtBinderRoleName: roleName
        txtBinderRoleDetail: roleText
        deliveredRoleDetail: rolePicture.binding
    }

    TitledPage {
        id: page
        onBack: root.visible = false
        actions: PlainLabel { text: "راهنمای نقش‌ها"; quiet: true; leftPadding: Theme.step }

        ScrollPane {
            id: sides
            anchors.fill: parent

            HelpSide { id: deraz; title: "درازها"; tint: Theme.deraz }
            HelpSide { id: city; title: "شهروندان"; tint: Theme.citizen }
            HelpSide { id: independent; title: "مستقل‌ها"; tint: Theme.independent }
        }
    }
    ModalDialog {
        id: detail
        visible: false
        onDismissed: help.ClearRoleDetailImage()
        closeText: "بستن"

        PublicRolePicture { id: rolePicture; anchors.horizontalCenter: parent.horizontalCenter; width: 33 * Theme.step; height: width * 4 / 3 }
        Heading { id: roleName; width: parent.width; size: Theme.titleSize; centered: true }
        Paragraph { id: roleText; objectName: "roleHelpText"; width: parent.width; visible: text.length > 0; centered: true }
    }
}
