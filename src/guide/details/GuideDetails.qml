import QtQuick
import Dravelin.Guide
import Dravelin.Ui

// One scenario: its guide, or its roles.
Item {
    id: root

    readonly property alias controller: details
    readonly property var scenario: details.scenario
    readonly property bool isKnown: scenario.title !== undefined

    signal back

    anchors.fill: parent
    visible: false

    GuideDetailsView { id: details }

    TitledPage {
        title: root.scenario.title ?? ""
        onBack: root.back()
        actions: IconButton {
            objectName: "refreshScenario"; iconName: "refresh"; filled: true; enabled: !details.pages.loading
            onClicked: details.pages.Refresh()
        }

        Card {
            id: facts
            width: parent.width
            height: Math.max(picture.height, lines.height) + 2 * Theme.gap

            GuidePicture {
                id: picture
                anchors { left: parent.left; top: parent.top; margins: Theme.gap }
                width: 22 * Theme.step
                height: width
                record: root.isKnown ? root.scenario : null

                RoundedCorners {}
            }
            Column {
                id: lines
                anchors { left: picture.right; right: parent.right; top: parent.top; margins: Theme.gap }
                visible: root.isKnown
                spacing: Theme.step / 2

                Item {
                    width: parent.width
                    height: creator.height

                    PlainLabel { id: caption; anchors.left: parent.left; height: parent.height; text: "سازنده: "; quiet: true }
                    RichLabel {
                        id: creator
                        anchors { left: caption.right; right: parent.right }
                        height: 4 * Theme.step; source: root.isKnown ? GuideWords.creatorOf(root.scenario) : ""
                        bold: true
                    }
                }
                PlainLabel {
                    readonly property int status: root.scenario.approvalStatus ?? 0

                    anchors.left: parent.left
                    text: status === 2 ? "تایید کامل" : status === 1 ? "تایید آزمایشی" : "غیرعمومی"
                    size: Theme.remarkSize
                    color: status === 2 ? Theme.success : status === 1 ? Theme.accent : Theme.danger
                }
                Paragraph { width: parent.width; visible: text !== ""; text: root.scenario.shortDescription ?? ""; maximumLineCount: 3; elide: Text.ElideRight }
                Paragraph {
                    objectName: "figures"
                    width: parent.width
                    size: Theme.remarkSize
                    quiet: true
                    text: root.isKnown ? "بازی: %1 • بازدید: %2\nبرد شهر: %3 • دراز: %4 • مستقل: %5"
                        .arg(GuideWords.grouped(root.scenario.playCount)).arg(GuideWords.grouped(root.scenario.viewCount))
                        .arg(GuideWords.grouped(root.scenario.winCitizens)).arg(GuideWords.grouped(root.scenario.winDeraz))
                        .arg(GuideWords.grouped(root.scenario.winIndependent)) : ""
                }
            }
        }
        SegmentTrack {
            id: tabs
            anchors { top: facts.bottom; topMargin: Theme.gap }
            width: parent.width

            Segment {
                objectName: "guideTab"
                anchors.left: parent.left
                width: parent.width / 2
                height: parent.height
                text: "راهنما"
                chosen: !details.showsRoles
                onClicked: details.SelectRoleTab(false)
            }
            Segment {
                objectName: "rolesTab"
                anchors.right: parent.right
                width: parent.width / 2
                height: parent.height
                text: "نقش‌ها"
                enabled: details.hasGuide
                chosen: details.showsRoles
                onClicked: details.SelectRoleTab(true)
            }
        }
        ListFaces {
            anchors { left: parent.left; right: parent.right; top: tabs.bottom; bottom: parent.bottom; topMargin: Theme.gap }
            count: details.showsRoles ? roles.count : guide.count
            pages: details.pages
            emptyIcon: "menu_book"
            emptyText: details.pages.status || "نقشی برای این سناریو ثبت نشده است."
            loadingText: details.showsRoles ? "در حال دریافت نقش‌ها…" : "در حال دریافت راهنما…"

            GuideTextLayout { id: guide; objectName: "scenarioGuide"; anchors.fill: parent; visible: !details.showsRoles; model: details.text }
            ScrollList {
                id: roles
                objectName: "roles"
                anchors.fill: parent
                visible: details.showsRoles
                model: details.roles
                delegate: GuideRoleLineView {
                    width: roles.width; scenario: root.scenario.scenarioId ?? -1
                    onChosen: role => roleView.controller.Open(scenario, role)
                }
                footer: ListEnd {
                    width: roles.width
                    count: roles.count
                    pages: details.pages
                }
            }
        }
    }
    GuideRole { id: roleView }
}
