import QtQuick
import Dravelin.Guide
import Dravelin.Ui

// One role and its guide.
TitledPage {
    id: root

    readonly property alias controller: view
    readonly property var role: view.role
    readonly property int side: role.side ?? 0

    visible: false
    resources: GuideRoleView { id: view }
    title: root.role.roleName ?? ""
    onBack: visible = false

    GuidePicture {
        id: picture
        anchors.horizontalCenter: parent.horizontalCenter
        width: 40 * Theme.step
        height: width * 4 / 3
        record: root.role.roleCode === undefined ? null : root.role
        scenario: view.scenario
        isRole: true
    }
    Heading {
        id: side
        anchors { top: picture.bottom; topMargin: Theme.gap }
        width: parent.width; centered: true; text: GuideWords.sides[root.side]; color: GuideWords.tints[root.side]
    }
    ListFaces {
        anchors { left: parent.left; right: parent.right; top: side.bottom; bottom: parent.bottom; topMargin: Theme.gap }
        count: text.count
        loading: view.loading
        error: view.canRetry ? view.problem : ""
        emptyIcon: "menu_book"
        emptyText: view.problem
        loadingText: "در حال دریافت راهنمای نقش…"
        onRetry: view.Retry()

        GuideTextLayout { id: text; objectName: "roleGuide"; anchors.fill: parent; model: view.text }
    }
}
