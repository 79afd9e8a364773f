import QtQuick
import Dravelin.Media

// The player's own looks. Several may share a `presenter`; without one it works them out whenever it is shown.
FramedAvatar {
    id: looks

    property SelfProfileAppearancePresenter presenter: ownPresenter

    SelfProfileAppearancePresenter {
        id: ownPresenter
        enabled: looks.presenter === ownPresenter
    }

    SelfProfileImage {
        presenter: looks.presenter
        view: looks.avatar.view
        slot: SelfProfileImage.Avatar
    }

    SelfProfileImage {
        presenter: looks.presenter
        view: looks.frame.view
        slot: SelfProfileImage.Frame
    }
}
