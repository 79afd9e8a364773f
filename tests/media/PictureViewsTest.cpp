/*
 * Covers the views that show delivered pictures: plain ones, scenarios, room backgrounds and clan
 * images. The fixture fills the manifest so that each lookup leads to a recognisable key. Tests
 * then bind, hide, scroll or destroy views and compare the key shown, the leases held, and the log
 * lines and notices. A view may hold a lease only for what it currently shows.
 */
#include "media/pictures/ClanAppearanceView.h"
#include "media/pictures/RoomBackgroundImageBinding.h"
#include "media/pictures/ScenarioImageBinding.h"
#include "tests/media/MediaTest.h"

#include <QScopeGuard>

namespace Dravelin {
namespace {

using testing::ElementsAre;

const QString PictureNotice = "خطا در بارگذاری تصویر؛ دوباره تلاش کنید.";

class PictureViews : public MediaTest {
public:
    PictureViews() {
        AddPictures({"a", "b", "c", "d"});
        art->manifest.roomBackgrounds = {{0, "a"}, {1, "b"}};
        // Number 3 is in both scenario tables with different pictures, so the key shown tells
        // which table was used.
        art->manifest.legacyScenarioImages = {{3, "c"}, {12, "a"}};
        art->manifest.scenarioImages = {{3, "d"}, {GameMode::Zive, "b"}};
    }

    DeliveredSpriteView* ShowSpriteView() {
        Show("SpritePicture { objectName: 'image'; fallback: Placeholders.avatar }");
        return Find<DeliveredSpriteView>();
    }
};

TEST_F(PictureViews, ALatePictureIsNeverShownAndItsLeaseIsReleased) {
    // Each action looks its view up when it runs, because every round loads a new scene.
    const std::pair<Action, QString> interruptions[] = {
        {[&] { Forget(Find<DeliveredSpriteView>()->BindAsync(assets.get(), "b")); }, "b"},
        {[&] { Find<DeliveredSpriteView>()->Clear(); }, "fallback"},
        {[&] { hide(Element("image")); }, "fallback"},
        {[&] { destroy(Element("image")); }, "nothing"},
        {[&] { delete Element("image"); }, "nothing"},
    };
    for (const auto& [interrupt, expected] : interruptions) {
        DeliveredSpriteView* view = ShowSpriteView();
        assets->TrimIdleCache(false);
        art->Hold();
        const auto binding = Share(view->BindAsync(assets.get(), "a"));
        interrupt();
        art->Release();
        Frames(4);
        // An interrupted binding ends quietly instead of throwing. Only the round that binds "b"
        // leaves a lease, for "b" itself.
        EXPECT_NO_THROW(binding.Result());
        EXPECT_EQ(KeyShownBy("image"), expected);
        EXPECT_EQ(assets->LeaseCount(), expected == "b" ? 1 : 0);
    }
}

TEST_F(PictureViews, ABlankKeyKeepsThePictureAndARefusedOneShowsTheFallback) {
    DeliveredSpriteView* view = ShowSpriteView();
    Await(view->BindAsync(assets.get(), "a"));
    // The blank key is refused before anything changes, so the earlier picture stays.
    EXPECT_EQ(ErrorText(*this, view->BindAsync(assets.get(), " ")), "An asset key is required.");
    EXPECT_EQ(KeyShownBy("image"), "a");

    // The condition turns the picture down after binding has begun: its key is recorded, but the
    // fallback is shown and the lease returned.
    Await(view->BindAsync(assets.get(), "b", {}, [] { return false; }));
    EXPECT_EQ(KeyShownBy("image"), "fallback");
    EXPECT_EQ(view->CurrentKey(), "b");
    EXPECT_EQ(assets->LeaseCount(), 0);
}

TEST_F(PictureViews, OnlyRowsInSightHoldLeasesAndTouchingTheEdgeIsOutOfSight) {
    Show(R"(Flickable {
        objectName: 'list'; width: 100; height: 200; contentHeight: 400
        Column { Repeater { model: ['a', 'b', 'c', 'd']
            DeliveredPicture { objectName: modelData; key: modelData; width: 100; height: 100 } } } })");
    Advance(0.2);
    // The list is 200 high and its rows 100, so "c" starts exactly at the lower edge and is not
    // loaded. Scrolled by 200, "b" ends exactly at the upper edge and lets go.
    EXPECT_THAT(art->loads, testing::UnorderedElementsAre("a", "b"));

    setValue(Element("list"), "contentY", 200);
    Advance(0.12);
    EXPECT_EQ(KeyShownBy("b"), "nothing");
    EXPECT_EQ(KeyShownBy("d"), "d");
    EXPECT_EQ(assets->LeaseCount(), 2);

