import QtQuick
import Dravelin.App

// Everything a player meets before being signed in.
Item {
    readonly property bool asksToSignIn: login.visible

    function forgetForms() {
        registration.clear()
    }

    anchors.fill: parent

    LoginPanel {
        id: login
        visible: false
        onRegistrationChosen: { visible = false; registration.visible = true }
        onForgotPasswordChosen: forgotPassword.visible = true
        onBanCheckChosen: banCheck.visible = true
    }
    RegistrationPage { id: registration; visible: false; onBack: { visible = false; login.visible = true } }
    SmsCodePage { visible: false }
    ForgotPasswordPanel { id: forgotPassword; visible: false }
    BanCheckPanel { id: banCheck; visible: false }
}
