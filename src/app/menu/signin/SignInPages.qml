import QtQuick
import Dravelin.App
import Dravelin.Shell

// Everything a player meets before being signed in.
Item {
    id: root

    readonly property bool asksToSignIn: login.visible

    // The form is kept through both steps, and forgotten once somebody has signed in.
    function forgetForms() {
        for (const page of [registration, smsCode, forgotPassword, banCheck])
            page.Discard()
    }

    anchors.fill: parent

    component Form: Page { holder: root }

    LoginPanel {
        id: login
        visible: false
        onRegistrationChosen: { visible = false; smsCode.Make(); registration.Open() }
        onForgotPasswordChosen: forgotPassword.Open()
        onBanCheckChosen: banCheck.Open()
    }
    Form { id: registration; source: "App/menu/signin/RegistrationPage" }
    Form { id: smsCode; source: "App/menu/signin/SmsCodePage" }
    Form { id: forgotPassword; source: "App/menu/signin/ForgotPasswordPanel" }
    Form { id: banCheck; source: "App/menu/signin/BanCheckPanel" }
    Connections { target: registration.item; function onBack() { registration.Close(); login.visible = true } }
}
