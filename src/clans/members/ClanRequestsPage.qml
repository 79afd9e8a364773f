import QtQuick
import Dravelin.Clans
import Dravelin.Services
import Dravelin.Ui

// Who asks to join the shown clan.
TitledPage {
    visible: false
    resources: PaneljoinrequestBinder { id: joinRequests }
    title: "درخواست‌های عضویت"
    onBack: joinRequests.Close()

    PagedListView {
        anchors.fill: parent
        binder: joinRequests
        rowTemplate: ClanRequestRow { requests: joinRequests }
        emptyIcon: "person_add"
    }
}
