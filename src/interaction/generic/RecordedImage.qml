import QtQuick
import Dravelin.Interaction

// Pictures by their ids, one on top of the other; the first lies at the back.
Item {
    id: root

    property var layers: []

    visible: layers.length > 0

    Repeater {
        model: root.layers

        AbilityPicture { required property int modelData; anchors.fill: parent; imageId: modelData }
    }
}
