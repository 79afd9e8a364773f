import QtQuick
import Dravelin.Competitions
import Dravelin.Ui

// What one rank wins. Its payer edits it here; everybody else reads it.
ColumnCard {
    id: root

    required property var record
    required property PublicLobbyPanel panel
    readonly property bool editable: panel.editable

    // What was typed goes when it was no amount, or when another prize has come to stand here.
    function refill() {
        for (const [field, text] of [[amount, String(record.diamonds)], [title, record.title]])
            if (field.text !== text)
                field.text = text
    }

    objectName: "prize" + record.rank
    padding: Theme.gap
    enabled: !panel.working
    Component.onCompleted: refill()

    Connections { target: root.panel; function onRendered() { root.refill() } }

    component Tool: IconButton { visible: root.editable; tint: Theme.quietText }

    Item {
        width: parent.width
        height: Theme.touch

        PlainLabel {
            id: rank
            anchors { left: parent.left; verticalCenter: parent.verticalCenter }
            text: "جایگاه " + root.record.rank; bold: true; color: Theme.accent
        }
        LinkButton {
            objectName: "prizeType"
            anchors { left: rank.right; leftMargin: Theme.step }
            visible: root.editable
            text: root.record.typeName
            iconName: "sync"
            tint: Theme.text
            onClicked: root.panel.NextType(root.record.rank)
        }
        Row {
            anchors.right: parent.right
            height: parent.height

            CurrencyChip { anchors.verticalCenter: parent.verticalCenter; visible: !root.editable && root.record.hasDiamonds; text: root.record.diamonds }
            Tool { objectName: "prizeUp"; enabled: root.record.rank > 1; iconName: "arrow_upward"; onClicked: root.panel.Move(root.record.rank, -1) }
            Tool {
                objectName: "prizeDown"; enabled: root.record.rank < root.record.count; iconName: "arrow_downward"
                onClicked: root.panel.Move(root.record.rank, +1)
            }
            Tool { objectName: "prizeRemove"; enabled: root.record.count > 1; iconName: "delete"; onClicked: root.panel.Remove(root.record.rank) }
        }
    }
    PublicCardRow {
        objectName: "prizeCard"
        visible: root.record.hasCard
        enabled: root.editable
        text: root.record.cardName
        detail: root.editable ? "" : root.record.title
        artwork: root.record.artwork
        chevron: root.editable
        onClicked: root.panel.PickCard(root.record.rank)
    }
    EvenRow {
        width: parent.width
        visible: root.editable

        component Field: Column {
            property alias caption: label.text
            default property alias field: place.data

            spacing: Theme.step / 2

            PlainLabel { id: label; width: parent.width; size: Theme.remarkSize; quiet: true }
            Item { id: place; width: parent.width; height: Theme.touch }
        }

        Field {
            visible: root.record.hasDiamonds
            caption: "الماس جایزه"

            FormField {
                id: amount
                objectName: "prizeDiamonds"
                digits: true
                iconName: "diamond"
                onTextEdited: root.panel.TypeDiamonds(root.record.rank, text)
                onEditingFinished: root.panel.EndTyping()
            }
        }
        Field {
            visible: root.record.hasCard
            caption: "عنوان دلخواه کارت"

            FormField {
                id: title
                objectName: "prizeTitle"
                onTextEdited: root.panel.TypeTitle(root.record.rank, text)
                onEditingFinished: root.panel.EndTyping()
            }
        }
    }
}
