/*
 * Loads lists with numbered rows, scrolls them and compares where the rows stand with places
 * worked out by hand. The first three tests take the dynamic list, the others the recycler. The
 * numbers rest on a view 600 wide and 1000 high and, in the recycler, on cells of 100 by 100.
 */
#include "tests/support/kept/KeptLists.h"
#include "tests/support/lists/ListsFixture.h"

namespace Dravelin {
namespace {

using KeptListsTest = ListsFixture<KeptLists>;

TEST_F(KeptListsTest, FixedRowsTakeTheTemplatesHeightAndKeepABufferedWindow) {
    auto* list = lists.Dynamic(true, false);
    list->fixedItemHeight = 40;
    list->itemSpacing = 10;
    list->LoadData(Records(0, 3));
    EXPECT_EQ(list->Rows().SpareCount(), 0);
    list->LoadMoreData(Records(3, 47));
    // The template's 100 wins over the fixed 40: each row takes 100 + 10, less the gap after the
    // last. At offset 250 ten rows, 2 to 11, are in view, and four more are kept as a buffer.
    EXPECT_EQ(valueOf(lists.View(), "contentHeight"), 50 * 110 - 10);
    ScrollTo(250);
    EXPECT_EQ(list->Rows().Shown().size(), 14u);

    hide(list->element());
    show(list->element());
    EXPECT_EQ(Row(3).top(), 80);
    list->AddMoreDataToTop({"row 99"});
    EXPECT_EQ(Row(99).top(), 0);
    EXPECT_EQ(Row(0).top(), 110);
}

TEST_F(KeptListsTest, TheEndIsSignalledOnlyAfterWholeLoads) {
    auto* list = lists.Dynamic(true, false);
    int ends = 0;
    list->onScrollToEnd = [&] { ++ends; };
    list->LoadData(Records(0, 20));
    ScrollTo(900);
    EXPECT_EQ(ends, 0);
    // An offset 5 short of the end already counts as the end.
    ScrollTo(995);
    ScrollTo(1000);
    EXPECT_EQ(ends, 2);
    list->AddMoreData({"row 20"});
    ScrollTo(1100);
    EXPECT_EQ(ends, 2);
}

TEST_F(KeptListsTest, InReverseOrderTheNewestRowsShowAndMeasuringMovesNothing) {
    auto* list = lists.Dynamic(false, true);
    list->LoadData(Records(0, 200, 140));
    EXPECT_EQ(Row(199).bottom(), 1000);
    list->AddMoreData({"row 200", 300});
    EXPECT_EQ(Row(200), QRectF(0, 700, 600, 300));

    for (int step = 1; step <= 8; ++step) {
        ScrollTo(valueOf(lists.View(), "contentY").toReal() - 140);
        // Each step moves up by one row of 140, so the next older row ends at 700, where row 200
        // began. The check after it looks at the join five rows higher, at 700 - 5 * 140 = 0, the
        // upper edge of the view.
        EXPECT_EQ(Row(199 - step).bottom(), 700);
        EXPECT_EQ(Row(194 - step).bottom(), Row(195 - step).top());
    }
}

TEST_F(KeptListsTest, ARecyclerRebindsOnlyWhatLeftItsCacheAndStaysSmall) {
    auto* list = lists.Recycled(1000);
    ScrollTo(350);
    const int bindings = list->bindings;
    ScrollTo(50);
    EXPECT_EQ(list->bindings, bindings);

    ScrollTo(50'000);
    EXPECT_EQ(Row(500).top(), 0);
    EXPECT_EQ(valueOf(lists.View(), "contentItem").value<QQuickItem*>()->childItems().size(), 13 + 3 + 3);
    // The rows are 0 to 999, so 1000 names none and the offset stays.
    list->ScrollTo(1000);
    EXPECT_EQ(list->Offset(), 50'000);
}

TEST_F(KeptListsTest, AShortRecyclerStandsStillAtItsOwnEnd) {
    auto* list = lists.Recycled(3, "isReverse: true");
    Drag({300, 800}, {300, 200});
    list->SmothScrollTo(2);
    Advance(0.2);
    EXPECT_EQ(list->ToString(), "Attached: {0,1,2,} Cache: {} Pool: {}");
    EXPECT_EQ(Row(0).bottom(), 1000);
    list->element()->setHeight(200);
    EXPECT_EQ(Row(0).bottom(), 200);

    lists.Recycled(3, "spacing: Qt.point(0, -100)");
    // A spacing of -100 cancels the row height, yet rows still advance by 1, which puts row 2 at
    // 2.
    EXPECT_EQ(Row(2).top(), 2);
}

TEST_F(KeptListsTest, ASmoothScrollArrivesOnEitherAxisAndStopsAtAPress) {
    // Row 7 lands on the leading edge, which is the far one in reverse, and is centred across:
    // (600 - 100) / 2 = 250 or (1000 - 100) / 2 = 450.
    const std::pair<QString, QPointF> cases[] = {
        {"", {250, 0}},
        {"isReverse: true", {250, 900}},
        {"orientation: SampleRecycler.HORIZONTAL", {0, 450}},
        {"orientation: SampleRecycler.HORIZONTAL; isReverse: true", {500, 450}},
    };
    for (const auto& [settings, place] : cases) {
        auto* list = lists.Recycled(40, settings);
        list->SmothScrollTo(7);
        Frames(20);
        EXPECT_EQ(Row(7).topLeft(), place) << settings.toStdString();

        list->ScrollBy({1, 1});
        Press({300, 300});
        const double stoppedAt = list->Offset();
        Release();
        Frames(5);
        EXPECT_EQ(list->Offset(), stoppedAt);
        list->SmothScrollTo(39);
        Frames(80);
        // Row 39 cannot reach the leading edge: the content of 40 * 100 less the view leaves 3400
        // across and 3000 down.
        EXPECT_EQ(list->Offset(), settings.contains("orientation") ? 3400 : 3000);
    }
}

} // namespace
} // namespace Dravelin
