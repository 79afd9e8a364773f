import QtQuick
import Dravelin.Clans
import Dravelin.Media
import Dravelin.Ui

// The form that founds a clan or changes one.
Item {
    id: root

    readonly property alias manager: maker

    anchors.fill: parent
    visible: false
    onVisibleChanged: form.contentY = 0

    // A part of the clan's look: what it costs, and the way to choose another.
    component Choice: Column {
        id: choice

        property alias text: button.text
        property alias price: chip

        signal clicked

        spacing: Theme.step

        QuietButton { id: button; width: parent.width; size: Theme.textSize; onClicked: choice.clicked() }
        CurrencyChip { id: chip; anchors.horizontalCenter: parent.horizontalCenter }
    }
    component Demand: EvenRow {
        id: demand

        property string text
        readonly property alias toggle: isOn
        readonly property alias input: minimum

        width: parent.width

        SwitchToggle { id: isOn; text: demand.text }
        InputField { id: minimum; enabled: isOn.checked; placeholderText: "حداقل"; leftToRight: true; inputMethodHints: Qt.ImhDigitsOnly }
    }

    ClanMakerManager {
        id: maker
        panelCreateEdit: root
        deliveredAppearance: appearance
        deliveredAvatarCount: 8
        deliveredBannerCount: 8
        groupName: name
        groupNameDemo: preview
        txtSlogan: slogan
        txtLink: link
        txtRule: rules
        txtAdminMessage: message
        dropdownJoinType: joinType
        tglByGameCount: games.toggle
        txtByGameCount: games.input
        tglByPlayTime: playTime.toggle
        txtByPlayTime: playTime.input
        tglByNezaratTime: moderating.toggle
        txtByNezaratTime: moderating.input
        colorPicker: clanColour
        colorPickerClanName: nameColour
        txtPriceCreateRoom: total
        txtPriceBanner: bannerChoice.price
        txtPriceAvatar: avatarChoice.price
        panelChoices: choices
    }
    ClanAppearanceView { id: appearance; avatar: crest.catalog; banner: banner.catalog }

    TitledPage {
        title: maker.IsCreatePage ? "ساخت کلن" : "ویرایش کلن"
        onBack: maker.Close()

        ScrollPane {
            id: form
            anchors { fill: parent; bottomMargin: footer.height + Theme.gap }

            Card {
                width: parent.width
                height: 24 * Theme.step

                ClanBanner { id: banner; anchors { fill: parent; margins: Theme.line } }
                ClanCrest {
                    id: crest
                    anchors { left: parent.left; leftMargin: Theme.gap; verticalCenter: parent.verticalCenter }
                    width: 18 * Theme.step; frame: clanColour.color
                }
                RichLabel {
                    id: preview
                    objectName: "clanNamePreview"
                    anchors { left: crest.right; right: parent.right; margins: Theme.gap; verticalCenter: parent.verticalCenter }
                    size: Theme.headingSize
                    bold: true
                }
            }
            EvenRow {
                width: parent.width

                Choice { id: avatarChoice; text: "انتخاب نشان"; onClicked: maker.BindAvatars() }
                Choice { id: bannerChoice; text: "انتخاب بنر"; onClicked: maker.BindBanners() }
            }
            SectionTitle { text: "نام کلن" }
            Item {
                width: parent.width
                height: Theme.touch

                InputField {
                    id: name
                    objectName: "clanNameInput"
                    startsFocused: true
                    anchors { left: parent.left; right: paint.left; rightMargin: Theme.step }
                    placeholderText: "دست‌کم چهار نویسه"
                    onTextChanged: maker.ShowName()
                }
                IconButton {
                    id: paint; objectName: "paintClanName"
                    anchors.right: parent.right; iconName: "palette"; filled: true
                    onClicked: nameColours.visible = true
                }
            }
            SectionTitle { text: "شعار" }
            LongField { id: slogan; objectName: "clanSlogan"; placeholderText: "دست‌کم بیست نویسه" }
            SectionTitle { text: "پیام مدیر" }
            LongField { id: message; objectName: "clanMessage"; placeholderText: "دست‌کم بیست نویسه" }
            SectionTitle { text: "قوانین" }
            LongField { id: rules; objectName: "clanRules"; placeholderText: "دست‌کم بیست نویسه" }
            SectionTitle { text: "پیوند کلن" }
            FormField { id: link; objectName: "clanLink"; leftToRight: true; placeholderText: "اختیاری" }
            SectionTitle { text: "عضویت" }
            DropDown { id: joinType; objectName: "clanJoinType"; width: parent.width; model: ["باز", "بسته", "با درخواست"] }
            Demand { id: games; text: "تعداد بازی" }
            Demand { id: playTime; text: "دقایق بازی" }
            Demand { id: moderating; text: "دقایق نظارت" }
            SectionTitle { text: "رنگ کلن" }
            ColourWheel { id: clanColour; width: parent.width; color: Theme.accent }
        }
        Card {
            id: footer
            anchors.bottom: parent.bottom
            width: parent.width
            height: Theme.touch + 2 * Theme.gap

            CurrencyChip { id: total; objectName: "clanPrice"; anchors { left: parent.left; leftMargin: Theme.gap; verticalCenter: parent.verticalCenter } }
            MainButton {
                objectName: "sendClan"
                anchors { left: total.right; right: parent.right; margins: Theme.gap; verticalCenter: parent.verticalCenter }
                text: maker.IsCreatePage ? "ساخت کلن" : "ذخیره"
                busy: maker.isSending
                onClicked: maker.AddClan()
            }
        }
    }

    ModalDialog {
        id: choices
        visible: false
        title: maker.choosesBanner ? "بنر کلن" : "نشان کلن"
        onDismissed: maker.CloseChoices()
        buttons: QuietButton { text: "بستن"; onClicked: maker.CloseChoices() }

        GridView {
            id: grid
            width: parent.width
            height: Math.min(Math.ceil(count / 3), 3.5) * cellHeight
            clip: true
            cellWidth: width / 3
            cellHeight: 25 * Theme.step
            boundsBehavior: Flickable.StopAtBounds
            model: maker.choices
            delegate: VirtualRow {
                width: grid.cellWidth - Theme.step
                height: grid.cellHeight - Theme.step
                rows: maker.choices
                sourceComponent: ClanChoice {}
            }
        }
    }
    PopupDialog {
        id: nameColours
        title: "رنگ ادامهٔ نام"
        buttons: MainButton { objectName: "addNameColour"; text: "افزودن"; onClicked: { nameColours.visible = false; maker.SetColorClanName() } }
        closeText: "انصراف"

        ColorWheelManager { colorWheel: nameColour; imgColor: shade; imgBorder: edge }
        Item {
            width: parent.width
            height: Theme.touch

            Rectangle { id: edge; anchors.fill: parent; radius: Theme.radius; color: Theme.outline }
            Rectangle { id: shade; anchors { fill: parent; margins: Theme.step } radius: Theme.step; color: Theme.outline }
        }
        ColourWheel { id: nameColour; width: parent.width; color: Theme.accent }
    }
}
