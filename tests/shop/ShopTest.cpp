#include "account/ShopCatalogPolicy.h"
#include "api/GemTurn.h"
#include "app/startup/GameManager.h"
#include "core/Files.h"
#include "localserver/assets/AssetHost.h"
#include "media/emoji/LoopingEmoji.h"
#include "media/pictures/DeliveredSpriteView.h"
#include "settings/GameState.h"
#include "shop/CustomizationShopController.h"
#include "shop/CustomizationShopDialog.h"
#include "tests/support/assets/SampleArt.h"
#include "tests/support/walk/RoomsClient.h"
#include "ui/dialogs/UiPageDialog.h"

#include <QDirIterator>

namespace Dravelin {
namespace {

using Local::Fault;
using Shop::CustomizationShopController;

constexpr auto Purchases = "services/UpdateCustomizationNew";

class ShopTest : public RoomsClient {
public:
    ShopTest() {
        LaunchToMainPage();
        Tap("shop");
        Reach("avatar/20");
    }

    CustomizationShopController& Page() { return *Find<CustomizationShopController>(); }
    void Settle() {
        PassNotice();
        Expect("the end of the change", [&] { return !Page().changing && !Page().loading; });
    }
    void Buy(const QString& item) {
        Tap(item);
        Expect("the item's picture", [&] { return Reach("buy")->isEnabled(); });
        Tap("buy");
    }
    bool Has(const QString& item) { return FindShown(item); }
    void Choose(const char* dropDown, const char* option) {
        Tap(dropDown);
        Tap(option);
        Settle();
    }
    /// What the page shows of the item is what the server has, and the client knows the gems.
    void ExpectHonest(int group, int item) {
        const bool isOwned = ServerAccount().Owns(group, item);
        const auto& cards = Page().Cards();
        bool isListed = false;
        for (int row = 0; row < cards->rowCount(); ++row) {
            const QVariantMap card = cards->data(cards->index(row, 0), Qt::UserRole).toMap();
            if (card["key"] != ShopCatalogPolicy::Key(group, item))
                continue;
            isListed = true;
            EXPECT_EQ(card["isOwned"].toBool(), isOwned);
        }
        EXPECT_TRUE(isListed);
        EXPECT_EQ(GameState::instance->CashUserData->Gem, ServerAccount().profile.Gem);
    }
};

TEST_F(ShopTest, EveryCategoryCanBeWalkedFilteredAndSorted) {
    Look("shop-avatars");
    EXPECT_EQ(textOf(Reach("pageNumber")), "1/?");
    Click("nextPage");
    Reach("2/2");
    Reach("avatar/59");
    Click("pageNumber");
    Fill("pageNumber", "۱");
    Key(Qt::Key_Return);
    Reach("1/2");

    Choose("audience", "زن");
    EXPECT_TRUE(Has("avatar/21") && !Has("avatar/20"));
    Choose("seasons", "همهٔ فصل‌ها");
    Reach("avatar/1");
    Choose("priceOrder", "گران‌ترین");
    EXPECT_FALSE(Has("avatar/1"));
    Choose("audience", "مجموعه‌ها");
    Look("shop-sets");
    Choose("seasons", "کلاه‌به‌سرها");
    Reach("avatar/4");
    EXPECT_FALSE(Has("avatar/3"));

    // Another category begins without the choices of the last one, and never looks empty.
    Click("category4");
    EXPECT_TRUE(Page().loading);
    Reach("همه");
    Click("category1");
    Reach("فصل سوم");

    const std::array cards{"avatar/24", "frame/2", "tombstone/0",    "emoji-preview/3",
                           "hand/1",    "mic/1",   "sticker-pack/1", "room-background/3"};
    for (int group = 0; group < std::ssize(cards); ++group) {
        Click("category" + QString::number(group));
        Reach(cards[group]);
        Look("shop-" + QString(cards[group]).section('/', 0, 0));
    }

    Key(Qt::Key_Escape);
    Click("profile");
    Tap("ownLook");
    Reach("avatar/24");
}

TEST_F(ShopTest, AnotherPageBeginsAtItsTop) {
    Choose("seasons", "همهٔ فصل‌ها");
    const QRectF place = boundsOf(Reach("avatar/0"));
    Wheel({540, 1200}, -9);
    Advance(1);
    Click("nextPage");
    EXPECT_EQ(boundsOf(Reach("avatar/32")), place);
}

TEST_F(ShopTest, ThatThereAreNoSetsIsSaidOnlyOnceItIsKnown) {
    constexpr auto none = "مجموعه‌ای ثبت نشده";
    Https().SetFault("customization-sets", Fault::Status(500));
    Choose("audience", "مجموعه‌ها");
    Reach("تلاش دوباره");
    Look("shop-sets-unknown");
    EXPECT_FALSE(Has(none));
    Https().SetFault("customization-sets", Fault::Status(200, "[]"));
    Click("تلاش دوباره");
    Reach("هنوز مجموعه‌ای برای نمایش ثبت نشده است.");
    Look("shop-sets-none");
    EXPECT_TRUE(Has(none));
    EXPECT_FALSE(Reach("seasons")->isEnabled());
}

TEST_F(ShopTest, WhatIsBoughtIsPaidOnceAndWornAtOnce) {
    const int gems = ServerAccount().profile.Gem;
    Https().KeepRequests();
    Tap("avatar/20");
    QQuickItem* buy = Reach("buy");
    Expect("the picture", [&] { return buy->isEnabled(); });
    Look("shop-purchase");
    const QPointF place = boundsOf(buy).center();
    Click(buy);
    Click(place);
    Settle();
    EXPECT_EQ(Https().Requests(Purchases).size(), 1);
    EXPECT_EQ(ServerAccount().profile.Gem, gems - 10);
    EXPECT_EQ(ServerAccount().Appearance().AvatarId, 20);
    ExpectHonest(0, 20);

    Click("category6");
    Tap("sticker-pack/2");
    Expect("the stickers", [&] { return Reach("buy")->isEnabled(); });
    Look("shop-stickers");
    Tap("buy");
    ExpectText("خرید انجام شد.");
    Settle();
    ExpectHonest(6, 2);
    EXPECT_FALSE(FindShown("sticker-pack/2")->isEnabled());

    Click("category3");
    Tap("emoji-preview/0");
    ExpectText("آیتم غیرفعال شد.");
    Settle();
    Tap("emoji-preview/0");
    ExpectText("آیتم فعال شد.");
    Settle();
    EXPECT_EQ(ServerAccount().profile.Gem, gems - 10 - 30);

    Click("ownItems");
    Settle();
    Look("shop-own");
    EXPECT_FALSE(Has("emoji-preview/15"));
    Click("back");
    EXPECT_EQ(textOf(Reach("mainGems")), QString::number(ServerAccount().profile.Gem));
}

TEST_F(ShopTest, AnEmojiCanBeBoughtWhileItPlays) {
    Click("category3");
    Tap("emoji-preview/9");
    const auto emojis = componentsInChildren<LoopingEmoji>(Find<Shop::CustomizationShopDialog>()->element());
    ASSERT_EQ(emojis.size(), 1);
    Expect("the emoji", [&] { return emojis.front()->Instance(); });
    Frames(2);
    Look("shop-purchase-emoji");
    EXPECT_TRUE(Reach("buy")->isEnabled());
    Tap("buy");
    Settle();
    EXPECT_TRUE(ServerAccount().Owns(3, 9));
    ExpectHonest(3, 9);
}

/// The usual art, but for one emoji that does not play.
class BrokenArt : public RoomsClient {
public:
    BrokenArt() {
        for (const QDir folder : {ArtFolder() + "/delivered", ArtFolder() + "/scenarios"}) {
            for (QDirIterator file(folder.path(), QDir::Files, QDirIterator::Subdirectories); file.hasNext();) {
                const QString name = folder.relativeFilePath(file.next());
                art.Put(name, name == "emoji-playback/9.json" ? "{}" : ReadFile(file.filePath()).value());
            }
        }
        servers->Get<Local::AssetHost>().Publish(art.Folder());
    }

