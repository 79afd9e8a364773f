import QtQuick
import Dravelin.Competitions
import Dravelin.Ui

// The prizes of one game.
TitledPage {
    visible: false
    resources: CompetitionResultPanel { id: panel }
    title: "جوایز رقابت"
    onBack: panel.Close()
    actions: IconButton { objectName: "refreshAwards"; iconName: "refresh"; filled: true; enabled: !panel.busy; onClicked: panel.Refresh() }

    Row {
        id: head
        width: parent.width
        spacing: Theme.gap
        visible: list.count > 0

        Icon {
            id: sign
            name: panel.failed ? "cloud_off" : panel.isSettled ? "check_circle" : "hourglass_empty"
            color: panel.failed ? Theme.danger : panel.isSettled ? Theme.success : Theme.accent
        }
        Paragraph { width: parent.width - sign.width - parent.spacing; text: panel.status }
    }
    ListFaces {
        anchors {
            left: parent.left; right: parent.right; top: head.visible ? head.bottom : parent.top
            bottom: judge.top; topMargin: Theme.gap; bottomMargin: Theme.gap
        }
        count: list.count
        loading: panel.busy && panel.status === ""
        error: panel.failed ? panel.status : ""
        emptyIcon: "emoji_events"
        emptyText: panel.status
        onRetry: panel.Refresh()

        ScrollList {
            id: list
            anchors.fill: parent
            spacing: Theme.step
            model: panel.rows
            delegate: AwardRowView {}
        }
    }
    QuietButton {
        id: judge
        objectName: "openJudging"
        anchors.bottom: parent.bottom
        width: parent.width
        visible: panel.mayJudge
        height: visible ? implicitHeight : 0
        text: "برگهٔ داوری"
        iconName: "gavel"
        onClicked: panel.Judge()
    }
}
