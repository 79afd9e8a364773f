import QtQuick
import Dravelin.App
import Dravelin.Ui

PopupDialog {
    resources: UserSearch {
        id: search
        txtSearchUserByUsername: username
        txtSearchUserByDisplayname: displayName
        txtSearchUserByUsernameRes: byUsername
        txtSearchUserByDisplaynameRes: byDisplayName
    }
    title: "جستجوی بازیکن"
    message: "نام کاربری یا نام نمایشی او را بنویسید."
    iconName: "person_search"
    buttons: MainButton { objectName: "searchUser"; text: "جستجو"; onClicked: search.SearchUser() }
    closeText: "بستن"

    // The lobby answers both questions, also the one that was not asked.
    component Answer: RichLabel {
        required property FormField question

        width: parent.width
        visible: source !== "" && question.text !== ""
        color: Theme.accent
        bold: true
        centered: true
    }

    FormField {
        id: username
        objectName: "searchUsername"
        startsFocused: true
        placeholderText: "نام کاربری"
        iconName: "person"
        leftToRight: true
        onTextEdited: byUsername.source = ""
        onAccepted: search.SearchUser()
    }
    Answer { id: byUsername; objectName: "foundByUsername"; question: username }
    FormField {
        id: displayName
        placeholderText: "نام نمایشی"
        iconName: "badge"
        onTextEdited: byDisplayName.source = ""
        onAccepted: search.SearchUser()
    }
    Answer { id: byDisplayName; objectName: "foundByDisplayName"; question: displayName }
}