    SampleArt art;
};

TEST_F(BrokenArt, AnEmojiThatCannotPlayIsNotSold) {
    LaunchToMainPage();
    Tap("shop");
    Tap("category3");
    Tap("emoji-preview/9");
    Reach("خطا در بارگذاری تصویر؛ دوباره تلاش کنید.");
    PassNotice();
    Look("shop-purchase-broken");
    EXPECT_FALSE(FindShown("buy")->isEnabled());
}

TEST_F(ShopTest, TheQuestionForAPageGoesWithTheAccount) {
    Click("pageNumber");
    Reach("رفتن به صفحه");
    GameManager::instance->LogoutLocalOnly();
    Reach("login");
    Expect("the end of the question", [&] { return !Find<UiPageDialog>(); });
}

TEST_F(ShopTest, WithTooFewGemsNothingIsBought) {
    ServerAccount().profile.Gem = 5;
    Buy("avatar/20");
    ExpectText("الماس کافی ندارید.");
    Settle();
    EXPECT_FALSE(ServerAccount().Owns(0, 20));
    EXPECT_EQ(ServerAccount().profile.Gem, 5);
}

TEST_F(ShopTest, WhateverBecomesOfTheAnswerTheShopShowsWhatTheServerHas) {
    const std::pair<Fault, bool> answers[] = {{Fault::Lost(), true},
                                              {Fault::Dropped(), false},
                                              {Fault::Rubbish(), false},
                                              {Fault::CutOff(), true},
                                              {Fault::Status(500), false}};
    int gems = ServerAccount().profile.Gem;
    for (int item = 20; const auto& [fault, isCarriedOut] : answers) {
        Https().SetFault(Purchases, fault);
        Https().KeepRequests();
        Buy(ShopCatalogPolicy::Key(0, item));
        Settle();
        Https().ClearFaults();
        EXPECT_EQ(Https().Requests(Purchases).size(), 1);
        EXPECT_EQ(ServerAccount().Owns(0, item), isCarriedOut);
        gems -= isCarriedOut ? 10 * (1 + item % 5) : 0;
        EXPECT_EQ(ServerAccount().profile.Gem, gems);
        ExpectHonest(0, item);
        ++item;
    }
}

TEST_F(ShopTest, WhoLeavesOrSignsOutBeforeAnAnswerFindsWhatWasPaidFor) {
    const std::array steps{Purchases, "user-customizations/users", "user-customizations/items/change-state"};
    for (int item = 20; const bool signsOut : {false, true}) {
        for (const char* step : steps) {
            SCOPED_TRACE(step);
            const int gems = ServerAccount().profile.Gem;
            Https().SetFault(step, Fault::Late(), 1);
            Buy(ShopCatalogPolicy::Key(0, item));
            Expect("the late answer", [&] { return Https().LateAnswerCount() == 1; });
            if (signsOut)
                GameManager::instance->LogoutLocalOnly();
            else
                Click("back");
            Https().ReleaseLateAnswers();
            if (signsOut) {
                Reach("login");
                SubmitLogin();
                ReachMainPage();
            }
            EXPECT_EQ(ServerAccount().profile.Gem, gems - 10 * (1 + item % 5));
            Expect("the gems that are left",
                   [&] { return textOf(Reach("mainGems")) == QString::number(ServerAccount().profile.Gem); });
            PassNotice();
            Tap("shop");
            Reach(ShopCatalogPolicy::Key(0, item));
            Settle();
            ExpectHonest(0, item);
            ++item;
        }
    }
}

TEST_F(ShopTest, NothingMoreIsSoldUntilTheGemsAreKnownAgain) {
    Https().SetFault(Purchases, Fault::Lost());
    Https().SetFault("user-customizations/items/change-state", Fault::Status(500));
    Https().SetFault("services/getBaseData", Fault::Status(500));
    Buy("avatar/20");
    ExpectText("نتیجهٔ خرید را با بروزرسانی موجودی بررسی کنید؛ دوباره تلاش کنید.");
    PassNotice();
    ExpectText("بروزرسانی موجودی انجام نشد؛ دوباره تلاش کنید.");
    EXPECT_FALSE(Has("avatar/21"));

    Https().ClearFaults();
    Tap("تلاش دوباره");
    Reach("avatar/21");
    ExpectHonest(0, 20);
}

TEST_F(ShopTest, ABalanceThatIsStillReadAtTheSignOutHoldsUpNobodysGems) {
    Https().SetFault("user-customizations/items/change-state", Fault::Status(500));
    Https().SetFault("services/getBaseData", Fault::Late(), 1);
    Buy("avatar/20");
    Expect("the late answer", [&] { return Https().LateAnswerCount() == 1; });
    const auto next = NextGemTurn();
    EXPECT_FALSE(next.IsDone());
    GameManager::instance->LogoutLocalOnly();
    Reach("login");
    Expect("the next turn", [&] { return next.IsDone(); });
}

TEST_F(ShopTest, WhatIsWornIsShownAgainOnceTheItemsAreKnownAgain) {
    const auto isWorn = [&] {
        const auto views = componentsInChildren<DeliveredSpriteView>(Page().element());
        return std::ranges::all_of(std::array{"frame/", "hand/", "mic/"}, [&](const char* kind) {
            return std::ranges::any_of(
                views, [&](const auto* view) { return view->IsLoaded() && view->CurrentKey().startsWith(kind); });
        });
    };
    Expect("the player's looks", isWorn);
    Https().SetFault("user-customizations/users", Fault::Status(500));
    Buy("avatar/20");
    Reach("تلاش دوباره");
    Https().ClearFaults();
    PassNotice();
    Tap("تلاش دوباره");
    Expect("the player's looks", isWorn);
    ExpectHonest(0, 20);
}

TEST_F(ShopTest, APageThatCannotBeReadSaysWhyAndIsReadWhenAskedAgain) {
    const QString wrongSource = R"([{"price":1,"Category":2,"source":77,"isActive":true,"idItem":2}])";
    const std::tuple<const char*, Fault, const char*, const char*> answers[] = {
        {"category1", Fault::Rubbish(), "خطا در بارگذاری فهرست؛ دوباره تلاش کنید.", "frame/2"},
        {"category2", Fault::Status(200, wrongSource),
         "فایل‌های دانلودی بازی با فهرست فروشگاه هماهنگ نیستند؛ محتوای بازی باید به‌روز شود.",
         "tombstone/2"}};
    for (const auto& [category, fault, text, item] : answers) {
        Https().SetFault("customization-catalog/items", fault);
        Click(category);
        Reach(text);
        Https().ClearFaults();
        Click("تلاش دوباره");
        Reach(item);
    }
}

TEST_F(ShopTest, OnlyCardsInSightHoldTheirPictures) {
    Look("shop-cards");
    const auto loaded = [&] {
        const auto views = componentsInChildren<DeliveredSpriteView>(stage->DesignArea());
        return std::ranges::count_if(views, [](const auto* view) { return view->CurrentKey().startsWith("avatar/"); });
    };
    EXPECT_GT(loaded(), 8);
    EXPECT_LT(loaded(), 26);
    const auto page = Page().element();
    Click("back");
    Frames(2);
    for (const auto* view : componentsInChildren<DeliveredSpriteView>(page))
        EXPECT_FALSE(view->IsLoaded());
}

} // namespace
} // namespace Dravelin
