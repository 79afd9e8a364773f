import QtQuick
import Dravelin.App
import Dravelin.Chat
import Dravelin.Media
import Dravelin.Services
import Dravelin.Social
import Dravelin.Ui

Item {
    id: root

    readonly property alias manager: card

    anchors.fill: parent
    visible: false

    component Count: Figure { size: Theme.textSize }

    PanelAchivementBinder { id: badges }
    PublicProfileDecorations { id: looks }
    ProfileChatEntry { id: conversation; target: card.userId }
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
        decorations: looks
        onBound: tabs.showFacts()
    }
    TitledPage {
        title: "پروفایل بازیکن"
        onBack: root.visible = false
        actions: IconButton { objectName: "cardMessages"; visible: conversation.isOffered; iconName: "forum"; filled: true; onClicked: conversation.Open() }

        Item {
            id: player
            width: parent.width
            height: 17 * Theme.step

            Item {
                id: portrait
                anchors.left: parent.left
                width: parent.height
                height: parent.height

                PlayerAvatar { id: avatar; anchors.centerIn: parent; width: 0.8 * parent.width }
                DeliveredPicture { anchors.fill: parent; key: looks.frame; fallback: Placeholders.frame; tellsFailures: false }
            }
            Column {
                anchors { left: portrait.right; right: parent.right; leftMargin: Theme.gap; verticalCenter: parent.verticalCenter }

                RichLabel { id: name; objectName: "cardName"; width: parent.width; size: Theme.headingSize; bold: true }
                PlainLabel {
                    objectName: "cardTitle"; width: parent.width; visible: looks.isKnown
                    text: looks.title; size: Theme.remarkSize; color: Theme.accent
                }
                PlainLabel { id: code; width: parent.width; size: Theme.remarkSize; quiet: true }
                PlainLabel { id: userType; width: parent.width; size: Theme.remarkSize; quiet: true }
            }
        }
        SocialProfileTabs {
            id: tabs
            anchors { fill: parent; topMargin: player.height + Theme.gap }
            userId: card.userId
            avatarPicture: avatar

            Column {
                id: facts
                width: parent.width
                spacing: Theme.gap

                ColumnCard {
                    EvenRow {
                        width: parent.width

                        Figure { id: games; objectName: "cardGames"; caption: "بازی" }
                        Figure { id: wins; caption: "برد"; tint: Theme.success }
                        Figure { id: playTime; caption: "دقیقه بازی" }
                    }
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

                        Count { id: disconnects; caption: "قطع اتصال" }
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
}
