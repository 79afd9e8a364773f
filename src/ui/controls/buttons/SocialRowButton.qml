import QtQuick
import Dravelin.Ui

// A whole row or card as a button, without a look of its own. `subject` is whom or what it stands for: a press that
// began on another one is forgotten.
PlainButton {
    id: root

    property alias subject: press.subject

    // A list only leaves a row undrawn that waits for its next use, and it would still take the focus.
    ListView.onPooled: visible = false
    ListView.onReused: visible = true

    function invalidateGesture() { press.forget() }

    RowPress { id: press; button: root }
}
