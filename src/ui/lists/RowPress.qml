import QtQuick
import QtQuick.Templates as T

// Stands in a button of a row that comes to show somebody else: a press that began on one subject never acts on the next.
QtObject {
    id: root

    required property T.AbstractButton button
    // A `var` would tell of a change whenever its binding is read anew.
    property string subject
    readonly property Binding disabling: Binding { target: root.button; property: "enabled"; value: false; when: false }

    function forget() {
        if (!button.pressed)
            return
        disabling.when = true
        disabling.when = false
    }

    onSubjectChanged: forget()
}