    hide(Element("list"));
    // Hiding releases at once, without waiting for the next look at what is in sight.
    EXPECT_EQ(assets->LeaseCount(), 0);
    show(Element("list"));
    Frames();
    EXPECT_EQ(KeyShownBy("c"), "c");
}

TEST_F(PictureViews, BoundViewsLoadByThemselvesOnceTheServiceIsReady) {
    ShowUnready(
        "DeliveredPicture { objectName: 'plain'; key: 'a' } ScenarioPicture { objectName: 'scenario'; scenario: 3 }");
    Advance(0.5);
    EXPECT_EQ(KeyShownBy("scenario"), "fallback");
    Await(assets->EnsureReadyAsync());
    Advance(0.14);
    EXPECT_EQ(KeyShownBy("plain"), "a");
    // A scenario number is looked up in the legacy table first, giving "c"; the image id 3 below
    // goes to the other table and gives "d".
    EXPECT_EQ(KeyShownBy("scenario"), "c");

    Find<ScenarioImageBinding>()->BindImageId(3);
    Frames();
    EXPECT_EQ(KeyShownBy("scenario"), "d");
    setValue(Element("scenario"), "scenario", int(GameMode::Zive));
    Frames();
    EXPECT_EQ(KeyShownBy("scenario"), "b");

    // Newer ones that no server has announced.
    setValue(Element("scenario"), "scenario", 12);
    Frames();
    EXPECT_EQ(KeyShownBy("scenario"), "a");
    setValue(Element("scenario"), "scenario", 13);
    Frames();
    // 13 is in neither table, which leads to the fallback but is not announced as a loading error.
    EXPECT_EQ(KeyShownBy("scenario"), "fallback");
    EXPECT_FALSE(Shows("خطا در بارگذاری تصویر سناریو"));
}

TEST_F(PictureViews, EveryFailureIsLoggedButNoticesComeOnlyEveryThreeSeconds) {
    art->failing = {"a"};
    Show("DeliveredPicture { objectName: 'first'; key: 'a' } DeliveredPicture { objectName: 'second' }");
    Advance(2);
    EXPECT_TRUE(Shows(PictureNotice));
    // Changes the text of the notice on screen, so that finding the original wording again would
    // mean a new notice.
    setText(FindShown(PictureNotice), "read");

    setValue(Element("second"), "key", "unknown");
    Frames(2);
    EXPECT_FALSE(Shows(PictureNotice));
    EXPECT_TRUE(Logged("[CatalogImage] Image unavailable: unknown (AssetDeliveryException)."));
    // The second failure falls within three seconds of the first notice: it is logged but not
    // announced.
    EXPECT_EQ(LoggedCount("Image unavailable"), 2);

    art->Hold();
    setValue(Element("second"), "key", "a");
    Frames(2);
    // The view is hidden before its failure arrives, so that failure is no longer its concern and
    // the count stays at 2.
    hide(Element("second"));
    art->Release();
    Advance(1);
    EXPECT_EQ(LoggedCount("Image unavailable"), 2);
}

TEST_F(PictureViews, ABackgroundFollowsTheRoomAndAnUnknownOneIsReportedOnce) {
    int active = 0;
    RoomBackgroundImageBinding::ActiveRoomBackground = [&] { return active; };
    // The hook is static and refers to a local variable, so it has to be cleared before that
    // variable is gone.
    const QScopeGuard forget([] { RoomBackgroundImageBinding::ActiveRoomBackground = nullptr; });
    Show("RoomBackgroundPicture { objectName: 'room'; followActiveRoom: true } Picture { objectName: 'choice' }");
    Advance(0.5);
    active = 1;
    Advance(0.12);
    EXPECT_EQ(KeyShownBy("room"), "b");

    active = 7;
    // Long enough to look at the room several times; the unknown background is still logged only
    // once.
    Advance(1);
    EXPECT_EQ(KeyShownBy("room"), "fallback");
    EXPECT_EQ(LoggedCount("[RoomBackground] Unknown room background runtime ID: 7"), 1);
    EXPECT_TRUE(Shows("تصویر پس‌زمینه بارگذاری نشد"));

    // A plain picture cannot be bound until `AttachChoice` has prepared it. Its "a" comes from
    // what is already loaded.
    EXPECT_FALSE(RoomBackgroundImageBinding::TryBind(Element("choice"), 0));
    RoomBackgroundImageBinding::AttachChoice(Element("choice"), 0);
    Frames();
    EXPECT_EQ(KeyShownBy("choice"), "a");
    EXPECT_THAT(art->loads, ElementsAre("a", "b"));
}

TEST(ClanKeys, IdsAreCanonicalOrInvalid) {
    // Blanks, the plus sign and leading zeros are dropped, so one clan has one key. A negative,
    // empty, non-numeric or too large id gives the fixed word, and its text never enters the key.
    EXPECT_EQ(ClanAppearanceView::Key(false, " +007 "), "clan/avatar/7");
    for (const char* id : {"-1", "", "7/../1", "99999999999"})
        EXPECT_EQ(ClanAppearanceView::Key(true, id), "clan/banner/invalid");
}

} // namespace
} // namespace Dravelin
