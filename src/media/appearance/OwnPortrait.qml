import QtQuick
import Dravelin.Media
import Dravelin.Shell

// The signed-in player's avatar in its frame, drawn anew along with the account's texts.
SelfAvatar {
    id: root

    height: width

    Connections {
        target: UIManager.instance

        function onMainTextsChanged() { root.presenter.Refresh() }
    }
}
