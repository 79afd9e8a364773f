import QtQuick
import Dravelin.Engine
import Dravelin.Media

// A room background that fills its box: set `backgroundId` or `followActiveRoom`, or call `binding`.
DeliveredPicture {
    id: picture

    property int backgroundId: -1
    property alias followActiveRoom: imageBinding.followActiveRoom
    readonly property alias binding: imageBinding

    fallback: Placeholders.background
    fillMode: Picture.Crop
    onBackgroundIdChanged: backgroundId < 0 ? imageBinding.Clear() : imageBinding.Bind(backgroundId)
    Component.onCompleted: if (backgroundId >= 0) imageBinding.Bind(backgroundId)

    RoomBackgroundImageBinding {
        id: imageBinding
        view: picture.catalog
    }
}
