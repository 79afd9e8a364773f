import QtQuick
import Dravelin.Interaction
import Dravelin.Ui

GenericPopup {
    id: root

    readonly property alias panel: decision

    title: decision.header
    timeLeft: decision.timeLeft
    question: decision.body
    resources: GenericDecisionPanel { id: decision }
    buttons: MainButton {
        text: "تأیید"
        visible: decision.hasConfirm
        enabled: decision.canConfirm
        onClicked: decision.Submit()
    }
    onClosed: decision.Close()

    Column {
        width: parent.width
        visible: decision.droppedTarget >= 0
        spacing: Theme.step

        PlainLabel { width: parent.width; text: "هدف انتخاب‌شده"; quiet: true }
        PlainLabel { width: parent.width; text: "بازیکن شماره " + (decision.droppedTarget + 1); bold: true }
        Paragraph {
            width: parent.width
            text: "برای تغییر هدف، پنجره را ببندید و ابزار را دوباره روی بازیکن رها کنید."
            size: Theme.remarkSize
            quiet: true
        }
    }
    Repeater {
        id: fields
        model: decision.fields

        GenericField {
            id: field

            required property int index
            required property var modelData

            caption: modelData.caption
            options: modelData.options
            perLine: modelData.perLine
            room: root.room

            GenericOption {
                required property var modelData

                width: field.optionWidth
                leastHeight: field.optionHeight
                horizontalPadding: field.optionPadding
                verticalPadding: Theme.line
                text: modelData.text
                imageId: modelData.imageId
                selected: decision.chosen[field.modelData.id] === modelData.value
                enabled: decision.canAct && decision.chosen[field.modelData.differsFrom] !== modelData.value
                onClicked: {
                    root.follow(fields.itemAt(field.index + 1))
                    decision.Choose(field.modelData.id, modelData.value)
                }
            }
        }
    }
}
