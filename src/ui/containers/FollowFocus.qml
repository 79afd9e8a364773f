import QtQuick

// Keeps the control with the focus in sight, if it lies in `view`: once Tab or a tap has reached it, and when the view
// becomes lower, as it does for an on-screen keyboard.
Item {
    id: root

    required property Flickable view

    parent: view

    function follow(control: Item) {
        let item = control
        while (item && item !== view.contentItem)
            item = item.parent
        if (!item)
            return
        const top = control.mapToItem(item, 0, 0).y
        view.contentY = Math.min(top, Math.max(view.contentY, top + control.height - view.height))
    }

    Window.onActiveFocusItemChanged: follow(Window.activeFocusItem)

    Connections {
        target: root.view

        function onHeightChanged() { root.follow(root.Window.activeFocusItem) }
    }
}
