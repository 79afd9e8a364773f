import QtQuick
import Dravelin.App
import Dravelin.Engine
import Dravelin.Shell
import Dravelin.Ui

// It lets input through, so that the settings page can be tried at its step.
Item {
    id: root

    // What the buttons take of the scene from below, while the tour is shown.
    readonly property real covered: visible ? height - controls.y : 0

    anchors.fill: parent

    component Topic: Column {
        property alias title: heading.text
        property alias text: paragraph.text
        property alias iconName: badge.name
        property alias tint: badge.color

        anchors { left: parent.left; right: parent.right; margins: Theme.margin; verticalCenter: parent.verticalCenter }
        visible: false
        spacing: Theme.gap

        IconBadge { id: badge; anchors.horizontalCenter: parent.horizontalCenter; visible: name !== ""; size: 2 * Theme.touch }
        Heading { id: heading; width: parent.width; size: Theme.titleSize; centered: true }
        Paragraph { id: paragraph; width: parent.width; bottomPadding: Theme.gap; quiet: true; centered: true }
    }
    component Point: ListRow { height: 15 * Theme.step; hoverEnabled: false; down: false; focusPolicy: Qt.NoFocus }

    References { target: UIManager.instance; property Item panelFirstRun: root }
    TutorialManager {
        id: tour
        txts: [welcome, rules, farewell]
        btnNext: next
        btnskip: skip
        panelSection1: games
        panelSection2: sides
        panelHelp: roles
        panelGameAnimFx: fade
        imgBG: shade
    }

    Rectangle { id: shade; anchors.fill: parent; color: Theme.page; opacity: 0.6 }
    Item {
        anchors { left: parent.left; right: parent.right; top: parent.top; bottom: controls.top }

        Topic {
            id: welcome
            title: "به دراولین خوش آمدید"
            text: "دور یک میز می‌نشینید، رفتار دیگران را می‌سنجید و دروغ‌گو را پیدا می‌کنید."
            iconName: "theater_comedy"

            QuietButton {
                objectName: "askMicrophone"
                anchors.horizontalCenter: parent.horizontalCenter
                visible: tour.needsMicrophone
                text: "دسترسی به میکروفن"
                iconName: "mic"
                onClicked: RequestPermissionScript.instance.EnableMicPermission()
            }
        }
        Topic {
            id: rules
            title: "روز و شب"
            text: "هر بازیکن نقشی پنهان دارد. شب‌ها نقش‌ها کارشان را می‌کنند و روزها همه به نوبت حرف می‌زنند و رأی می‌دهند."
            iconName: "nights_stay"
            tint: Theme.independent
        }
        Topic {
            id: games
            title: "سه راه برای شروع"
            text: "هر سه در صفحهٔ اصلی هستند."

            Item {
                width: parent.width
                height: ways.height
                visible: false

                PanelCoseOpenAnimate { id: fade }
                Column {
                    id: ways
                    width: parent.width
                    spacing: Theme.gap

                    Point { text: "بازی سریع"; detail: "سناریو را بگویید تا اتاق پیدا کنیم"; iconName: "bolt" }
                    Point { text: "اتاق‌ها"; detail: "به اتاقی بروید یا اتاق خودتان را بسازید"; iconName: "groups"; tint: Theme.citizen }
                    Point { text: "تماشای بازی"; detail: "از بازی دیگران یاد بگیرید"; iconName: "visibility"; tint: Theme.independent }
                }
            }
        }
        Topic {
            id: sides
            title: "با کدام گروه هستید؟"
            text: "کار هر نقش را در «راهنما»ی صفحهٔ اصلی بخوانید."

            Column {
                id: roles
                width: parent.width
                spacing: Theme.gap

                Point { text: "شهروندها"; detail: "بیشترند، ولی یکدیگر را نمی‌شناسند"; iconName: "shield"; tint: Theme.citizen }
                Point { text: "درازها"; detail: "کم‌اند، ولی یکدیگر را می‌شناسند و شب‌ها شلیک می‌کنند"; iconName: "gps_fixed"; tint: Theme.deraz }
                Point { text: "مستقل‌ها"; detail: "فقط برای خودشان بازی می‌کنند"; iconName: "psychology"; tint: Theme.independent }
            }
        }
        Topic {
            id: farewell
            title: "میز آماده است"
            text: "با دیگران مهربان باشید و نوبت را رعایت کنید. حالا وارد شوید یا حسابی بسازید."
            iconName: "celebration"
            tint: Theme.success
        }
    }

    Card {
        id: controls
        anchors { left: parent.left; right: parent.right; bottom: parent.bottom; margins: Theme.gap }
        height: bar.height + 2 * Theme.gap
        raised: true

        InputBlocker {}
        Column {
            id: bar
            anchors.centerIn: parent
            width: parent.width - 2 * Theme.gap
            spacing: Theme.gap

            PlainLabel { width: parent.width; visible: tour.step === 5; text: "صدا و رفتار بازی را اینجا تنظیم کنید."; centered: true }
            ProgressLine { width: parent.width; height: Theme.step; to: 6; value: tour.step }
            EvenRow {
                width: parent.width

                MainButton { id: next; objectName: "tutorialNext"; text: tour.step < 6 ? "بعدی" : "شروع"; onClicked: tour.GoToNext() }
                // Keeps its place while the button is hidden, so that the other one stays where it was pressed.
                Item {
                    height: skip.height

                    QuietButton { id: skip; objectName: "tutorialSkip"; width: parent.width; text: "رد کردن"; onClicked: tour.Skip() }
                }
            }
        }
    }
}
