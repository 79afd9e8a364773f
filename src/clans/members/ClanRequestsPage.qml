import QtQuick
import Dravelin.Clans
import Dravelin.Services
import Dravelin.Ui

// Who asks to join the shown clan.
Item {
    anchors.fill: parent
    visible: false

    PaneljoinrequestBinder { id: joinRequests }
    TitledPage {
        title: "درخواست‌های عضویت"
        onBack: joinRequests.Close()

        PagedListView {
            anchors.fill: parent
            binder: joinRequests
            rowTemplate: ClanRequestRow { requests: joinRequests }
            emptyIcon: "person_add"
        }
    }
}
