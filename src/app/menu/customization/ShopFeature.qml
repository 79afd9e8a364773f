import QtQuick
import Dravelin.Shell
import Dravelin.Ui

Item {
    id: root

    required property EntryPlaces places

    Page { id: shop; source: "App/menu/customization/CustomizationPage" }

    Entry { place: root.places.mainBar; content: BarButton { objectName: "shop"; text: "فروشگاه"; iconName: "storefront"; onClicked: shop.Open() } }
}
