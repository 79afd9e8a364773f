import QtQuick
import Dravelin.Media

// A room member's looks; the card binds `appearance`.
FramedAvatar {
    id: looks

    readonly property alias appearance: cardAppearance

    RoomCardAppearance {
        id: cardAppearance
        mainView: looks.avatar.view
        frameView: looks.frame.view
        avatarFallback: Placeholders.avatar
        frameFallback: Placeholders.frame
        tombstoneFallback: Placeholders.tombstone
    }
}
