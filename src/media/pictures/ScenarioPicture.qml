import QtQuick
import Dravelin.Media

// A scenario's picture: set `legacyIndex`, or call `binding`.
DeliveredPicture {
    id: picture

    property int legacyIndex: -1
    readonly property alias binding: imageBinding

    fallback: Placeholders.scenario
    onLegacyIndexChanged: legacyIndex < 0 ? imageBinding.Clear() : imageBinding.BindLegacy(legacyIndex)
    Component.onCompleted: if (legacyIndex >= 0) imageBinding.BindLegacy(legacyIndex)

    ScenarioImageBinding {
        id: imageBinding
        view: picture.catalog
    }
}
