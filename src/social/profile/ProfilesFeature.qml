import QtQuick
import Dravelin.Shell
import Dravelin.Social
import Dravelin.Ui

Item {
    id: root

    required property EntryPlaces places

    signal profileLoaded(var profile)

    PublicProfileNavigation { id: navigation; onProfileLoaded: profile => root.profileLoaded(profile) }
    Entry {
        place: root.places.profileRows
        content: ListRow { id: row; objectName: "ownCard"; text: "کارت من"; iconName: "badge"; chevron: true; onClicked: navigation.OpenOwn(row) }
    }
}
