import QtQuick
import Dravelin.Shell

Item {
    id: root

    required property EntryPlaces places
}
