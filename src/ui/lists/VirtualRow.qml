import QtQuick
import Dravelin.Ui

// The delegate of a view over VirtualRows: one copy of a row template, drawn again whenever it stands for another row
// or its record has changed.
Loader {
    id: root

    required property int index
    required property VirtualRows rows

    function draw() { rows.Draw(item, index) }

    onLoaded: draw()
    ListView.onReused: draw()
    GridView.onReused: draw()

    Connections {
        target: root.rows

        function onDataChanged(first, last) {
            if (root.index >= first.row && root.index <= last.row)
                root.draw()
        }
    }
}
