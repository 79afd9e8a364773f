import QtQuick
import Dravelin.Engine
import Dravelin.Guide
import Dravelin.Media

// The picture of a scenario, or of one of its roles.
Picture {
    id: picture

    property var record
    property int scenario: record?.scenarioId ?? -1
    property bool isRole: false
    readonly property alias isLoaded: view.isLoaded

    function bind() { view.Bind(record ?? {}, scenario, isRole) }

    onRecordChanged: bind()
    onScenarioChanged: bind()
    Component.onCompleted: bind()

    GuideImageView {
        id: view
        target: picture
        fallback: picture.isRole ? Placeholders.role : Placeholders.scenario
    }
}
