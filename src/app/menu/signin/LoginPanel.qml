import QtQuick
import Dravelin.App
import Dravelin.Engine
import Dravelin.Services
import Dravelin.Shell
import Dravelin.Ui

Item {
    id: root

    signal registrationChosen
    signal forgotPasswordChosen
    signal banCheckChosen

    anchors.fill: parent

    References {
        target: UIManager.instance
        property Item panelLogin: root
        property Item txtLoginUsername: username
        property Item txtLoginPassword: password
        property Item txtLoginMessage: message
    }
    Entrance { id: entrance }

    Column {
        anchors { left: parent.left; right: parent.right; margins: Theme.margin; verticalCenter: parent.verticalCenter }
        spacing: Theme.margin
        opacity: entrance.progress

        GameTitle {}
        ColumnCard {
            padding: Theme.margin
            radius: 2 * Theme.radius

            FormField {
                id: username
                objectName: "loginUsername"
                startsFocused: true
                placeholderText: "نام کاربری"
                iconName: "person"
                leftToRight: true
                formMessage: message
                onAccepted: password.forceActiveFocus()
            }
            FormField {
                id: password
                objectName: "loginPassword"
                placeholderText: "رمز عبور"
                iconName: "lock"
                password: true
                formMessage: message
                onAccepted: enter.clicked()
            }
            FormMessage { id: message }
            MainButton { id: enter; objectName: "login"; width: parent.width; text: "ورود"; onClicked: MorvaneService.instance.DoLogin() }
            QuietButton { objectName: "register"; width: parent.width; text: "ساخت حساب تازه"; onClicked: root.registrationChosen() }
            EvenRow {
                width: parent.width

                LinkButton { objectName: "forgotPassword"; text: "فراموشی رمز عبور"; onClicked: root.forgotPasswordChosen() }
                LinkButton { objectName: "banCheck"; text: "بررسی محدودیت"; onClicked: root.banCheckChosen() }
            }
        }
    }
}
