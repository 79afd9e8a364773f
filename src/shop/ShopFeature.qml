import QtQuick
import Dravelin.Engine
import Dravelin.Shell
import Dravelin.Ui

Item {
    id: root

    required property EntryPlaces places

    // Set before an account is opened, which then passes over what only the older shop needs.
    References { target: UIManager.instance; property Item customizationShop: root }
    Page { id: shop; source: "Shop/ShopPage" }

    Entry { place: root.places.mainBar; content: BarButton { objectName: "shop"; text: "فروشگاه"; iconName: "storefront"; onClicked: shop.Open() } }
    Entry {
        place: root.places.profileRows
        content: ListRow { objectName: "ownLook"; text: "آواتار من"; iconName: "face"; chevron: true; onClicked: shop.Open().showAvatars() }
    }
}
