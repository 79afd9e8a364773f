import QtQuick
import Dravelin.Ui

// The delegate of a view over VirtualRows: one copy of a row template, drawn again whenever it stands for another row.
Loader {
    required property int index
    required property VirtualRows rows
    readonly property int revision: rows.revision

    function draw() { rows.Draw(item, index) }

    onLoaded: draw()
    onRevisionChanged: draw()
    ListView.onReused: draw()
    GridView.onReused: draw()
}
