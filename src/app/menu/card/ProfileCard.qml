import QtQuick
import Dravelin.App
import Dravelin.Media
import Dravelin.Services
import Dravelin.Ui

Item {
    id: root

    readonly property alias manager: card

    anchors.fill: parent
    visible: false

    component Count: Figure { size: Theme.textSize }

    PanelAchivementBinder { id: badges }
    ProfileUsersGame {
        id: card
        deliveredAvatar: avatar
        txtProfileDisplayname: name
        txtProfileUserType: userType
        txtRefralCode: code
        txtProfileMatchCount: games
        txtProfileWin: wins
        txtProfilePlayTime: playTime
        txtProfileRefralCount: referrals
        txtProfileWinCity: city
        txtProfileWinDeraz: deraz
        txtProfileWinMostaghel: independent
        txtGodCount: hosted
        txtPlayTimeGod: hostedTime
        txtDisconnectCount: disconnects
        txtErrorGamePlay: fouls
        txtErrorbehaviour: misconduct
        achivementBinder: badges
    }
    TitledPage {
        title: "پروفایل بازیکن"
        onBack: root.visible = false

        Column {
            id: facts
            width: parent.width
            spacing: Theme.gap

            ColumnCard {
                Item {
                    width: parent.width
                    height: avatar.height

                    PlayerAvatar { id: avatar; anchors.left: parent.left; width: 17 * Theme.step }
                    Column {
                        anchors { left: avatar.right; right: parent.right; leftMargin: 3 * Theme.step; verticalCenter: parent.verticalCenter }

                        RichLabel { id: name; objectName: "cardName"; width: parent.width; size: Theme.headingSize; bold: true }
                        PlainLabel { id: code; width: parent.width; quiet: true }
                        PlainLabel { id: userType; width: parent.width; size: Theme.remarkSize; color: Theme.accent }
                    }
                }
                EvenRow {
                    width: parent.width

                    Figure { id: games; objectName: "cardGames"; caption: "بازی" }
                    Figure { id: wins; caption: "برد"; tint: Theme.success }
                    Figure { id: playTime; caption: "دقیقه بازی" }
                }
            }
            ColumnCard {
                EvenRow {
                    width: parent.width

                    Count { id: city; caption: "برد با شهر"; tint: Theme.citizen }
                    Count { id: deraz; caption: "برد با دراز"; tint: Theme.deraz }
                    Count { id: independent; caption: "برد مستقل"; tint: Theme.independent }
                }
                EvenRow {
                    width: parent.width

                    Count { id: hosted; caption: "گردانندگی" }
                    Count { id: hostedTime; caption: "زمان گردانندگی" }
                    Count { id: referrals; caption: "دعوت‌شده‌ها" }
                }
                EvenRow {
                    width: parent.width

                    Count { id: disconnects; caption: "قطع ارتباط" }
                    Count { id: fouls; caption: "خطای بازی" }
                    Count { id: misconduct; caption: "خطای رفتاری" }
                }
            }
            SectionTitle { text: "نشان‌ها" }
        }
        PagedListView {
            anchors { fill: parent; topMargin: facts.height + Theme.gap }
            binder: badges
            rowTemplate: BadgeRow {}
            emptyIcon: "military_tech"
            emptyText: "این بازیکن هنوز نشانی نگرفته است."
        }
    }
}
