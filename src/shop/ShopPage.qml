import QtQuick
import QtQuick.Templates as T
import Dravelin.Media
import Dravelin.Services
import Dravelin.Shop
import Dravelin.Ui

// Where everything that a player wears, throws or plays on is bought and put on.
Item {
    id: root

    readonly property var categories: [
        { name: "آواتار", title: "آواتارها", icon: "face" },
        { name: "قاب", title: "قاب آواتار", icon: "filter_tilt_shift" },
        { name: "سنگ قبر", title: "سنگ قبر", icon: "local_florist" },
        { name: "ایموجی", title: "ایموجی متحرک", icon: "mood" },
        { name: "دست", title: "دست", icon: "pan_tool" },
        { name: "میکروفن", title: "میکروفن", icon: "mic" },
        { name: "استیکر", title: "پک استیکر", icon: "style" },
        { name: "اتاق", title: "اتاق VIP", icon: "weekend" }
    ]
    readonly property bool isForSomebody: !shop.ownOnly && (shop.category === 0 || shop.category === 4)
    readonly property bool hasNoSets: shop.audience === CustomizationShopController.Sets && shop.choices.length === 0
                                      && !shop.loading && !shop.problem

    // The page may still show the category that was looked at last.
    function showAvatars() { if (shop.category !== 0) shop.SelectCategory(0) }

    anchors.fill: parent
    visible: false

    MyShopItem { id: conversion }
    ShopEquipmentPreview { id: equipment }
    CustomizationShopController { id: shop; dialog: purchase.controller }

    TitledPage {
        title: "فروشگاه"
        onBack: root.visible = false

        Item {
            id: looks
            width: parent.width
            height: 14 * Theme.step

            OwnPortrait { id: portrait; anchors.left: parent.left; width: parent.height }
            RichLabel {
                id: name
                anchors { left: portrait.right; right: hand.left; leftMargin: Theme.gap; bottom: parent.verticalCenter; bottomMargin: Theme.step / 2 }
                source: shop.playerName
                size: Theme.headingSize
                bold: true
            }
            Balances { id: balances; anchors { left: name.left; top: parent.verticalCenter } }
            IconButton {
                objectName: "convertGems"
                anchors { left: balances.right; verticalCenter: balances.verticalCenter }
                iconName: "swap_horiz"
                tint: Theme.quietText
                onClicked: conversion.ConvertGemtoKey()
            }
            DeliveredPicture {
                id: hand
                anchors { right: microphone.left; rightMargin: Theme.step; verticalCenter: parent.verticalCenter }
                width: 10 * Theme.step
                height: width
                key: equipment.hand
                transform: Scale { origin.x: hand.width / 2; xScale: hand.isLoaded ? -1 : 1 }
            }
            DeliveredPicture {
                id: microphone
                anchors { right: parent.right; verticalCenter: parent.verticalCenter }
                width: hand.width; height: width; key: equipment.microphone
            }
        }
        Row {
            id: categoryBar
            anchors { left: parent.left; right: parent.right; top: looks.bottom; margins: -Theme.margin; topMargin: Theme.step }

            Repeater {
                model: root.categories

                CategoryButton {
                    required property int index
                    required property var modelData

                    objectName: "category" + index
                    width: categoryBar.width / root.categories.length
                    text: modelData.name
                    iconName: modelData.icon
                    chosen: shop.category === index
                    enabled: !shop.changing
                    onClicked: shop.SelectCategory(index)
                }
            }
        }
        Heading {
            id: title
            anchors { left: parent.left; right: ownOnly.left; top: categoryBar.bottom; rightMargin: Theme.gap }
            height: Theme.touch
            text: root.categories[shop.category].title
        }
        ChoiceChip {
            id: ownOnly
            objectName: "ownItems"
            anchors { right: parent.right; top: title.top }
            text: "مال من"
            enabled: !shop.changing
            checked: shop.ownOnly
            onToggled: shop.ShowOwned(checked)
        }
        EvenRow {
            id: filters
            anchors { top: title.bottom; topMargin: visible ? Theme.step : -height }
            width: parent.width
            height: Theme.touch
            visible: !shop.ownOnly
            enabled: !shop.changing

            DropDown {
                objectName: "audience"
                visible: root.isForSomebody
                model: ["همه", "مرد", "زن"].concat(shop.category === 0 ? ["مجموعه‌ها"] : [])
                Binding on currentIndex { value: shop.audience }
                onActivated: index => shop.SelectAudience(index)
            }
            DropDown {
                objectName: "seasons"
                visible: shop.category < 2
                enabled: shop.choices.length > 0
                model: root.hasNoSets ? ["مجموعه‌ای ثبت نشده"] : shop.choices
                Binding on currentIndex { value: shop.choice }
                onActivated: index => shop.SelectorChanged(index)
            }
            DropDown {
                objectName: "priceOrder"
                model: ["پیش‌فرض", "ارزان‌ترین", "گران‌ترین"]
                Binding on currentIndex { value: shop.priceOrder }
                onActivated: index => shop.SortByPrice(index)
            }
        }
        ListFaces {
            anchors { left: parent.left; right: parent.right; top: filters.bottom; bottom: pager.top; topMargin: Theme.gap; bottomMargin: Theme.step }
            count: grid.count
            loading: shop.loading || shop.changing
            error: shop.problem
            emptyIcon: "checkroom"
            emptyText: shop.ownOnly ? "هنوز چیزی از این دسته ندارید."
                     : root.hasNoSets ? "هنوز مجموعه‌ای برای نمایش ثبت نشده است."
                     : "چیزی با این شرایط در فروشگاه نیست."
            onRetry: shop.RequestRefresh()

            GridView {
                id: grid
                anchors.fill: parent
                clip: true
                boundsBehavior: Flickable.StopAtBounds
                cacheBuffer: 0
                cellWidth: Math.floor(width / 4)
                cellHeight: cellWidth + 5 * Theme.step
                model: shop.cards

                T.ScrollIndicator.vertical: ScrollMark {}

                delegate: Item {
                    id: cell

                    required property var record

                    width: grid.cellWidth
                    height: grid.cellHeight

                    ShopCard {
                        anchors { fill: parent; margins: Theme.step / 2 }
                        record: cell.record
                        enabled: cell.record.canTap && !shop.changing
                        onClicked: shop.Selected(cell.record.key)
                    }
                }
            }
        }
        Row {
            id: pager

            readonly property bool isReady: !shop.loading && !shop.changing

            anchors { horizontalCenter: parent.horizontalCenter; bottom: parent.bottom }

            IconButton {
                objectName: "firstPage"; iconName: "last_page"
                filled: true; enabled: pager.isReady && !shop.isFirstPage
                onClicked: shop.Navigate(-2)
            }
            IconButton {
                objectName: "previousPage"; iconName: "chevron_right"
                filled: true; enabled: pager.isReady && !shop.isFirstPage
                onClicked: shop.Navigate(-1)
            }
            LinkButton { objectName: "pageNumber"; width: 18 * Theme.step; text: shop.pageLabel; enabled: pager.isReady; onClicked: shop.ChoosePage() }
            IconButton {
                objectName: "nextPage"; iconName: "chevron_left"
                filled: true; enabled: pager.isReady && !shop.isLastPage
                onClicked: shop.Navigate(1)
            }
            IconButton { objectName: "lastPage"; iconName: "first_page"; filled: true; enabled: pager.isReady && !shop.isLastPage; onClicked: shop.Navigate(2) }
        }
    }
    PurchaseDialog { id: purchase }
}
