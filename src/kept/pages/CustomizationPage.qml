import QtQuick
import Dravelin.Kept
import Dravelin.Media
import Dravelin.Services
import Dravelin.Shop
import Dravelin.Ui

// Where avatars, frames, tombstones and emoji are bought and put on.
Item {
    id: root

    function showAvatars() {
        avatars.rewind()
        shop.BindCustomization()
    }

    function showChosenSet() {
        shop.GotoFirstPage()
        showAvatars()
    }

    anchors.fill: parent
    visible: false
    onVisibleChanged: purchase.visible = false

    MyShopItem { id: conversion }
    CustomizationPresenter {
        id: shop
        templateCustomization: ItemCell {}
        parentAvatars: avatars.cells
        parentAvatarFrames: frames.cells
        parentTombstones: tombstones.cells
        parentEmojies: emoji.cells
        tglMyBuy: ownOnly
        dropDownAvatarSession: sets
        tglAvatarMan: gender.first
        tglAvatarWoman: gender.second
        txtCustmozationcurentPage: pageNumber
        txtCustmozationDisplayname: name
        imgCustomization: wornAvatar
        imgFrameCustomization: wornFrame
    }
    TitledPage {
        title: "فروشگاه"
        onBack: root.visible = false

        Item {
            id: looks
            width: parent.width
            height: wornFrame.height

            PlayerAvatar { id: wornAvatar; objectName: "wornAvatar"; anchors.centerIn: wornFrame; width: 0.8 * wornFrame.width }
            DeliveredPicture { id: wornFrame; anchors.left: parent.left; width: 19 * Theme.step; height: width }
            RichLabel {
                id: name
                anchors { left: wornFrame.right; right: parent.right; leftMargin: Theme.gap; bottom: parent.verticalCenter; bottomMargin: Theme.step }
                size: Theme.headingSize
                bold: true
            }
            Balances { id: balances; anchors { left: name.left; top: parent.verticalCenter; topMargin: Theme.step } }
            IconButton {
                objectName: "convertGems"
                anchors { left: balances.right; verticalCenter: balances.verticalCenter }
                iconName: "swap_horiz"
                tint: Theme.quietText
                onClicked: conversion.ConvertGemtoKey()
            }
        }
        TabStrip { id: tabs; anchors { top: looks.bottom; topMargin: Theme.gap } width: parent.width; titles: ["چهره", "قاب", "سنگ قبر", "شکلک"] }
        TabBody {
            strip: tabs
            index: 0

            Row {
                id: filters
                anchors.left: parent.left
                spacing: Theme.step

                ChoiceChip {
                    id: ownOnly
                    objectName: "ownAvatars"
                    text: "مال من"
                    // The catalogue comes back at its page 1, which belongs to the second set.
                    onToggled: { sets.currentIndex = 1; root.showAvatars() }
                }
                DropDown {
                    id: sets; objectName: "avatarSets"; width: 34 * Theme.step
                    model: ["چهره‌های تازه", "چهره‌های قدیم"]
                    onActivated: root.showChosenSet()
                }
                TogglePair {
                    id: gender
                    width: tabs.width - ownOnly.width - sets.width - 2 * Theme.step
                    visible: !ownOnly.checked && sets.currentIndex === 0
                    firstText: "مرد"
                    secondText: "زن"
                    checked: true
                    onToggled: root.showChosenSet()
                }
            }
            ItemShelf {
                id: avatars
                anchors { topMargin: filters.height + Theme.gap; bottomMargin: pager.height + Theme.step }
                presenter: shop
                emptyText: ownOnly.checked ? "هنوز چهره‌ای نخریده‌اید." : "در این صفحه چهره‌ای نیست."
            }
            Row {
                id: pager
                anchors { horizontalCenter: parent.horizontalCenter; bottom: parent.bottom }

                IconButton { objectName: "firstPage"; iconName: "last_page"; filled: true; enabled: !shop.isFirstPage; onClicked: root.showChosenSet() }
                IconButton {
                    objectName: "previousPage"; iconName: "chevron_right"; filled: true; enabled: !shop.isFirstPage
                    onClicked: { shop.GotoPrePage(); root.showAvatars() }
                }
                PlainLabel { id: pageNumber; objectName: "pageNumber"; width: 18 * Theme.step; height: Theme.touch; bold: true; centered: true }
                IconButton {
                    objectName: "nextPage"; iconName: "chevron_left"; filled: true; enabled: !shop.isLastPage
                    onClicked: { shop.GotoNextPage(); root.showAvatars() }
                }
                IconButton {
                    objectName: "lastPage"; iconName: "first_page"; filled: true; enabled: !shop.isLastPage
                    onClicked: { shop.GotoLastPage(); root.showAvatars() }
                }
            }
        }
        TabBody { strip: tabs; index: 1; ItemShelf { id: frames; presenter: shop } }
        TabBody { strip: tabs; index: 2; ItemShelf { id: tombstones; presenter: shop } }
        TabBody { strip: tabs; index: 3; ItemShelf { id: emoji; presenter: shop } }
    }
    BuyDialog { id: purchase }
}
