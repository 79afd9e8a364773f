import QtQuick
import Dravelin.Media
import Dravelin.Shop
import Dravelin.Ui

ModalDialog {
    id: root

    readonly property alias controller: dialog

    visible: false
    resources: CustomizationShopDialog { id: dialog }
    title: "این آیتم را می‌خرید؟"
    onDismissed: dialog.Close()
    buttons: [
        MainButton {
            objectName: "buy"
            text: "خرید"
            enabled: dialog.stickerPack >= 0 ? stickers.isLoaded : picture.isLoaded && (dialog.emoji < 0 || playing.isPlaying)
            onClicked: dialog.Accept()
        },
        QuietButton { text: "انصراف"; onClicked: dialog.Close() }
    ]

    Item {
        id: stage
        anchors.horizontalCenter: parent.horizontalCenter
        visible: dialog.stickerPack < 0
        width: 30 * Theme.step
        height: width

        // Hidden while an emoji plays. The picture would be unloaded with it, and nothing is sold without its picture.
        Item { id: still }
        DeliveredPicture { id: picture; anchors.fill: parent; opacity: still.visible ? 1 : 0; key: dialog.picture }
        LoopingEmoji { id: playing; root: stage; placeholder: still; emoji: dialog.emoji }
    }
    Paragraph { width: parent.width; visible: playing.hasFailed; centered: true; text: "خطا در بارگذاری تصویر؛ دوباره تلاش کنید." }
    StickerGrid { id: stickers; visible: dialog.stickerPack >= 0; width: parent.width; height: 3 * cellHeight; pack: dialog.stickerPack }
    CurrencyChip { anchors.horizontalCenter: parent.horizontalCenter; kind: CurrencyChip.Gem; text: dialog.price }
}
