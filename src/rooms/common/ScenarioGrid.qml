import QtQuick
import QtQuick.Templates as T
import Dravelin.Engine
import Dravelin.Rooms
import Dravelin.Ui

// The toggles of the classic scenarios, which it hands to `manager`, a ScenarioToggles.
Grid {
    id: root

    required property QtObject manager
    property bool exclusive: false

    signal toggled

    width: parent.width
    columns: 4
    spacing: Theme.step

    component Cell: T.AbstractButton {
        id: cell

        required property int scenario

        width: (root.width - (root.columns - 1) * root.spacing) / root.columns
        height: emblem.height + Theme.iconSize + Theme.gap
        checkable: true
        autoExclusive: root.exclusive
        focusPolicy: Qt.TabFocus
        scale: down ? 0.97 : 1
        onToggled: root.toggled()

        background: Card {
            id: card
            raised: cell.checked
            border.width: Theme.line
            border.color: cell.checked ? Theme.accent : Theme.raised
        }

        ScenarioEmblem {
            id: emblem
            anchors { horizontalCenter: parent.horizontalCenter; top: parent.top; topMargin: Theme.gap }
            width: Theme.touch
            legacyIndex: cell.scenario
            ground: card.color
            dimmed: !cell.checked && !cell.autoExclusive
        }
        PlainLabel {
            anchors { left: parent.left; right: parent.right; top: emblem.bottom; bottom: parent.bottom }
            size: Theme.remarkSize
            bold: true
            centered: true
            color: cell.checked ? Theme.accent : Theme.quietText

            TextValueBinder { topic: TextValues.SenarioName; idString: cell.scenario }
        }
        FocusRing { visible: cell.visualFocus }
    }

    Cell { id: tofangdar; objectName: "ToggleTofangdar"; scenario: 0; checked: true }
    Cell { id: mozakere; objectName: "ToggleMozakere"; scenario: 1 }
    Cell { id: bazpors; objectName: "ToggleBazpors"; scenario: 2 }
    Cell { id: pedarKhande; objectName: "TogglePedarKhande"; scenario: 3 }
    Cell { id: jack; objectName: "ToggleJack"; scenario: 4 }
    Cell { id: zudiac; objectName: "ToggleZudiac"; scenario: 5 }
    Cell { id: fact; objectName: "ToggleFact"; scenario: 6 }
    Cell { id: masson; objectName: "ToggleMasson"; scenario: 7 }
    References {
        target: root.manager
        property Item tglTofangdar: tofangdar
        property Item tglMozakere: mozakere
        property Item tglBazpors: bazpors
        property Item tglPedarKhande: pedarKhande
        property Item tglJack: jack
        property Item tglZudiac: zudiac
        property Item tglFact: fact
        property Item tglMasson: masson
    }
}
