import QtQuick
import Dravelin.Clans

// The newer clan window: its controllers, and the form that lies over the clan's page.
Item {
    id: root

    readonly property alias controller: window
    readonly property alias members: pages
    readonly property alias actions: memberActions
    readonly property alias records: recordsPage.panel

    anchors.fill: parent

    ClanMemberPages { id: pages }
    ClanMemberActions { id: memberActions; pages: pages; dialog: form.controller }
    ClanFeaturesController { id: window; pages: pages; actions: memberActions }
    ClanRecordsPage { id: recordsPage; window: root.controller }
    MemberActionForm { id: form; actions: memberActions }
}
