import QtQuick
import Dravelin.Game
import Dravelin.Media
import Dravelin.Table
import Dravelin.Ui

// The actions on a tapped member, and over them the form of a timed ban.
Item {
    readonly property alias entries: tiles
    readonly property alias moderatorEntries: moderation

    anchors.fill: parent

    component HardTile: ActionTile { tint: Theme.danger; ink: Theme.danger }

    ModalDialog {
        visible: false
        resources: UserPropertiesManager {
            id: actions
            txtDisplayname: heading
            imgAvatar: avatar
            itemProfileUser: profile
            viewClan: clan
            itemReport: report
            itemMicClose: micClose
            itemMicDisallow: micDisallow
            itemMicAllow: micAllow
            itemRemoveFromRoom: remove
            itemKick: kick
            itemUnjoin: unjoin
            itemSetAdGod: appoint
            itemRemoveFromGod: dismiss
            itemBanLimmit: timedBan
            itemKill: kill
            itemLive: revive
            itemAddToVoipGroup: groupAdd
            itemRemoveFromVoipGroup: groupRemove
            itemBoostMicOn: boostOn
            itemBoostMicOff: boostOff
            itemEnableBlockMessage: block
            itemDisableBlockMessage: unblock
            itemChangeSeat: seatForm
            dropdownChangeSeat: destination
            panelAge: ageForm
            inputFieldAge: age
            panelBanLimit: banForm
            txtBanLimitHours: hours
            txtBanLimitDalil: reason
            tglCloseAppBanLimit: closeApp
        }
        onDismissed: actions.Close()
        onVisibleChanged: age.text = ""

        Item {
            id: heading

            property string text

            width: parent.width
            height: Theme.touch
            clip: true

            DeliveredPicture { id: avatar; fallback: Placeholders.avatar; anchors.left: parent.left; width: Theme.touch; height: width }
            Column {
                anchors { left: avatar.right; right: close.left; margins: Theme.gap; verticalCenter: parent.verticalCenter }

                RichLabel { width: parent.width; source: heading.text; size: Theme.headingSize; bold: true }
                PlainLabel {
                    width: parent.width
                    text: actions.seat >= TableMetrics.firstModerator && actions.seat < TableMetrics.firstFurther
                          ? "گرداننده" : "صندلی " + (actions.seat + 1)
                    size: Theme.remarkSize
                    quiet: true
                }
            }
            IconButton { id: close; anchors.right: parent.right; iconName: "close"; onClicked: actions.Close() }
        }
        TileGrid {
            id: tiles

            ActionTile { id: profile; text: "پروفایل"; iconName: "person"; tint: Theme.gem; onClicked: actions.ViewProfileUser() }
            ActionTile { id: clan; text: "کلن"; iconName: "shield"; onClicked: actions.ViewClan() }
            ActionTile { id: report; text: "گزارش"; iconName: "flag"; tint: Theme.accent; onClicked: actions.Report() }
            ActionTile { id: appoint; text: "تعیین گرداننده"; iconName: "star"; tint: Theme.independent; onClicked: actions.SetAsGod() }
            ActionTile { id: dismiss; text: "عزل گرداننده"; iconName: "star_border"; tint: Theme.independent; onClicked: actions.RemoveFromGod() }
            ActionTile { id: micAllow; text: "اجازهٔ صحبت"; iconName: "record_voice_over"; onClicked: actions.MicAllow() }
            ActionTile { id: micDisallow; text: "منع صحبت"; iconName: "voice_over_off"; onClicked: actions.MicDisallow() }
            ActionTile { id: micClose; text: "بستن میکروفن"; iconName: "mic_off"; onClicked: actions.MicClose() }
            ActionTile { id: groupAdd; text: "ورود به گروه صدا"; iconName: "group_add"; onClicked: actions.AddToVoipgroup() }
            ActionTile { id: groupRemove; text: "خروج از گروه صدا"; iconName: "group_remove"; onClicked: actions.RemoveFromVoipgroup() }
            ActionTile { id: boostOn; text: "تقویت صدا"; iconName: "volume_up"; onClicked: actions.SetBoosMic(true) }
            ActionTile { id: boostOff; text: "لغو تقویت صدا"; iconName: "volume_down"; onClicked: actions.SetBoosMic(false) }
            ActionTile { id: block; text: "منع پیام"; iconName: "speaker_notes_off"; onClicked: actions.EnableBlockMessage() }
            ActionTile { id: unblock; text: "اجازهٔ پیام"; iconName: "speaker_notes"; onClicked: actions.DisableBlockMessage() }
            ActionTile { id: revive; text: "زنده کردن"; iconName: "healing"; tint: Theme.success; onClicked: actions.Live() }
            ActionTile { id: unjoin; text: "خالی کردن صندلی"; iconName: "event_seat"; onClicked: actions.Unjoin() }
        }
        PlainLabel { width: parent.width; visible: moderation.height > 0; text: "گرداندن بازی"; size: Theme.remarkSize; quiet: true }
        TileGrid { id: moderation }
        EvenRow {
            id: seatForm
            width: parent.width

            DropDown { id: destination; model: Array.from({length: TableMetrics.firstModerator}, (_, seat) => "صندلی " + (seat + 1)) }
            QuietButton { text: "جابه‌جایی"; iconName: "swap_horiz"; onClicked: actions.ChangeSeat() }
        }
        EvenRow {
            id: ageForm
            width: parent.width

            InputField { id: age; objectName: "memberAge"; placeholderText: "سن"; leftToRight: true; onAccepted: actions.SetAge() }
            QuietButton { text: "ثبت سن"; onClicked: actions.SetAge() }
        }
        // They ask nothing, so no finger that means another tile may meet them.
        TileGrid {
            topPadding: Theme.gap

            HardTile { id: kill; text: "حذف از بازی"; iconName: "highlight_off"; onClicked: actions.Kill() }
            HardTile { id: remove; text: "بیرون کردن"; iconName: "exit_to_app"; onClicked: actions.RemoveFromRoom() }
            HardTile { id: kick; text: "اخراج و منع ورود"; iconName: "block"; onClicked: actions.KickFromRoom() }
            HardTile { id: timedBan; text: "محدود کردن حساب"; iconName: "gavel"; onClicked: actions.BanLimmit() }
        }
    }
    PopupDialog {
        id: banForm
        title: "محدود کردن حساب"
        iconName: "gavel"
        tint: Theme.danger
        onVisibleChanged: hours.text = reason.text = ""
        buttons: MainButton { text: "محدود کردن"; tint: Theme.danger; onClicked: actions.ConfirmBanLimit() }
        closeText: "انصراف"

        RichLabel { width: parent.width; source: actions.banTargetName; bold: true; centered: true }
        InputField { id: hours; objectName: "banHours"; startsFocused: true; width: parent.width; placeholderText: "مدت (ساعت)"; leftToRight: true }
        InputField { id: reason; objectName: "banReason"; width: parent.width; placeholderText: "دلیل"; onAccepted: actions.ConfirmBanLimit() }
        CheckToggle { id: closeApp; width: parent.width; text: "برنامهٔ او بسته شود" }
    }
}
