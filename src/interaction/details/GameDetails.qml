import QtQuick
import Dravelin.Game
import Dravelin.Interaction
import Dravelin.Ui

// The sheet of the running game, over its table.
TitledPage {
    id: page

    visible: false
    resources: InteractionDetailsView {
        id: details
        panel: page
        templateLauncher: ToolbarButton { objectName: "gameDetails"; text: "وضعیت بازی"; iconName: "assignment" }
        onJournalTurned: heading => list.positionViewAtIndex(heading, ListView.Beginning)
    }
    title: "وضعیت بازی و اطلاعات من"
    onBack: details.Close()

    Connections { target: TableSight.instance; function onNeeded() { details.Close() } }
    ScrollList {
        id: list
        objectName: "detailsList"
        anchors.fill: parent
        spacing: Theme.step
        model: details.rows
        reuseItems: true
        delegate: InteractionHistoryRow {
            required property var record

            width: list.width
            category: record.Category
            header: record.Header
            body: record.Body
            privateEntry: record.Private
            imageLayers: record.ImageLayers
        }
        footer: EvenRow {
            width: list.width
            topPadding: Theme.gap

            QuietButton { visible: !details.isAtLatest; text: "جدیدترین رویدادها"; size: Theme.textSize; onClicked: details.ShowLatest() }
            QuietButton { visible: details.hasEarlier; text: "رویدادهای قبلی"; size: Theme.textSize; onClicked: details.ShowEarlier() }
        }
    }
}
