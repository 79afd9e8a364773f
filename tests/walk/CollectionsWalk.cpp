#include "account/ShopCatalogPolicy.h"
#include "media/pictures/DeliveredSpriteView.h"
#include "tests/support/walk/RoomsClient.h"

namespace Dravelin {
namespace {

using CollectionsWalk = RoomsClient;

TEST_F(CollectionsWalk, AFrameIsPutOnFromTheOwnCard) {
    ServerAccount().Grant(CustomizationGroup::Frame, 5);
    const QString newest = "collection" + QString::number(ServerAccount().items.last().id);
    const auto isFramed = [](const QQuickItem* place) {
        return std::ranges::any_of(componentsInChildren<DeliveredSpriteView>(place), [](const auto* view) {
            return view->IsLoaded() && view->CurrentKey() == "frame/5";
        });
    };
    LaunchToMainPage();
    Tap("profile");
    Tap("ownCard");
    Tap("آیتم‌ها");
    Tap("collectionFilters");
    Tap("قاب");
    QQuickItem* button = findElement(Reach(newest), "activate");
    Expect("the button", [&] { return button->isEnabled(); });
    Look("card-items");
    Click(button);
    Expect("the frame", [&] { return ServerAccount().Appearance().FrameId == 5; });
    Expect("the frame on the card", [&] { return isFramed(Reach("cardName")->parentItem()->parentItem()); });

    Click("دستاوردها");
    Reach("تازه‌وارد");
    Look("card-achievements");
    Click("کارت‌ها");
    Reach("moreCollection");
    Look("card-prizes");
    Key(Qt::Key_Escape);
    Key(Qt::Key_Escape);
    Expect("the frame on the main page", [&] { return isFramed(Reach("profile")); });
}

} // namespace
} // namespace Dravelin
