import QtQuick
import Dravelin.Ui

Item {
    anchors.fill: parent
    z: 1000

    UiConfirmation { id: confirmation; title: dialog.titleLabel; message: dialog.messageLabel }
    QuestionDialog { id: dialog; onAccepted: confirmation.Finish(true); onDismissed: confirmation.Dismiss() }
}
