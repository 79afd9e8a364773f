import QtQuick
import Dravelin.Engine
import Dravelin.Media
import Dravelin.Ui

// The picture behind a clan's name. Until it is there, a plain ground shows.
DeliveredPicture {
    fillMode: Picture.Crop
    tellsFailures: false

    RoundedCorners { ground: Theme.panel }
}
