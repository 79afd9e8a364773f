import QtQuick
import Dravelin.Competitions
import Dravelin.Ui

// The prizes of a public competition, or an operation of it whose outcome is open.
TitledPage {
    id: root

    readonly property alias panel: lobby
    readonly property bool isPending: lobby.view === PublicLobbyPanel.Pending
    readonly property bool isSettled: isPending && !lobby.isUnreadable && !lobby.hasOperation
    readonly property bool isCreation: lobby.view === PublicLobbyPanel.Creation
    readonly property bool showsPrizes: !isPending && !lobby.choosing
    readonly property string award: lobby.awardsWinners ? "اعطا: امتیاز برندگان" : "اعطا: امتیاز همهٔ بازیکنان"
    readonly property string tieBreak: lobby.judgesTies ? "رفع تساوی: داوری گردانندگان" : "رفع تساوی: قرعه"
    // What the page says in its present state.
    readonly property var words: isPending ? {
        title: "پیگیری درخواست رقابت",
        summary: "",
        primary: "بررسی وضعیت"
    } : lobby.choosing ? {
        title: "انتخاب کارت دستاورد",
        summary: "قیمت نهایی هنگام محاسبه از وب‌سرویس تأیید می‌شود.",
        primary: "بازگشت به جوایز"
    } : isCreation ? {
        title: "تنظیم رقابت عمومی",
        summary: "هزینهٔ پایه باید صفر باشد. بودجهٔ جوایز هنگام ساخت رزرو می‌شود.",
        primary: lobby.hasQuote ? "تأیید تنظیمات و بازگشت" : "محاسبهٔ قیمت نهایی"
    } : lobby.editable ? {
        title: "جوایز رقابت این اتاق",
        summary: "فقط شما، پرداخت‌کنندهٔ اولیه، می‌توانید جوایز را ویرایش کنید.",
        primary: lobby.hasQuote ? "تأیید و اعمال اختلاف هزینه" : "محاسبهٔ قیمت نهایی"
    } : {
        title: "جوایز رقابت این اتاق",
        summary: "جوایز این اتاق برای همه قابل مشاهده است.",
        primary: "بررسی پیش‌نیاز شروع"
    }

    visible: false
    resources: PublicLobbyPanel { id: lobby }
    title: root.words.title
    onBack: lobby.Back()

    Column {
        id: head
        width: parent.width
        height: visibleChildren.length > 0 ? implicitHeight : 0
        spacing: Theme.gap

        Paragraph {
            width: parent.width
            visible: !root.isPending
            quiet: true
            text: root.words.summary
        }
        PlainLabel {
            objectName: "prizeRules"; width: parent.width; visible: root.showsPrizes && !root.isCreation
            text: root.award + " · " + root.tieBreak; size: Theme.remarkSize; bold: true
        }
    }
    ScrollPane {
        id: prizes
        objectName: "prizeList"
        anchors { left: parent.left; right: parent.right; top: head.bottom; bottom: foot.top; topMargin: Theme.gap; bottomMargin: Theme.gap }
        visible: root.showsPrizes

        Column {
            width: parent.width
            visible: root.isCreation
            enabled: !lobby.working
            spacing: Theme.step

            component Setting: QuietButton { iconName: "sync"; size: Theme.textSize }

            Setting { objectName: "lobbyPlayers"; width: parent.width; text: "تعداد بازیکنان: " + lobby.players; onClicked: lobby.NextPlayers() }
            EvenRow {
                width: parent.width
                spacing: Theme.step

                Setting { objectName: "lobbyAward"; text: root.award; onClicked: lobby.NextAward() }
                Setting { objectName: "lobbyTie"; text: root.tieBreak; onClicked: lobby.NextTieBreak() }
            }
        }
        Repeater { model: lobby.prizes; PrizeView { panel: lobby } }
        QuietButton {
            objectName: "addPrize"; width: parent.width; visible: lobby.editable
            enabled: lobby.canAdd && !lobby.working; text: "افزودن جایزه"; iconName: "add"; size: Theme.textSize
            onClicked: lobby.Add()
        }
    }
    ListFaces {
        anchors.fill: prizes
        visible: lobby.choosing
        count: cards.count
        emptyText: "کارتی در این صفحه نیست."
        emptyIcon: "style"

        ScrollList {
            id: cards
            objectName: "cardList"
            anchors.fill: parent
            spacing: Theme.step
            model: lobby.cards
            delegate: PublicCardRow {
                required property var record

                objectName: "card" + record.id
                subject: record.id
                enabled: !lobby.working
                text: record.name
                detail: "هزینهٔ کارت: " + record.price + " الماس"
                artwork: record.artwork
                onClicked: lobby.ChooseCard(record.id)
            }
        }
    }
    EmptyState {
        anchors.centerIn: prizes
        visible: root.isPending
        iconName: lobby.isUnreadable ? "error" : lobby.hasOperation ? "hourglass_empty" : "check"
        tint: lobby.isUnreadable ? Theme.danger : Theme.accent
        text: lobby.isUnreadable ? "درخواست مالی جدید متوقف است؛ برای بررسی درخواست قبلی با پشتیبانی تماس بگیرید."
            : lobby.hasOperation ? "پیش از درخواست تازه، نتیجهٔ عملیات قبلی باید مشخص شود." : lobby.status
    }
    Column {
        id: foot
        anchors.bottom: parent.bottom
        width: parent.width
        spacing: Theme.gap

        Paragraph {
            objectName: "lobbyStatus"
            width: parent.width
            visible: text !== "" && !root.isSettled
            text: lobby.status
            centered: true
        }
        EvenRow {
            width: parent.width
            visible: lobby.choosing
            enabled: !lobby.working

            QuietButton {
                objectName: "previousCards"; enabled: lobby.page > 1
                text: "قبلی"; iconName: "chevron_right"; size: Theme.textSize
                onClicked: lobby.ShowCards(lobby.page - 1)
            }
            QuietButton {
                objectName: "nextCards"; enabled: lobby.hasNextPage
                text: "بعدی"; iconName: "chevron_left"; size: Theme.textSize
                onClicked: lobby.ShowCards(lobby.page + 1)
            }
        }
        MainButton {
            objectName: "lobbyPrimary"
            width: parent.width
            enabled: !root.isPending || lobby.hasOperation
            busy: lobby.working
            text: root.words.primary
            onClicked: lobby.PrimaryAction()
            // Its second press would pay a price that nobody has read yet.
            onDoubleClicked: {}
        }
        EvenRow {
            width: parent.width
            enabled: !lobby.working

            QuietButton {
                objectName: "lobbySecondary"
                visible: root.isPending ? lobby.hasOperation : !root.isCreation && !lobby.choosing
                text: root.isPending ? "تلاش مجدد همان درخواست" : "تازه‌سازی جوایز"
                size: Theme.textSize
                onClicked: lobby.SecondaryAction()
            }
            QuietButton {
                objectName: "cancelCompetition"
                visible: root.isPending ? lobby.isCreation : !root.isCreation && lobby.editable && !lobby.choosing
                text: root.isPending ? (lobby.confirmsCancel ? "تأیید لغو ساخت و بازپرداخت" : "لغو ساخت و بازپرداخت")
                    : lobby.confirmsCancel ? "تأیید بستن اتاق و بازپرداخت" : "لغو رقابت و بستن اتاق"
                tint: Theme.danger
                size: Theme.textSize
                onClicked: lobby.CancelAction()
                onDoubleClicked: {}
            }
        }
    }
}
