import QtQuick
import Dravelin.Ui

// The delegate of a view over VirtualRows: one copy of a row template, drawn again whenever it stands for another row
// or its record has changed.
Loader {
    id: root

    required property int index
    required property VirtualRows rows

    function draw() { rows.Draw(item, index) }
    function reuse() {
        visible = true
        draw()
    }

    onLoaded: draw()
    // A row that waits for its next use is only left undrawn by Qt, and would still take the focus.
    ListView.onPooled: visible = false
    GridView.onPooled: visible = false
    ListView.onReused: reuse()
    GridView.onReused: reuse()

    Connections {
        target: root.rows

        function onDataChanged(first, last) {
            if (root.index >= first.row && root.index <= last.row)
                root.draw()
        }
    }
}
