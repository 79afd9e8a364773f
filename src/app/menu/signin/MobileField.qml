import QtQuick
import Dravelin.Ui

FormField {
    placeholderText: "شمارهٔ موبایل، بدون صفر اول"
    iconName: "smartphone"
    digits: true
}
