import QtQuick
import Dravelin.Media

// The picture of a scenario by its id, which may be a newer one of the catalogue.
DeliveredPicture {
    id: picture

    property alias scenario: binding.scenario
    property alias classic: binding.classic

    fallback: Placeholders.scenario

    ScenarioImageBinding { id: binding; view: picture.catalog }
}
