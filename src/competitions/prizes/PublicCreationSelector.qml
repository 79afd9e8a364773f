import QtQuick
import Dravelin.Competitions
import Dravelin.Ui

// What kind of room is being made, for the page that makes it.
Column {
    id: root

    required property PublicLobbyBridge bridge
    readonly property bool isLocked: bridge.isKindLocked
    readonly property bool isOrdinary: !bridge.isPublicSelected && !bridge.isOfficialSelected

    width: parent ? parent.width : 0
    spacing: Theme.step

    component Kind: Segment { width: parent.width / 3; height: parent.height }

    SegmentTrack {
        width: parent.width

        Row {
            anchors.fill: parent

            Kind { objectName: "friendlyRoom"; text: "دوستانه"; chosen: root.isOrdinary; enabled: !root.isLocked; onClicked: root.bridge.Select(false) }
            Kind {
                objectName: "publicRoom"; text: "رقابت عمومی"; chosen: root.bridge.isPublicSelected
                enabled: root.bridge.isPublicEnabled && !root.isLocked
                onClicked: root.bridge.Select(true)
            }
            Kind {
                objectName: "officialRoom"; text: "رقابت رسمی"; chosen: root.bridge.isOfficialSelected
                enabled: root.bridge.isOfficialEnabled && !root.isLocked
                onClicked: root.bridge.SelectOfficial()
            }
        }
    }
    Paragraph {
        width: parent.width
        size: Theme.remarkSize
        quiet: true
        text: root.bridge.isOfficialSelected ? "رویداد رسمی مجاز را از تنظیمات انتخاب کنید؛ قوانین همان رویداد اعمال می‌شوند."
            : root.isLocked ? "یک درخواست در انتظار تعیین وضعیت است."
            : !root.bridge.isPublicEnabled ? "رقابت عمومی روی این سرور فعال نیست."
            : root.bridge.isStartEnabled ? "جوایز رقابت عمومی را پیش از ساخت تنظیم کنید." : "شروع بازی عمومی روی این سرور هنوز فعال نیست."
    }
    QuietButton {
        objectName: "configureKind"
        width: parent.width
        visible: !root.isOrdinary && !root.isLocked
        text: root.bridge.isOfficialSelected ? "انتخاب رویداد" : "تنظیم جوایز"
        iconName: "emoji_events"
        size: Theme.textSize
        onClicked: root.bridge.Configure()
    }
    QuietButton {
        objectName: "pendingKind"; width: parent.width; visible: root.isLocked
        text: "پیگیری درخواست قبلی"; iconName: "hourglass_empty"; size: Theme.textSize
        onClicked: root.bridge.OpenAnyPending()
    }
}
