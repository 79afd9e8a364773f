import QtQuick
import Dravelin.Ui

Item {
    anchors.fill: parent
    z: 1000

    UiConfirmation { id: confirmation; title: dialog.titleLabel; message: dialog.messageLabel }
    // Whoever asks it is about to remove something.
    QuestionDialog { id: dialog; tint: Theme.danger; onAccepted: confirmation.Finish(true); onDismissed: confirmation.Dismiss() }
}
