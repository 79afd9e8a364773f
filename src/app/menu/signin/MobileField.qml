import QtQuick
import Dravelin.Menu

FormField {
    placeholderText: "شمارهٔ موبایل، بدون صفر اول"
    iconName: "smartphone"
    digits: true
}
