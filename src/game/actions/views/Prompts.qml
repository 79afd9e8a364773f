import QtQuick
import Dravelin.Engine
import Dravelin.Game
import Dravelin.Ui

// The panels that the board opens. Those that are open at once stand one below the other, between the seats: first those
// that soon take no answer any more, then what is only told, and last what waits for the player.
Item {
    id: root

    readonly property rect clearing: GamePlayManager.instance.clearing
    // It has a place of its own on the table, since it may stay while the player acts.
    property alias panelMessage: panels.panelMessage
    readonly property alias controller: panels

    PromptPanels {
        id: panels
        panelSoalEstelam: inquiry
        panelJavabEstelam: inquiryAnswer
        reportWindow: report.controller
        reportAnswer: reportAnswer
        voteNotcompleteManager: tie
        inQuestBazporsManager: inquest
        mohafezQuestion: protector
        nostradamoosChooseSideManager: side
        nostradamoos_informationManager: prophecy
        constantinLivePlayerManager: revival
        efshaRoleManager: exposure
        lastMoveManager: lastMove
        lastCardSelectManager: lastCard
        panelNatoiiManager: guess
        plantBomb: plant
        defuseBomb: defuse
    }

    Connections { target: TableSight.instance; function onNeeded() { scroll.contentY = 0 } }
    ScrollArea {
        id: scroll
        objectName: "prompts"
        x: root.clearing.x
        y: root.clearing.y + (root.clearing.height - height) / 2
        width: root.clearing.width
        height: Math.min(contentHeight, root.clearing.height)
        contentHeight: cards.height
        interactive: contentHeight > height

        MoreBelow { view: scroll }

        Column {
            id: cards
            width: parent.width
            spacing: Theme.gap

            PromptCard {
                title: "رأی‌ها برابر شد"
                iconName: "balance"
                prompt: VoteNotcompleteManager {
                    id: tie
                    txtPlayer1: first
                    txtPlayer2: second
                }

                Paragraph { width: parent.width; text: "کدام یک از بازی بیرون برود؟" }
                QuietButton { id: first; width: parent.width; onClicked: tie.SendVotePlayer1() }
                QuietButton { id: second; width: parent.width; onClicked: tie.SendVotePlayer2() }
            }
            PromptCard {
                title: "بازپرسی"
                iconName: "gavel"
                prompt: ContiniueInQuestBazporsManager { id: inquest }
                buttons: [
                    MainButton { text: "ادامه"; onClicked: inquest.Sendcontiniue() },
                    QuietButton { text: "لغو"; onClicked: inquest.SendCancel() }
                ]

                Paragraph { width: parent.width; text: "بازپرسی ادامه پیدا کند و به رأی گذاشته شود؟" }
            }
            PromptCard {
                title: "محافظ"
                iconName: "shield"
                prompt: MohafezQuestion { id: protector }
                buttons: [
                    MainButton { text: "بله"; onClicked: protector.Sendcontiniue() },
                    QuietButton { text: "خیر"; onClicked: protector.SendCancel() }
                ]

                Paragraph { width: parent.width; text: "خطر را به جان می‌خرید تا بمب را خنثی کنید؟" }
            }
            PromptCard {
                title: "با کدام تیم هستید؟"
                iconName: "visibility"
                tint: Theme.independent
                prompt: NostradamoosChooseSideManager {
                    id: side
                    txtCountCity: city
                    txtCountDeraz: deraz
                }

                MainButton { id: city; width: parent.width; tint: Theme.citizen; onClicked: side.SendFanCity() }
                MainButton { id: deraz; width: parent.width; tint: Theme.deraz; onClicked: side.SendFanDeraz() }
            }
            PromptCard {
                title: "با این گزارش موافقید؟"
                iconName: "flag"
                tint: Theme.danger
                prompt: ReportAnswerWindow {
                    id: reportAnswer
                    txtTitle: reportReason
                    txtPlayerName: reported.name
                    txtIdinRoom: reported.number
                    titles: ReportReasons.names
                }
                buttons: [
                    MainButton { text: "موافقم"; onClicked: reportAnswer.SendAgree() },
                    QuietButton { text: "مخالفم"; onClicked: reportAnswer.SendDisAgree() }
                ]

                PlayerLine { id: reported }
                Heading { id: reportReason; width: parent.width; color: Theme.danger; centered: true }
            }
            PromptCard {
                title: "رمز بمب چیست؟"
                iconName: "content_cut"
                tint: Theme.danger
                prompt: DefuseBomb {
                    id: defuse
                    txtPlayerName: endangered.name
                    txtPlayerNumber: endangered.number
                }
                buttons: MainButton { text: "خنثی کردن"; onClicked: defuse.SendDefuseBomb() }

                PlayerLine { id: endangered }
                CodeChooser { prompt: defuse }
            }
            PromptCard {
                title: "حرکت آخر"
                iconName: "style"
                asks: lastMove.isChooser
                prompt: LastMoveManager {
                    id: lastMove
                    txtPlayerName: chooser.name
                    txtPlayerNumber: chooser.number
                    root: lastMoveCards
                    templateCard: ButtonBase {
                        id: card
                        objectName: "lastMoveCard"
                        width: Theme.touch
                        height: 15 * Theme.step
                        background: CardBack { pressed: card.down }
                    }
                }

                PlayerLine { id: chooser }
                Paragraph {
                    width: parent.width
                    text: lastMove.isChooser ? "یک کارت بردارید." : "در حال برداشتن کارت است…"
                    quiet: !lastMove.isChooser
                    centered: true
                }
                Grid {
                    id: lastMoveCards
                    anchors.horizontalCenter: parent.horizontalCenter
                    columns: 3
                    spacing: Theme.step
                }
            }

            PromptCard {
                title: "استعلام وضعیت"
                iconName: "manage_search"
                tint: Theme.gem
                asks: false
                resources: PanelInqury { id: inquiry }

                Paragraph { width: parent.width; text: "شهر می‌خواهد بداند چه کسانی از بازی بیرون رفته‌اند." }
            }
            PromptCard {
                title: "پاسخ استعلام"
                iconName: "fact_check"
                tint: Theme.gem
                asks: false
                resources: PanelInquryResault {
                    id: inquiryAnswer
                    txtDeathCount: allDeaths.count
                    txtShahrvandDeathCount: citizenDeaths.count
                    txtDerazDeathCount: derazDeaths.count
                    txtMostaghelDeathCount: independentDeaths.count
                }

                CountLine { id: allDeaths; caption: "بیرون‌رفتگان" }
                CountLine { id: citizenDeaths; caption: "شهروند"; tint: Theme.citizen }
                CountLine { id: derazDeaths; caption: "دراز"; tint: Theme.deraz }
                CountLine { id: independentDeaths; caption: "مستقل"; tint: Theme.independent }
            }
            PromptCard {
                title: "به بازی برگشت"
                iconName: "volunteer_activism"
                tint: Theme.success
                asks: false
                prompt: ConstantinLivePlayerManager {
                    id: revival
                    txtPlayerName: revived.name
                    txtPlayerNumber: revived.number
                }

                PlayerLine { id: revived }
            }
            PromptCard {
                title: "افشای نقش"
                iconName: "campaign"
                asks: false
                prompt: EfshaRoleManager {
                    id: exposure
                    txtPlayerName: exposed.name
                    txtPlayerNumber: exposed.number
                    txtRoleName: exposedRole
                }

                PlayerLine { id: exposed }
                Heading {
                    id: exposedRole
                    width: parent.width
                    size: Theme.titleSize
                    color: Theme.accent
                    centered: true
                }
            }
            PromptCard {
                title: "پیش‌گویی"
                iconName: "visibility"
                tint: Theme.independent
                asks: false
                prompt: NostradamoosinformationManager {
                    id: prophecy
                    playerRows: [firstSeen, secondSeen, thirdSeen]
                    txtShahrCount: citizensSeen.count
                    txtDerazCount: derazSeen.count
                    txtFan: chosenSide
                }

                PlayerLine { id: firstSeen }
                PlayerLine { id: secondSeen }
                PlayerLine { id: thirdSeen }
                CountLine { id: citizensSeen; caption: "شهروند"; tint: Theme.citizen }
                CountLine { id: derazSeen; caption: "دراز"; tint: Theme.deraz }
                Heading { id: chosenSide; width: parent.width; color: Theme.independent; centered: true }
            }
            PromptCard {
                title: "کارت حرکت آخر"
                iconName: "style"
                asks: false
                prompt: LastCardSelectManager {
                    id: lastCard
                    txtCardName: lastCardName
                }

                Heading {
                    id: lastCardName
                    width: parent.width
                    size: Theme.titleSize
                    color: Theme.accent
                    centered: true
                }
            }

            PromptCard {
                id: guessCard
                title: "نقش او چیست؟"
                iconName: "psychology"
                resources: [
                    PanelNatoiiManager {
                        id: guess
                        txtPlayerName: suspect.name
                        txtPlayerNumber: suspect.number
                        rootItems: roles
                        templateRole: PickChip {
                            property int idRole: -1

                            width: (roles.width - roles.columnSpacing) / 2
                            height: Math.max(0.75 * Theme.touch, Math.min(Theme.touch, roleList.room / Math.ceil(roles.children.length / 2)))
                            picked: guess.selectedItem === idRole
                            onClicked: guess.setItem(idRole)
                        }
                    },
                    BackHandler { onBack: guess.Cancel() }
                ]
                buttons: [
                    MainButton { text: "ثبت حدس"; onClicked: guess.SendNatoii() },
                    QuietButton { text: "انصراف"; onClicked: guess.Cancel() }
                ]

                PlayerLine { id: suspect }
                ScrollArea {
                    id: roleList

                    readonly property real room: root.clearing.height - guessCard.frameHeight - suspect.height - Theme.step

                    width: parent.width
                    height: Math.min(contentHeight, room)
                    contentHeight: roles.height

                    Grid { id: roles; width: parent.width; columns: 2; columnSpacing: Theme.gap }
                    MoreBelow { view: roleList }
                }
            }
            PromptCard {
                title: "رمز بمب را انتخاب کنید"
                iconName: "local_fire_department"
                tint: Theme.danger
                resources: [
                    PlantBomb { id: plant; txtPlayerName: victim.name; txtPlayerNumber: victim.number },
                    BackHandler { onBack: plant.Cancel() }
                ]
                buttons: [
                    MainButton { text: "کار گذاشتن"; tint: Theme.danger; onClicked: plant.SendPlantBomb() },
                    QuietButton { text: "انصراف"; onClicked: plant.Cancel() }
                ]

                PlayerLine { id: victim }
                CodeChooser { prompt: plant }
            }
        }
    }

    // Presses that were meant for a page must not vote. The player's own report stays open, and takes them.
    InputBlocker { visible: TableSight.instance.isGuarded }
    ReportDialog { id: report }
}
