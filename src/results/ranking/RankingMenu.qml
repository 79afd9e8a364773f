import QtQuick
import Dravelin.Results
import Dravelin.Ui

ModalDialog {
    id: root

    required property LeaderboardPanel panel
    readonly property PagedLoad pages: panel.choosesCompetition && panel.showingFinished ? panel.archive : null

    visible: panel.choosing
    title: panel.choicesTitle
    onDismissed: panel.CloseChoices()

    TabStrip {
        width: parent.width
        visible: root.panel.choosesCompetition
        titles: ["در جریان", "پایان‌یافته"]
        Binding on currentIndex { value: root.panel.showingFinished ? 1 : 0 }
        onActivated: index => index === 0 ? root.panel.ShowActiveChoices() : root.panel.ShowFinishedChoices()
    }
    ScrollList {
        id: list

        objectName: "choiceList"
        width: parent.width
        height: root.panel.choosesCompetition ? 70 * Theme.step : contentHeight
        spacing: Theme.step
        model: root.panel.choices

        delegate: ListRow {
            required property var record
            required property int index

            width: ListView.view.width
            text: record.title
            onClicked: root.panel.Choose(index)
        }
    }
    Paragraph {
        width: parent.width
        visible: text !== ""
        text: root.pages?.loading ? "در حال دریافت آرشیو…" : root.pages?.status || (list.count ? "" : "رقابتی برای نمایش وجود ندارد.")
        centered: true
        quiet: true
    }

    buttons: [
        QuietButton {
            objectName: "moreChoices"
            text: "بیشتر"
            visible: root.pages?.canLoadMore || root.pages?.canRetry || false
            onClicked: root.pages.canRetry ? root.pages.Retry() : root.pages.LoadMore()
        },
        QuietButton { objectName: "closeChoices"; text: "بستن"; onClicked: root.panel.CloseChoices() }
    ]
}
