/*
 * Runs the shop page against local services that can be given grants and faults, and checks
 * paging, wearing, buying and recovery from bad answers. The fixture launches the client, puts the
 * page on the stack and waits for avatars, so its tests start with a filled page. The last test
 * does without all that: it fills a small grid directly and scrolls it to see what reused cells
 * carry over.
 */
#include "account/CustomizationSessionCoordinator.h"
#include "kept/pages/AvtarsDataSource.h"
#include "kept/pages/CustomizationPresenter.h"
#include "kept/pages/CustomizationUI.h"
#include "services/hub/ServiceHub.h"
#include "services/legacy/CustomizationManager.h"
#include "settings/GameState.h"
#include "shell/UIManager.h"
#include "shell/pages/Page.h"
#include "tests/support/walk/RoomsClient.h"

namespace Dravelin {
namespace {

/// The older shop, in a scene that has no other.
class CustomizationPage : public RoomsClient {
public:
    CustomizationPage() {
        // This grant is what lets a later test wear item1-3 without paying.
        ServerAccount().Grant(1, 3);
        LaunchToMainPage();
        UIManager::instance->customizationShop = nullptr;
        m_page = instantiate("Kept/pages/CustomizationPage", PageStack::instance->element());
        Open();
        Expect("the avatars", [&] { return AvatarCells() > 0; });
    }

    void Open() { show(m_page); }

    qsizetype AvatarCells() const { return Find<CustomizationPresenter>()->parentAvatars->childItems().size(); }
    // Replaces the whole cached record with ids 0 to count - 1; the refresh then makes the open
    // page read it again.
    static void OwnAvatars(int count) {
        QList<CustomizeConfig> owned;
        for (int id = 0; id < count; ++id)
            owned.append({0, id, true, id == 0});
        GameState::instance->CashUserData->CustomizationModelStr = WriteRecord(owned);
        UIManager::instance->RefreshAllPageInfo();
    }

private:
    QQuickItem* m_page = nullptr;
};

TEST_F(CustomizationPage, PagesStayInsideTheirRangeAndNoRowShowsTwice) {
    CustomizationPresenter& page = *Find<CustomizationPresenter>();
    const qsizetype cells = AvatarCells();
    page.GotoLastPage();
    page.GotoNextPage();
    page.BindCustomization();
    page.BindCustomization();
    Reach("42/67");
    EXPECT_EQ(AvatarCells(), cells);
    // With many pages these buttons jump instead of going to an end: firstPage leads from 42 to
    // 18, and lastPage further down from 1 to 17. With two pages lastPage does reach the end.
    Click("firstPage");
    Reach("18/67");

    // A page holds 32 cells, so 33 avatars make two pages, the second with one cell. Emptying the
    // list while page 2 is open must fall back to 1/1, not to a page that no longer exists.
    OwnAvatars(33);
    Click("ownAvatars");
    EXPECT_EQ(AvatarCells(), 32);
    Click("lastPage");
    Reach("2/2");
    EXPECT_EQ(AvatarCells(), 1);
    OwnAvatars(0);
    Reach("1/1");
    EXPECT_EQ(AvatarCells(), 0);

    Click("ownAvatars");
    Reach("1/67");
    EXPECT_EQ(AvatarCells(), 32);
    Click("lastPage");
    Reach("17/67");
}

TEST_F(CustomizationPage, AnOwnedItemIsWornForNothingAndOneOffSaleCannotBeBought) {
    const int gems = ServerAccount().profile.Gem;
    Click("قاب");
    Tap("item1-3");
    Expect("the worn frame", [&] { return isChecked(FindShown("item1-3")); });
    EXPECT_FALSE(isChecked(FindShown("item1-0")));
    EXPECT_EQ(ServerAccount().Appearance().FrameId, 3);
    EXPECT_EQ(ServerAccount().profile.Gem, gems);

    PassNotice();
    // The loop takes references so that the manager's own entries change; the page learns of it
    // through the refresh.
    for (Customize& item : CustomizationManager::instance->Customizes)
        item.isActive = false;
    UIManager::instance->RefreshAllPageInfo();
    Frames();
    Tap("item1-7");
    EXPECT_FALSE(Reach("buy")->isEnabled());
}

TEST_F(CustomizationPage, WhenTheNewLooksCannotBeReadThePlayerIsToldAndKeepsTheOldOnes) {
    // The fault is set after the page has loaded, so the session still has avatar 0 to keep.
    Https().SetFault("user-customizations/users", Local::Fault::Rubbish());
    Tap("item0-2");
    Tap("buy");
    ExpectText("خطا بروزرسانی");
    const CustomizationSessionCoordinator& items = *ServiceHub::Instance->Customization();
    EXPECT_EQ(items.Read(items.Session()).Value().ActiveItems(0), QList{0});
}

TEST_F(CustomizationPage, ACatalogueThatFailedIsFetchedAgainAlsoUnderTheOwnAvatars) {
    Https().SetFault("services/GetCustomizationList", Local::Fault::Rubbish());
    for (const char* button : {"nextPage", "ownAvatars", "back"}) {
        Tap(button);
        Expect("the end of the call", [&] { return !Find<CustomizationPresenter>()->IsLoading(); });
        PassNotice();
    }
    Https().ClearFaults();
    Open();
    Tap("قاب");
    Reach("item1-3");
}

using AvatarGrid = SceneTest;

TEST_F(AvatarGrid, AReusedCellKeepsNothingOfItsEarlierItem) {
    Load(R"(import Dravelin.Kept
        import Dravelin.Ui
        Item {
            AvtarsDataSource { recycleViewAvatar: avatars }
            GridView {
                id: grid
                width: 400; height: 400; cacheBuffer: 0; currentIndex: -1; reuseItems: true
                model: VirtualRows { id: avatars }
                delegate: VirtualRow {
                    rows: avatars
                    sourceComponent: Item {
                        id: cell
                        property bool checked
                        width: 100; height: 100
                        CustomizationUIRecycle { pricePanel: price; tglActive: cell }
                        Item { id: price }
                    }
                }
            }
        })");
    QList<Customize> avatars;
    QList<CustomizeConfig> owned;
    // The 400 by 400 view holds 16 cells at GridView's default size of 100 by 100, so the owned
    // ids 0 to 15 exactly fill the first view. Cells bound to later ids must show a price and no
    // check.
    for (int id = 0; id < 2000; ++id)
        avatars.append({.idItem = id});
    for (int id = 0; id < 16; ++id)
        owned.append({0, id, true, true});
    AvtarsDataSource::instance->InitData(avatars, owned);
    Frames(2);
    ASSERT_TRUE(isChecked(FindShown("item0-0")));

    for (int notch = 0; notch < 20; ++notch) {
        Wheel({200, 200}, -1);
        Advance(0.5);
    }
    const auto cells = componentsInChildren<CustomizationUIRecycle>(stage->DesignArea());
    // Fewer than 40 cells for 2000 rows shows that they are reused, and more than 15 with an id
    // from 40 up shows that the scroll went well past the owned ones. Without both, the loop below
    // would prove little.
    EXPECT_LT(cells.size(), 40);
    EXPECT_GT(std::ranges::count_if(cells, [](const auto* cell) { return cell->id >= 40; }), 15);
    for (const CustomizationUIRecycle* cell : cells) {
        EXPECT_EQ(isShownItself(cell->PricePanel), cell->id >= 16);
        EXPECT_EQ(isChecked(cell->element()), cell->id < 16);
    }
}

} // namespace
} // namespace Dravelin
