import QtQuick
import Dravelin.Shell
import Dravelin.Social
import Dravelin.Ui

Item {
    id: root

    required property EntryPlaces places

    // There are conversations between players.
    property bool offersMessages: false

    signal profileLoaded(var profile)
    signal messagesAsked(int userId)

    // Opens that player's card, unless `page`, which asks, has been left by the time that the profile comes.
    function open(page: Item, userId: real) { navigation.Open(page, userId) }

    PublicProfileNavigation {
        id: navigation
        offersMessages: root.offersMessages
        onProfileLoaded: profile => root.profileLoaded(profile)
        onMessagesAsked: userId => root.messagesAsked(userId)
    }
    Entry {
        place: root.places.profileRows
        content: ListRow { id: row; objectName: "ownCard"; text: "پروفایل عمومی من"; iconName: "badge"; chevron: true; onClicked: navigation.OpenOwn(row) }
    }
}
