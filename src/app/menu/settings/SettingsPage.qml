import QtQuick
import Dravelin.App
import Dravelin.Engine
import Dravelin.Shell
import Dravelin.Talk
import Dravelin.Ui

TitledPage {
    id: root

    // For further ColumnCards.
    readonly property alias entries: further
    readonly property alias quickAccessOpacity: quickAccess.slider
    property alias hasQuickAccess: quickAccess.visible
    // How much of the page lies under something else, from below.
    property real covered: 0

    title: "تنظیمات"
    onBack: visible = false
    onVisibleChanged: pane.contentY = 0

    References {
        target: UIManager.instance
        property Item panelSettings: root
        property Item sliderMusic: music.slider
        property Item sliderRavi: narrator.slider
        property Item sliderFx: effects.slider
    }
    SettingsSwitches {
        id: switches
        toggleResolationMax: resolution.first
        toggleAutoMicOn: autoMic.first
        toggleAutoGainDefault: gain.first
        toggleAutoConfirmOn: autoConfirm.first
        toggleLikeButtonOn: like.first
        toggleBatterySaveOn: battery.first
        toggleStreamModeOn: stream.first
        toggleEnableMessageNotificationOn: notifications.first
    }
    SharedVoiceSettingsPanel { id: voice; toggleAutoGainDefault: gain.first; hardwareOn: hardware.first }
    ScrollPane {
        id: pane
        anchors { fill: parent; bottomMargin: Math.max(0, root.covered - root.padding) }

        ColumnCard {
            spacing: 0

            SectionTitle { text: "صدا" }
            VolumeRow { id: music; text: "موسیقی"; iconName: "music_note"; onMoved: MusicPlayer.instance.SetVolume() }
            VolumeRow { id: narrator; text: "راوی"; iconName: "record_voice_over"; onMoved: Narator.instance.SetVolume() }
            VolumeRow { id: effects; text: "جلوه‌ها"; iconName: "volume_up"; onMoved: FxPlayer.instance.SetVolume() }
        }
        ColumnCard {
            spacing: Theme.step

            SectionTitle { text: "بازی" }
            SwitchRow { id: autoMic; objectName: "autoMic"; text: "باز شدن خودکار میکروفن"; onToggled: switches.SetAutoMic() }
            SwitchRow { id: gain; objectName: "gain"; text: "تقویت صدای میکروفن"; onToggled: switches.SetAutoGain() }
            SwitchRow {
                id: hardware
                objectName: "btnHardwareAGC"
                text: "تنظیم خودکار بلندی صدا"
                onToggled: voice.SetHardware()
            }
            SwitchRow { id: autoConfirm; objectName: "autoConfirm"; text: "تأیید خودکار انتخاب‌ها"; onToggled: switches.SetAutoConfirm() }
            SwitchRow { id: like; objectName: "like"; text: "دکمهٔ لایک"; onToggled: switches.SetLikeButton() }
            SwitchRow { id: stream; objectName: "stream"; text: "حالت استریم"; onToggled: switches.SetStreamMode() }
        }
        ColumnCard {
            spacing: Theme.step

            SectionTitle { text: "دستگاه" }
            SwitchRow {
                id: resolution
                objectName: "resolution"
                text: "اندازهٔ تصویر"
                firstText: "کامل"
                secondText: "کوچک"
                onToggled: switches.ChangeResolation()
            }
            SwitchRow { id: battery; objectName: "battery"; text: "صرفه‌جویی در باتری"; onToggled: switches.SetBatterySave() }
            SwitchRow { id: notifications; objectName: "notifications"; text: "اعلان پیام‌ها"; onToggled: switches.SetNotificationMode() }
            VolumeRow { id: quickAccess; objectName: "quickAccessOpacity"; visible: false; text: "پررنگی دکمهٔ شناور"; iconName: "opacity" }
        }
        Column { id: further; width: parent.width; spacing: Theme.gap }
        LinkCards {}
    }
}
