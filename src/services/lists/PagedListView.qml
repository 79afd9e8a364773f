import QtQuick
import Dravelin.Engine
import Dravelin.Services
import Dravelin.Ui

// The view of a PagedList, with its four faces.
ListFaces {
    id: root

    required property PagedList binder
    property Component rowTemplate

    count: view.count
    loading: binder.loading
    error: binder.failed ? "این فهرست دریافت نشد." : ""

    References { target: root.binder; property QtObject paging: endPaging }
    ScrollEndPaging { id: endPaging; scroll: view }
    ScrollList {
        id: view
        objectName: "pagedList"
        anchors.fill: parent
        reuseItems: true
        currentIndex: -1
        model: root.binder.listview
        delegate: VirtualRow { width: view.width; rows: root.binder.listview; sourceComponent: root.rowTemplate }
    }
}
