import QtQuick
import QtQuick.Templates as T
import Dravelin.Engine
import Dravelin.Ui

// A choice among texts. The open list is a plain item over the whole scene, so it scales and mirrors with the rest.
T.AbstractButton {
    id: root

    property var model: []
    property int currentIndex: 0
    property bool open: false
    readonly property int count: model.length
    readonly property string currentText: model[currentIndex] ?? ""

    signal activated(int index)

    function choose(index: int) {
        currentIndex = index
        open = false
        activated(index)
    }

    implicitWidth: 4 * Theme.touch
    implicitHeight: Theme.touch
    rightPadding: 3 * Theme.step
    leftPadding: Theme.iconSize + Theme.margin
    focusPolicy: Qt.TabFocus
    opacity: enabled ? 1 : Theme.disabledOpacity
    onClicked: open = count > 0
    onVisibleChanged: open = false

    contentItem: PlainLabel { text: root.currentText }
    indicator: Icon {
        anchors { right: parent.right; rightMargin: Theme.gap; verticalCenter: parent.verticalCenter }
        name: root.open ? "expand_less" : "expand_more"
        color: Theme.quietText
    }
    background: Card {
        raised: true
        border.width: Theme.line
        border.color: root.open || root.down || root.visualFocus ? Theme.accent : Theme.outline
    }

    Loader {
        id: sheet
        parent: (root.open ? Stage.safeArea : root) as Item
        anchors.fill: parent
        z: 1000
        active: root.open && parent !== root

        sourceComponent: InputBlocker {
            onClicked: root.open = false

            BackHandler { onBack: root.open = false }
            Card {
                readonly property rect field: root.mapToItem(sheet.parent, 0, 0, root.width, root.height)
                readonly property bool fitsBelow: field.bottom + height + Theme.gap <= sheet.height

                x: field.x
                y: fitsBelow ? field.bottom + Theme.step : Math.max(0, field.top - height - Theme.step)
                width: field.width
                height: Math.min(root.count, 5.5) * Theme.touch + 2 * Theme.step
                raised: true

                ScrollList {
                    anchors.fill: parent
                    anchors.margins: Theme.step
                    spacing: 0
                    model: root.model
                    Component.onCompleted: positionViewAtIndex(root.currentIndex, ListView.Contain)

                    delegate: PlainButton {
                        id: option

                        required property int index
                        required property string modelData
                        readonly property bool highlighted: index === root.currentIndex

                        width: ListView.view.width
                        height: Theme.touch
                        horizontalPadding: Theme.gap
                        text: modelData
                        onClicked: root.choose(index)

                        contentItem: PlainLabel {
                            text: option.text
                            bold: option.highlighted
                            color: option.highlighted ? Theme.accent : Theme.text
                        }
                        background: Rectangle {
                            radius: Theme.step
                            color: Theme.faded(Theme.accent, option.down ? 0.24 : option.highlighted ? 0.1 : 0)
                        }
                    }
                }
            }
        }
    }
}
