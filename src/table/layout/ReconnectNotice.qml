import QtQuick
import Dravelin.Ui

// Says that the player's own link to the room is being made again, or that the room is silent.
Card {
    id: root

    property bool isSilent

    width: notice.width + 2 * Theme.margin
    height: notice.height + Theme.margin
    visible: false
    border.color: Theme.danger

    Row {
        id: notice
        anchors.centerIn: parent
        spacing: Theme.gap

        Spinner { size: Theme.headingSize; anchors.verticalCenter: parent.verticalCenter }
        PlainLabel { text: root.isSilent ? "پاسخی از سرور نمی‌رسد؛ می‌توانید از اتاق خارج شوید." : "ارتباط قطع شد؛ در حال اتصال دوباره" }
    }
}
