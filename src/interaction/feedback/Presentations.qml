import QtQuick
import Dravelin.Interaction
import Dravelin.Ui

// What a newer game tells over its table.
Item {
    id: root

    property Item noticeLayer: root

    anchors.fill: parent

    InteractionPresentationPlayer { message: presentation.view; inquiry: answer.view; loopback: notice.view }
    MessageWindow { id: presentation; place: 0.45 }
    MessageWindow { id: answer; place: 0.65; iconName: "policy"; tint: Theme.independent }
    MessageWindow { id: notice; parent: root.noticeLayer; place: 0.12; iconName: "notifications"; tint: Theme.gem }
}
