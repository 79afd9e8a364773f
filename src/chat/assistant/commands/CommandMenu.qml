import QtQuick
import Dravelin.Chat
import Dravelin.Ui

// Takes no room until it is opened.
Item {
    id: root

    readonly property alias controller: menu
    required property UlmarChatTheme theme

    implicitHeight: menu.isOpen ? column.height : 0

    UlmarChatCommandMenu { id: menu }
    Rectangle { anchors.fill: parent; color: root.theme.surface }
    Column {
        id: column
        width: parent.width
        topPadding: Theme.step
        visible: menu.isOpen

        PlainLabel {
            x: Theme.gap
            width: parent.width - 2 * x
            text: menu.heading
            size: Theme.remarkSize
            color: root.theme.muted
        }
        ListView {
            objectName: "commands"
            width: parent.width
            height: count > 0 ? Theme.touch : Theme.step
            leftMargin: Theme.gap
            rightMargin: Theme.gap
            spacing: Theme.step
            orientation: ListView.Horizontal
            boundsBehavior: Flickable.StopAtBounds
            clip: true
            onVisibleChanged: if (visible) positionViewAtBeginning()
            model: menu.titles
            delegate: ChatChip {
                required property string modelData
                required property int index

                width: Math.min(300, Math.max(140, implicitWidth))
                enabled: menu.canSend
                theme: root.theme
                text: modelData
                onClicked: menu.Choose(index)
            }
        }
    }
}
