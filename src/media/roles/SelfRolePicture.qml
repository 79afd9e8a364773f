import QtQuick
import Dravelin.Media

// The player's own role; empty until `roleView` is bound. The role's name is written into the label `title`.
SpritePicture {
    id: image

    property alias title: authorizedView.title
    readonly property alias roleView: authorizedView

    fallback: Placeholders.role

    SelfRoleImageView {
        id: authorizedView
        picture: image.view
    }
}
