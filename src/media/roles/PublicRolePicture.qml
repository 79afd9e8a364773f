import QtQuick
import Dravelin.Media

// The picture of a classic scenario's role, where anybody may see it: set `scenario` and `role`, or call `binding`.
DeliveredPicture {
    id: picture

    property int scenario: -1
    property int role: -1
    readonly property alias binding: imageBinding

    fallback: Placeholders.role
    onScenarioChanged: imageBinding.Bind(false, scenario, role)
    onRoleChanged: imageBinding.Bind(false, scenario, role)
    Component.onCompleted: if (role >= 0) imageBinding.Bind(false, scenario, role)

    RoleHelpImageBinding {
        id: imageBinding
        view: picture.catalog
    }
}
