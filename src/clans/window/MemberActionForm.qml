import QtQuick
import Dravelin.Clans
import Dravelin.Ui

// The form for a reward to a clan's member, or for what the member looks after.
ModalDialog {
    id: root

    required property ClanMemberActions actions
    readonly property alias controller: dialog
    readonly property bool isLocked: dialog.busy || dialog.pending || dialog.reviewed

    visible: false
    resources: ClanMemberActionDialog { id: dialog; amount: fields.item?.amount ?? null; responsibility: fields.item?.responsibility ?? null }
    title: dialog.heading
    message: dialog.editingTitle ? "این عنوان فقط مسئولیت عضو را نمایش می‌دهد و سطح دسترسی او را تغییر نمی‌دهد. برای پاک کردن، کادر را خالی بگذارید."
           : dialog.givesVip ? "این اعطا از سهمیه کلن است و نقش داخلی عضو یا اشتراک پولی را تغییر نمی‌دهد. "
             + "شرایط فعالیت و محدودیت‌ها در سرور بررسی می‌شوند؛ دوره تثبیت ۶۰ روز است."
           : "الماس از خزانه همین کلن به موجودی عضو منتقل می‌شود. موجودی نهایی را سرور تعیین می‌کند."
    onDismissed: dialog.Back()
    buttons: [
        QuietButton {
            objectName: "recoverReward"; visible: dialog.pending; enabled: dialog.canRecover; text: "بررسی نتیجه"
            onClicked: root.actions.Recover()
        },
        QuietButton { objectName: "leaveReward"; text: dialog.reviewed && !dialog.pending ? "ویرایش مقادیر" : "بازگشت"; onClicked: dialog.Back() }
    ]

    // Made when it is first seen, since the clan's page makes the form with it.
    Loader {
        id: fields
        width: parent.width
        active: visible || item
        sourceComponent: Column {
            readonly property alias amount: gems
            readonly property alias responsibility: title

            spacing: Theme.gap

            TabStrip {
                objectName: "rewardKinds"
                width: parent.width
                visible: !dialog.editingTitle && !dialog.pending && dialog.canAssign
                enabled: !dialog.busy
                titles: ["الماس", "کاربر ویژه"]
                onActivated: index => dialog.Choose(index === 1)

                Binding on currentIndex { value: dialog.givesVip ? 1 : 0 }
            }
            InputField {
                id: gems
                objectName: "rewardGems"
                width: parent.width
                visible: !dialog.editingTitle && !dialog.givesVip
                enabled: !root.isLocked
                leftToRight: true
                inputMethodHints: Qt.ImhDigitsOnly
                iconName: "diamond"
                placeholderText: "تعداد الماس"
                onAccepted: root.actions.Confirm()
            }
            InputField {
                id: title
                objectName: "responsibility"
                width: parent.width
                visible: dialog.editingTitle
                enabled: !root.isLocked
                placeholderText: "بدون مسئولیت"
                onAccepted: root.actions.Confirm()
            }
            Row {
                width: parent.width
                visible: dialog.givesVip && !dialog.pending
                spacing: Theme.step

                DropDown {
                    objectName: "freeQuotas"
                    width: parent.width - (more.visible ? more.width + parent.spacing : 0)
                    enabled: !root.isLocked && count > 0
                    model: dialog.quotas.length > 0 ? dialog.quotas : ["سهمیه آزادی نیست"]
                    onActivated: index => dialog.ChooseQuota(index)

                    Binding on currentIndex { value: dialog.quota }
                }
                QuietButton {
                    id: more; objectName: "moreQuotas"; visible: dialog.hasMoreQuotas
                    enabled: !root.isLocked; text: "بیشتر"
                    onClicked: root.actions.MoreQuotas()
                }
            }
            Card {
                width: parent.width
                height: preview.height + 2 * Theme.gap
                visible: dialog.preview !== ""
                raised: true

                Paragraph {
                    id: preview
                    objectName: "rewardPreview"
                    anchors { left: parent.left; right: parent.right; verticalCenter: parent.verticalCenter; margins: Theme.gap }
                    text: dialog.preview
                    centered: true
                    color: Theme.accent
                }
            }
            FormMessage { objectName: "rewardProblem"; text: dialog.problem }
            Paragraph { objectName: "rewardStatus"; width: parent.width; visible: text !== ""; text: dialog.status; centered: true; size: Theme.remarkSize }
            LinkButton {
                objectName: "putRewardAside"
                anchors.horizontalCenter: parent.horizontalCenter
                visible: dialog.pending && root.actions.canPutAside
                enabled: !dialog.busy
                text: "کنار گذاشتن این درخواست"
                onClicked: root.actions.PutAside()
            }
            MainButton {
                objectName: "confirmReward"
                width: parent.width
                enabled: dialog.canConfirm || dialog.busy
                busy: dialog.busy
                text: dialog.pending ? "تلاش مجدد همین عملیات"
                    : dialog.reviewed ? "تأیید و انجام"
                    : dialog.editingTitle ? "بررسی عنوان" : "بررسی و ادامه"
                onClicked: root.actions.Confirm()
                // Its second press would confirm what nobody has read yet.
                onDoubleClicked: {}
            }
        }
    }
}
