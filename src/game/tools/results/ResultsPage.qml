import QtQuick
import Dravelin.Engine
import Dravelin.Game
import Dravelin.Shell
import Dravelin.Talk
import Dravelin.Ui

// The end of a game.
Rectangle {
    id: root

    // For further buttons.
    readonly property alias entries: further

    anchors.fill: parent
    visible: false
    color: Theme.page
    onVisibleChanged: list.contentY = 0

    References { target: UIManager.instance; property Item panelResault: root }
    GameResualtManager {
        id: results
        parentInstantiate: list.rows
        templateResault: ResultRow {}
        bannerShahrvand: city
        bannerDeraz: deraz
        bannerJack: jack
        bannerZudiac: zudiac
        bannerSherlook: sherlook
        bannerOther: other
    }
    BackHandler { onBack: results.CloseWindow() }
    InputBlocker {}

    Item {
        id: banners
        width: parent.width
        height: 32 * Theme.step

        WinnerBanner { id: city; text: results.headline || "شهروندان پیروز شدند"; emblem: "location_city"; tint: Theme.citizen }
        WinnerBanner { id: deraz; text: results.headline || "درازها پیروز شدند"; emblem: "whatshot"; tint: Theme.deraz }
        WinnerBanner { id: jack; text: "جک پیروز شد"; emblem: "auto_awesome"; tint: Theme.independent }
        WinnerBanner { id: zudiac; text: "قاتل حرفه‌ای پیروز شد"; emblem: "all_out"; tint: Theme.independent }
        WinnerBanner { id: sherlook; text: "شرلوک پیروز شد"; emblem: "fingerprint"; tint: Theme.independent }
        WinnerBanner { id: other; text: results.headline; emblem: "emoji_events"; tint: Theme.independent }
        PlainLabel {
            anchors { horizontalCenter: parent.horizontalCenter; bottom: parent.bottom }
            visible: results.awaitsWorks
            text: "دریافت عملکردها…"
            size: Theme.remarkSize
            quiet: true
        }
    }
    ScrollPane {
        id: list
        anchors { left: parent.left; right: parent.right; top: banners.bottom; bottom: voice.top; margins: Theme.gap; topMargin: 0; bottomMargin: Theme.step }
        spacing: Theme.step
    }
    VoiceTray {
        id: voice
        anchors { left: parent.left; right: parent.right; bottom: further.top; margins: Theme.margin; bottomMargin: further.height > 0 ? Theme.step : 0 }
        text: MicrophoneRight.instance.hasSeat || RoomListening.instance.isListening ? "" : "شما تماشاگر این بازی بودید"
        records: false
    }
    Column {
        id: further
        anchors { left: parent.left; right: parent.right; bottom: close.top; margins: Theme.margin; bottomMargin: Theme.step }
    }
    MainButton {
        id: close
        objectName: "closeResults"
        anchors { left: parent.left; right: parent.right; bottom: parent.bottom; margins: Theme.margin }
        text: "بازگشت به صفحهٔ اصلی"
        iconName: "home"
        onClicked: results.CloseWindow()
    }
}
