import QtQuick
import Dravelin.Ui

// What the chat windows are drawn with, in both palettes.
Row {
    id: root

    anchors.fill: parent

    component Half: Item {
        id: half

        property alias mode: colours.mode

        width: root.width / 2
        height: root.height

        UlmarChatTheme { id: colours; rememberSelection: false }
        UlmarChatBackdrop { anchors.fill: parent; isDark: colours.isDark }
        UlmarChatWallpaper { anchors.fill: parent; color: colours.pattern }
        Column {
            anchors.fill: parent
            spacing: Theme.gap

            Rectangle {
                width: parent.width
                height: 2 * Theme.touch
                color: colours.header

                Flow {
                    anchors { fill: parent; margins: Theme.gap }
                    spacing: Theme.gap

                    Repeater {
                        model: 9
                        UlmarChatIcon {
                            required property int index
                            width: 72
                            height: 72
                            kind: index
                            color: index === UlmarChatIcon.Error ? colours.error : colours.headerText
                        }
                    }
                }
            }
            Row {
                x: Theme.gap

                ChatChip { theme: colours; text: "راهنما" }
                ChatChip { theme: colours; text: "دستورات"; enabled: false }
                ChatIconButton { theme: colours; kind: UlmarChatIcon.Send; ground: colours.accent; tint: colours.onAccent }
            }
            Repeater {
                model: ["سلام", "فهرست بازی‌های امشب را می‌خواهم، و اینکه کدام میز هنوز جای خالی دارد.", "W".repeat(90)]

                UlmarChatBubbleLayout {
                    id: bubble
                    required property string modelData
                    required property int index
                    width: half.width
                    theme: colours
                    outgoing: index === 1
                    bodyWidth: body.implicitWidth

                    Text {
                        id: body
                        anchors.left: parent.left
                        width: bubble.textWidth
                        text: bubble.modelData
                        textFormat: Text.PlainText
                        wrapMode: Text.Wrap
                        font.pixelSize: Theme.textSize
                        color: colours.text
                    }
                    Text {
                        text: "21:40"
                        textFormat: Text.PlainText
                        font.pixelSize: Theme.remarkSize
                        color: bubble.outgoing ? colours.outgoingMuted : colours.messageMuted
                    }
                }
            }
        }
    }

    Half { mode: UlmarChatTheme.Dark }
    Half { mode: UlmarChatTheme.Light }
}
