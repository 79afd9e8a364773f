import QtQuick
import Dravelin.App
import Dravelin.Engine
import Dravelin.Media
import Dravelin.Services
import Dravelin.Shell
import Dravelin.Social
import Dravelin.Ui

// The own profile.
Item {
    id: root

    // For further ListRows.
    readonly property alias entries: further

    anchors.fill: parent
    onVisibleChanged: {
        nameDialog.visible = passwordDialog.visible = false
        pane.contentY = 0
    }

    References { target: UIManager.instance; property Item txtProfileDisplayname: name }
    SelfProfileTitle { id: title }
    ProfilePresenter {
        txtProfileUsername: username
        txtProfileUserType: userType
        txtProfileCode: code
        txtProfileCup: cups
        txtProfileWinPrecent: winShare
        txtProfileMatchCount: games
        txtProfileWin: wins
        txtProfileLoose: losses
        txtProfilePlayTime: playTime
        txtProfileRefralCount: referrals
        txtProfileWinDeraz: deraz.won
        txtProfileLooseDeraz: deraz.lost
        txtProfileWinCity: city.won
        txtProfileLooseCity: city.lost
        txtProfileWinMostaghel: independent.won
        txtProfileLooseMostaghel: independent.lost
        txtProfileGodCount: hosted
        txtProfileGodPlayTime: hostedTime
    }

    TitledPage {
        title: "پروفایل من"
        onBack: root.visible = false
        actions: IconButton { objectName: "signOut"; iconName: "logout"; tint: Theme.danger; filled: true; onClicked: GameManager.instance.AskToSignOut() }

        ScrollPane {
            id: pane
            anchors.fill: parent

            ColumnCard {
                Item {
                    id: name

                    property string text

                    width: parent.width
                    height: portrait.height

                    OwnPortrait { id: portrait; anchors.left: parent.left; width: 22 * Theme.step }
                    Column {
                        anchors { left: portrait.right; right: parent.right; leftMargin: Theme.gap; verticalCenter: parent.verticalCenter }

                        RichLabel { width: parent.width; source: name.text; size: Theme.headingSize; bold: true }
                        PlainLabel { objectName: "ownTitle"; width: parent.width; text: title.value; size: Theme.remarkSize; color: Theme.accent }
                        PlainLabel { id: username; width: parent.width; quiet: true }
                        PlainLabel { id: userType; width: parent.width; size: Theme.remarkSize; quiet: true }
                    }
                }
                EvenRow {
                    width: parent.width
                    spacing: 0

                    Figure { id: cups; caption: "جام"; tint: Theme.cup }
                    Figure { id: games; caption: "بازی" }
                    Figure { id: wins; caption: "برد"; tint: Theme.success }
                    Figure { id: losses; caption: "باخت"; tint: Theme.danger }
                    Figure { id: winShare; objectName: "winShare"; caption: "درصد برد" }
                }
            }
            ColumnCard {
                spacing: Theme.step

                SideRecord { id: city; side: "شهروند"; tint: Theme.citizen }
                SideRecord { id: deraz; side: "دراز"; tint: Theme.deraz }
                SideRecord { id: independent; side: "مستقل"; tint: Theme.independent }
            }
            ColumnCard {
                EvenRow {
                    width: parent.width

                    Figure { id: playTime; caption: "زمان بازی"; size: Theme.textSize }
                    Figure { id: hosted; caption: "گردانندگی"; size: Theme.textSize }
                    Figure { id: hostedTime; caption: "زمان گردانندگی"; size: Theme.textSize }
                }
                EvenRow {
                    width: parent.width

                    Figure { id: code; caption: "کد معرف من"; size: Theme.textSize; tint: Theme.accent }
                    Figure { id: referrals; caption: "دعوت‌شده‌ها"; size: Theme.textSize }
                }
            }
            Column { id: further; width: parent.width; spacing: Theme.gap }
            ListRow {
                objectName: "SendRefral"
                text: "دعوت از دوستان"
                iconName: "share"
                visible: MorvaneService.instance.HasTarget(objectName)
                onClicked: MorvaneService.instance.SendRefral()
            }
            ListRow { objectName: "changeName"; text: "تغییر نام نمایشی"; iconName: "edit"; chevron: true; onClicked: nameDialog.visible = true }
            ListRow { objectName: "changePassword"; text: "تغییر رمز عبور"; iconName: "lock"; chevron: true; onClicked: passwordDialog.visible = true }
        }
    }

    ChangeNamePanel { id: nameDialog; visible: false }
    ChangePasswordPanel { id: passwordDialog; visible: false }
}
