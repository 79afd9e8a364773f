import QtQuick
import Dravelin.App
import Dravelin.Engine
import Dravelin.Services
import Dravelin.Shell
import Dravelin.Ui

TitledPage {
    id: root

    title: "ساخت حساب"

    component Field: FormField { formMessage: message; onAccepted: proceed.clicked() }

    References {
        target: UIManager.instance
        property Item panelRegister: root
        property Item txtRegisterUsername: username
        property Item txtRegisterPassword: password
        property Item txtRegisterName: name
        property Item txtRegisterNumber: mobile
        property Item txtRegisterRefral: referral
        property Item txtAge: age
        property Item txtCodeGroup: group
        property Item tgRegisterMan: gender.first
        property Item txtRegisterMessage: message
    }

    ScrollPane {
        anchors { left: parent.left; right: parent.right; top: parent.top; bottom: footer.top; bottomMargin: Theme.gap }

        ColumnCard {
            SectionTitle { text: "برای ورود" }
            Field {
                id: username; objectName: "registerUsername"; startsFocused: true
                placeholderText: "نام کاربری (دست‌کم پنج نویسه)"; iconName: "person"; leftToRight: true
            }
            Field { id: password; objectName: "registerPassword"; placeholderText: "رمز عبور (دست‌کم هشت نویسه)"; iconName: "lock"; password: true }
            MobileField { id: mobile; objectName: "registerMobile"; formMessage: message; onAccepted: proceed.clicked() }
        }
        ColumnCard {
            SectionTitle { text: "سر میز" }
            Field { id: name; objectName: "registerName"; placeholderText: "نام نمایشی (دست‌کم پنج نویسه)"; iconName: "badge" }
            EvenRow {
                width: parent.width

                Field { id: age; objectName: "registerAge"; placeholderText: "سن"; iconName: "cake"; digits: true }
                TogglePair { id: gender; firstText: "آقا"; secondText: "خانم"; checked: true }
            }
        }
        ColumnCard {
            SectionTitle { text: "اگر دارید" }
            EvenRow {
                width: parent.width

                Field { id: referral; objectName: "registerReferral"; placeholderText: "کد معرف"; iconName: "redeem"; digits: true }
                Field { id: group; objectName: "registerGroup"; placeholderText: "کد گروه"; iconName: "groups"; leftToRight: true }
            }
        }
    }
    Column {
        id: footer
        anchors.bottom: parent.bottom
        width: parent.width
        spacing: Theme.gap

        FormMessage { id: message }
        MainButton {
            id: proceed
            objectName: "requestCode"
            width: parent.width
            text: "دریافت کد پیامک"
            onClicked: MorvaneService.instance.RegisterStart()
        }
    }
}
