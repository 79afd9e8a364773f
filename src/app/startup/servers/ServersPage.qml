import QtQuick
import Dravelin.App
import Dravelin.Engine
import Dravelin.Shell
import Dravelin.Ui

TitledPage {
    id: root

    property bool loading: false

    title: "انتخاب سرور"
    onBack: { visible = false; UIManager.instance.panelMain.visible = true }

    References { target: UIManager.instance; property Item panelServers: root }
    References {
        target: GameManager.instance
        property Item parentServers: pane.rows
        property Component templateServers: ServerRow {}
    }

    ListFaces {
        anchors.fill: parent
        count: pane.count
        loading: root.loading
        error: GameManager.instance.serversAnswered ? "" : "فهرست سرورها دریافت نشد."
        emptyText: "فعلاً سروری برای حساب شما باز نیست."
        emptyIcon: "dns"
        onRetry: GameManager.instance.ShowServers()

        ScrollPane { id: pane; anchors.fill: parent }
    }
}
