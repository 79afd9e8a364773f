import QtQuick
import Dravelin.Ui

FormField {
    placeholderText: "شمارهٔ موبایل، بدون صفر اول"
    iconName: "smartphone"
    digits: true
    // Everybody writes it with the 0 that the servers do not take.
    onTextEdited: remove(0, text.search(/[^0۰٠]|$/))
}
