import QtQuick
import Dravelin.Ui

// Every control of the kit on one page.
TitledPage {
    title: "جعبه‌ابزار"
    actions: [
        IconButton { iconName: "search" },
        IconButton { iconName: "notifications"; checkable: true; checked: true }
    ]

    ScrollPane {
        objectName: "pane"
        anchors.fill: parent

        Row {
            anchors.left: parent.left
            spacing: Theme.step

            CurrencyChip { kind: CurrencyChip.Cup; text: "1240" }
            CurrencyChip { kind: CurrencyChip.Gem; text: "85" }
            CurrencyChip { kind: CurrencyChip.Key; text: "3" }
            Spinner { size: parent.children[0].height }
        }
        TabStrip { objectName: "tabs"; width: parent.width; titles: ["امروز", "این هفته", "همیشه"] }
        ColumnCard {
            InputField { objectName: "user"; width: parent.width; iconName: "person"; leftToRight: true; placeholderText: "نام کاربری" }
            InputField { objectName: "password"; width: parent.width; iconName: "lock"; password: true; text: "secret" }
            EvenRow {
                width: parent.width

                MainButton { objectName: "enter"; text: "ورود"; iconName: "login" }
                QuietButton { text: "ثبت نام" }
            }
        }
        ListRow {
            text: "A very long Latin name that has to stay inside its box <img src=x>"
            detail: "۱۲ بازیکن، سناریوی تکاور"
            iconName: "groups"
            chevron: true
        }
        ListRow { text: "میز دوستان"; iconName: "star"; highlighted: true; CurrencyChip { text: "20" } }
        EvenRow {
            width: parent.width

            TogglePair { objectName: "pair"; checked: true }
            DropDown { objectName: "choice"; model: ["تکاور", "مذاکره", "بازپرس"] }
        }
        ValueSlider { objectName: "slider"; width: parent.width; value: 0.3 }
        ProgressLine { width: parent.width; value: 0.7; tint: Theme.success }
        SwitchToggle { width: parent.width; text: "حالت استریم"; checked: true }
        CheckToggle { width: parent.width; text: "مرا به خاطر بسپار"; checked: true }
        EvenRow {
            width: parent.width

            MainButton { objectName: "busy"; text: "ذخیره"; busy: true }
            MainButton { text: "حذف"; tint: Theme.danger }
            QuietButton { text: "غیرفعال"; enabled: false }
        }
        Row {
            anchors.left: parent.left
            spacing: Theme.step

            ChoiceChip { text: "همه"; checked: true }
            ChoiceChip { text: "رمزدار"; iconName: "lock" }
            LinkButton { text: "رمز را فراموش کرده‌ام" }
        }
        InputField { width: parent.width; text: "نام نمایشی"; invalid: true }
        RichLabel { width: parent.width; source: "<color=#FF7A7A80>دراز</color> و <b><size=60>شهروند</size></b> 1<2 & 3" }
        Paragraph { width: parent.width; text: "شب که می‌شود همه چشم‌ها را می‌بندند و هر نقش به نوبت بیدار می‌شود تا کارش را بکند." }
        ListFaces { objectName: "faces"; width: parent.width; height: 5 * Theme.touch; error: "ارتباط با سرور برقرار نشد." }
    }
}
