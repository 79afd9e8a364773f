import QtQuick
import Dravelin.Media

// A role revealed during a game; empty until `roleView` is bound. The role's name is written into the label `title`.
SpritePicture {
    id: image

    property alias title: authorizedView.title
    readonly property alias roleView: authorizedView

    fallback: Placeholders.role

    AuthorizedRoleImageView {
        id: authorizedView
        picture: image.view
    }
}
