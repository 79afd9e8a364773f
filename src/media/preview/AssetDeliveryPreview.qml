import QtQuick
import Dravelin.Media
import Dravelin.Ui

// For developers: sample cards from the local catalogue. Its texts are English, so it runs left to right.
Rectangle {
    id: screen

    readonly property var sampleKeys: ["avatar/0", "avatar/1", "frame/1", "tombstone/0", "scenario/0", "role/0/8"]

    anchors.fill: parent
    color: Theme.page
    LayoutMirroring.enabled: false
    LayoutMirroring.childrenInherit: true

    AssetDeliveryPreviewController {
        id: preview
        keys: screen.sampleKeys
        status: statusLine
        progress: bar
        retry: retryButton
        toggleCards: toggleButton
        rebindSample: rebindButton
        cardsRoot: cards
    }

    Column {
        anchors.fill: parent
        anchors.margins: Theme.margin
        spacing: Theme.gap

        Heading {
            width: parent.width
            text: "Asset delivery preview"
        }

        Paragraph {
            id: statusLine
            width: parent.width
        }

        ProgressLine {
            id: bar
            width: parent.width
        }

        MainButton {
            id: retryButton
            width: parent.width
            text: "Retry"
            onClicked: preview.Retry()
        }

        QuietButton {
            id: toggleButton
            width: parent.width
            text: "Close or reopen the cards"
            onClicked: preview.ToggleCards()
        }

        QuietButton {
            id: rebindButton
            width: parent.width
            text: "Rebind the first card"
            onClicked: preview.RebindSample()
        }

        Grid {
            id: cards
            width: parent.width
            columns: 3
            spacing: Theme.gap

            Repeater {
                model: screen.sampleKeys

                SpritePicture {
                    width: (cards.width - 2 * cards.spacing) / 3
                    height: width
                    fallback: Placeholders.avatar
                }
            }
        }
    }
}
