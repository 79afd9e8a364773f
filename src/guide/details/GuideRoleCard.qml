import QtQuick
import Dravelin.Guide
import Dravelin.Ui

// A role's picture over its name.
SocialRowButton {
    id: root

    required property var record
    required property int scenario

    height: picture.height + name.height + Theme.step / 2
    subject: record.roleCode
    scale: down ? 0.96 : 1

    GuidePicture { id: picture; width: parent.width; height: width * 4 / 3; record: root.record; scenario: root.scenario; isRole: true }
    PlainLabel { id: name; anchors.bottom: parent.bottom; width: parent.width; text: root.record.roleName; size: Theme.remarkSize; bold: true; centered: true }
}
