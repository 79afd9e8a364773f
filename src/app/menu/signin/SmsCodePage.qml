import QtQuick
import Dravelin.Engine
import Dravelin.Services
import Dravelin.Shell
import Dravelin.Ui

TitledPage {
    id: root

    title: "تأیید شماره"
    onBack: UIManager.instance.BackToChangeNumber()

    References {
        target: UIManager.instance
        property Item panelRegisterFinall: root
        property Item txtRegisterFinallMobile: mobile
        property Item txtRegisterFinallCode: code
        property Item txtRegisterFianllMesage: message
    }

    ColumnCard {
        y: Theme.touch
        padding: Theme.margin

        IconBadge { anchors.horizontalCenter: parent.horizontalCenter; name: "sms"; size: 1.5 * Theme.touch }
        Paragraph { width: parent.width; text: "کدی را که به این شماره پیامک شد وارد کنید."; quiet: true; centered: true }
        Heading { id: mobile; width: parent.width; centered: true }
        FormField {
            id: code; objectName: "smsCode"; startsFocused: true
            placeholderText: "کد پیامک"; iconName: "pin"; digits: true; formMessage: message
            onAccepted: finish.clicked()
        }
        FormMessage { id: message }
        MainButton {
            id: finish
            objectName: "finishRegistration"
            width: parent.width
            text: "ساخت حساب"
            onClicked: MorvaneService.instance.RegisterFinall()
        }
        LinkButton { width: parent.width; text: "تغییر شماره یا دریافت دوبارهٔ کد"; onClicked: root.back() }
    }
}
