import QtQuick
import Dravelin.Media
import Dravelin.Rooms
import Dravelin.Ui

Item {
    id: root

    readonly property alias kinds: kindColumn

    anchors.fill: parent
    visible: false
    onVisibleChanged: {
        for (const panel of [times, reservedNames, backgrounds])
            panel.visible = false
        form.contentY = 0
    }

    component Section: PlainLabel {
        width: parent.width
        topPadding: Theme.step
        bold: true
        color: Theme.accent
    }

    NewScenarioLobbyExtensions { id: scenarios; descending: true }
    CreatRoomManager {
        id: creation
        newScenarios: scenarios
        imgRoom: look.background
        imgRoomChair: seat.background
        imgChiar: chair
        txtPriceRoom: look.price
        txtPriceChair: seat.price
        txtPriceTotal: total
        tglNight: night
        dropDownRoonNames: names
        dropDownRavi: narrator
        tglRandomSeat: randomSeats
        tglHideMesssage: hideMessages
        tglHideView: hideView
        tglCreatRoomPassword: isPrivate
        txtCreatRoomPassword: password
        backgroundPicker: backgrounds.picker
    }
    RoomCreationBackgroundGuard { backgroundLock: look.lock; chairLock: seat.lock }

    TitledPage {
        title: "ساخت اتاق"
        onBack: root.visible = false
        actions: CurrencyChip { text: creation.ownGems }

        ScrollPane {
            id: form
            anchors { fill: parent; bottomMargin: footer.height + Theme.gap }

            Column { id: kindColumn; width: parent.width; visible: height > 0 }
            Row {
                spacing: Theme.gap

                DropDown {
                    id: names
                    objectName: "roomNames"
                    width: form.width - manageNames.width - Theme.gap
                    onClicked: if (creation.haveNamesFailed) creation.BindDataFromServer()

                    PlainLabel {
                        anchors { fill: parent; leftMargin: 3 * Theme.step }
                        visible: names.count === 0
                        text: creation.isLoadingNames ? "در حال دریافت نام‌ها..."
                            : creation.haveNamesFailed ? "دریافت نشد؛ تلاش دوباره"
                            : "نام تأییدشده‌ای ندارید"
                        quiet: true
                    }
                }
                QuietButton {
                    id: manageNames; objectName: "manageNames"; text: "نام‌ها"; iconName: "edit"; size: Theme.textSize
                    onClicked: reservedNames.visible = true
                }
            }
            Section { text: "سناریو" }
            ScenarioGrid { choices: scenarios }
            Section {
                text: "چیدمان"
                height: Theme.touch - 2 * Theme.gap

                ChoiceChip {
                    id: night
                    objectName: "nightPreview"
                    anchors { right: parent.right; verticalCenter: parent.verticalCenter }
                    text: "نمای شب"
                    iconName: "brightness_2"
                    size: Theme.remarkSize
                    topInset: 2.5 * Theme.step
                    onToggled: creation.ChangeOccured()
                }
            }
            EvenRow {
                width: parent.width

                LookStepper {
                    id: look
                    objectName: "background"
                    name: creation.backgroundName
                    onNext: creation.NextRoom()
                    onPrevious: creation.PreviousRoom()

                    MouseArea { anchors.fill: parent; onClicked: creation.OpenBackgroundPicker() }
                    IconButton {
                        objectName: "allBackgrounds"; anchors.left: parent.left
                        iconName: "apps"; iconSize: Theme.margin; filled: true
                        onClicked: creation.OpenBackgroundPicker()
                    }
                }
                LookStepper {
                    id: seat
                    objectName: "chair"
                    name: "صندلی " + creation.chairName
                    onNext: creation.NextChair()
                    onPrevious: creation.PreviousChair()

                    Rectangle { anchors.fill: parent; color: Theme.faded(Theme.page, 0.5) }
                    DeliveredPicture {
                        id: chair
                        anchors { centerIn: parent; verticalCenterOffset: 3 * Theme.step }
                        width: 19 * Theme.step; height: width; rotation: 90
                        fallback: Placeholders.chair; tellsFailures: false
                    }
                }
            }
            Section { text: "تنظیمات" }
            ColumnCard {
                spacing: 0
                padding: Theme.gap

                SwitchToggle {
                    id: isPrivate; objectName: "privateRoom"; width: parent.width; text: "اتاق خصوصی، با رمز"
                    onToggled: if (checked) password.forceActiveFocus()
                }
                InputField {
                    id: password
                    objectName: "newRoomPassword"
                    width: parent.width
                    visible: isPrivate.checked
                    iconName: "lock"
                    placeholderText: "رمز اتاق"
                    password: true
                    onAccepted: creation.AddRoom()
                }
                SwitchToggle { id: randomSeats; objectName: "randomSeats"; width: parent.width; text: "صندلی‌های تصادفی" }
                SwitchToggle { id: hideMessages; objectName: "hideMessages"; width: parent.width; text: "پنهان کردن پیام‌ها از تماشاگران" }
                SwitchToggle { id: hideView; objectName: "hideView"; width: parent.width; text: "پنهان کردن اتاق از تماشاگران" }
            }
            EvenRow {
                width: parent.width

                DropDown { id: narrator; objectName: "narrator"; model: ["راوی اول", "راوی دوم", "راوی سوم"] }
                QuietButton { objectName: "talkTimes"; text: "زمان‌های صحبت"; iconName: "timer"; size: Theme.textSize; onClicked: times.visible = true }
            }
        }
        Item {
            id: footer
            anchors.bottom: parent.bottom
            width: parent.width
            height: Theme.touch

            MainButton {
                objectName: "createRoom"
                anchors { left: parent.left; right: total.left; rightMargin: Theme.gap }
                text: "ساخت اتاق"
                onClicked: creation.AddRoom()
            }
            CurrencyChip {
                id: total; objectName: "totalPrice"; anchors.right: parent.right
                width: Math.max(implicitWidth, 2 * Theme.touch); height: parent.height; radius: Theme.radius
            }
        }
    }
    TalkTimeDialog { id: times }
    BackgroundPicker { id: backgrounds }
    RoomNamesPage { id: reservedNames; onClosed: creation.BindDataFromServer() }
}
