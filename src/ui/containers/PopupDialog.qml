import Dravelin.Ui

// A dialog that stands hidden in its page until somebody shows it, and hides itself when it is dismissed.
ModalDialog {
    visible: false
    onDismissed: visible = false
}
