import QtQuick
import Dravelin.App
import Dravelin.Engine
import Dravelin.Media
import Dravelin.Shell
import Dravelin.Ui

// The face of the game.
Item {
    id: root

    // For further BarButtons.
    readonly property alias entries: bar
    readonly property alias videoScreen: video

    signal quickMatchChosen(int scenario)
    signal roomsChosen
    signal runningGamesChosen
    signal profileChosen
    signal settingsChosen
    signal messagesChosen

    anchors.fill: parent
    clip: true
    onVisibleChanged: chooser.visible = false

    Page { closedBy: Page.SignOut | Page.RoomEntry | Page.GameStart }
    References { target: UIManager.instance; property Item panelMain: root }
    MainPagePresenter {
        id: mainPresenter
        txtMainDisplayName: name
        txtMainCup: cups
        txtMainGem: gems
        txtMainKey: keys
        btnMatchmaker: quickMatch
        btnFriend: rooms
        btnViewGame: runningGames
        lockbtnMatchmaker: quickMatch.lock
        lockbtnFriend: rooms.lock
        lockbtnViewGame: runningGames.lock
        txtPriceMatchmakerMozakere: quickMatch.price
        txtPriceCustomRoom: rooms.price
        txtPriceViewGame: runningGames.price
    }

    // The clip's friends sit just above the buttons, however high the screen is. Without it the night sky shows.
    Rectangle { anchors.fill: parent; visible: video.hasPicture; color: Theme.page }
    HomeVideoScreen {
        id: video
        y: ways.y - 0.712 * height
        width: parent.width
        height: width * 16 / 9

        Rectangle {
            anchors.fill: parent
            visible: video.hasPicture
            gradient: Gradient {
                GradientStop { position: 0; color: Theme.page }
                GradientStop { position: 0.1; color: Theme.faded(Theme.page, 0) }
                GradientStop { position: 0.75; color: Theme.faded(Theme.page, 0) }
                GradientStop { position: 1; color: Theme.page }
            }
        }
    }
    Rectangle {
        anchors.fill: parent
        gradient: Gradient {
            GradientStop { position: 0; color: Theme.faded(Theme.page, 0.85) }
            GradientStop { position: 0.25; color: Theme.faded(Theme.page, 0) }
            GradientStop { position: 0.5; color: Theme.faded(Theme.page, 0) }
            GradientStop { position: 1; color: Theme.faded(Theme.page, 0.9) }
        }
    }

    PlainButton {
        objectName: "profile"
        anchors { left: parent.left; right: tools.left; top: parent.top; margins: Theme.margin; rightMargin: 0 }
        height: portrait.height
        onClicked: root.profileChosen()

        OwnPortrait { id: portrait; anchors.left: parent.left; width: 18 * Theme.step }
        RichLabel {
            id: name
            anchors { left: portrait.right; right: parent.right; leftMargin: Theme.gap }
            height: Theme.touch - Theme.gap
            size: Theme.headingSize
            bold: true
        }
        Row {
            anchors { left: name.left; bottom: parent.bottom; bottomMargin: Theme.step }
            spacing: Theme.step

            CurrencyChip { id: cups; objectName: "mainCups"; kind: CurrencyChip.Cup }
            CurrencyChip { id: gems; objectName: "mainGems"; kind: CurrencyChip.Gem }
            CurrencyChip { id: keys; objectName: "mainKeys"; kind: CurrencyChip.Key }
        }
    }
    Row {
        id: tools
        anchors { right: parent.right; top: parent.top; margins: 3 * Theme.step }

        IconButton { objectName: "messages"; visible: mainPresenter.hasMessages; iconName: "campaign"; filled: true; onClicked: root.messagesChosen() }
        IconButton { objectName: "settings"; iconName: "settings"; filled: true; onClicked: root.settingsChosen() }
    }

    GameTitle {
        y: video.hasPicture ? video.y + 0.365 * video.height - height / 2 : (parent.height - height) / 2 - 2 * Theme.touch
        overPicture: video.hasPicture
    }

    Column {
        id: ways
        anchors { left: parent.left; right: parent.right; bottom: parent.bottom; margins: Theme.margin }
        spacing: Theme.gap

        PlayTile {
            id: quickMatch
            objectName: "quickMatch"
            width: parent.width
            leading: true
            text: "بازی سریع"
            detail: "روی اولین صندلی خالی بنشینید"
            iconName: "bolt"
            onClicked: chooser.visible = true
        }
        EvenRow {
            width: parent.width

            PlayTile {
                id: rooms
                objectName: "rooms"
                text: "اتاق‌ها"
                detail: "با دوستانتان بازی کنید"
                iconName: "groups"
                tint: Theme.citizen
                onClicked: root.roomsChosen()
            }
            PlayTile {
                id: runningGames
                objectName: "runningGames"
                text: "تماشای بازی"
                detail: "بازی‌های در حال انجام"
                iconName: "visibility"
                tint: Theme.independent
                onClicked: root.runningGamesChosen()
            }
        }
        Card {
            width: parent.width
            height: Theme.touch + 3 * Theme.step
            radius: 1.5 * Theme.radius

            EvenRow {
                id: bar
                anchors { fill: parent; margins: Theme.step }
                spacing: 0

                BarButton { text: "پروفایل"; iconName: "person"; onClicked: root.profileChosen() }
            }
        }
    }

    QuickMatchChooser { id: chooser; visible: false; presenter: mainPresenter; onChosen: scenario => root.quickMatchChosen(scenario) }
}
