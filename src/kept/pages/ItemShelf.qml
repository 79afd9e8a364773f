import QtQuick
import Dravelin.Kept
import Dravelin.Ui

// The items of one group, four in a row.
ListFaces {
    required property CustomizationPresenter presenter
    readonly property alias cells: grid

    function rewind() { area.contentY = 0 }

    anchors.fill: parent
    count: grid.children.length
    loading: presenter.loading
    error: presenter.failed ? "فهرست آیتم‌ها دریافت نشد." : ""
    emptyIcon: "checkroom"
    onRetry: presenter.BindCustomization()

    ScrollArea {
        id: area
        anchors.fill: parent
        contentHeight: grid.height

        Grid { id: grid; width: area.width; columns: 4; spacing: Theme.step }
    }
}
