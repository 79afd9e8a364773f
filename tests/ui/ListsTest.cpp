#include "tests/support/lists/ListsFixture.h"
#include "ui/lists/RecordRows.h"
#include "ui/lists/ScrollEndPaging.h"
#include "ui/lists/VirtualRows.h"

#include <random>

namespace Dravelin {
namespace {

TEST(RowExtentsTest, AgreesWithPlainSums) {
    std::mt19937 random(1);
    std::vector<double> sizes{5, 9, 1};
    RowExtents extents;
    extents.Assign(sizes, 3);
    for (int round = 0; round < 300; ++round) {
        const double size = 1 + random() % 50;
        if (const int row = int(random() % sizes.size()); round % 3 == 0) {
            extents.Resize(row, sizes[row] = size);
        } else if (round % 7 == 0) {
            extents.Prepend(*sizes.insert(sizes.begin(), size));
        } else {
            extents.Append(sizes.emplace_back(size));
        }
        double start = 0;
        for (int row = 0; row < std::ssize(sizes); start += sizes[row++] + 3) {
            ASSERT_EQ(extents.Start(row), start);
            ASSERT_EQ(extents.Find(start), row);
            ASSERT_EQ(extents.Find(start - 0.5), std::max(row - 1, 0));
        }
        ASSERT_EQ(extents.Total(), start - 3);
        ASSERT_EQ(extents.Find(start + 99), extents.Count() - 1);
    }
}

using ListsTest = ListsFixture<SampleLists>;

TEST_F(ListsTest, ChatShowsOnlyTheRowsInViewAndForgetsThemWhenHidden) {
    auto* chat = lists.Chat();
    EXPECT_EQ(chat->LastVisible(), 0);
    SampleLists::SetRows(chat, Records(0, 5000));
    ScrollTo(2050);
    EXPECT_EQ(chat->FirstVisible(), 20);
    EXPECT_EQ(chat->LastVisible(), 30);
    EXPECT_EQ(chat->LiveCount(), 13);
    EXPECT_EQ(Row(21), QRectF(0, 50, 600, 100));

    hide(chat->element());
    show(chat->element());
    Frames();
    EXPECT_EQ(chat->LiveCount(), 0);
}

TEST_F(ListsTest, ChatFollowsItsEndOnlyFromNearIt) {
    auto* chat = lists.Chat();
    SampleLists::SetRows(chat, Records(0, 30), true);
    ScrollTo(2000 - 45);
    SampleLists::SetRows(chat, Records(0, 31), false, true);
    EXPECT_EQ(Row(30).bottom(), 1000);
    ScrollTo(2100 - 46);
    SampleLists::SetRows(chat, Records(0, 32), false, true);
    EXPECT_EQ(Row(30).bottom(), 1046);

    // As when a keyboard opens below it.
    chat->Bottom();
    lists.View()->parentItem()->setHeight(600);
    Frames();
    EXPECT_EQ(Row(31).bottom(), 600);
}

TEST_F(ListsTest, RowsLoadedAboveNeverMoveWhatIsBeingRead) {
    auto* chat = lists.Chat();
    auto records = Records(100, 60);
    auto loadOlder = [&, first = 100]() mutable {
        records = Records(first -= 10, 10, 77) + records;
        SampleLists::SetRows(chat, records);
    };
    SampleLists::SetRows(chat, records);
    loadOlder();
    EXPECT_EQ(Row(100).top(), 0);

    Press({300, 300});
    MoveTo({300, 500});
    const double dragged = Row(100).top();
    ASSERT_GT(dragged, 50);
    loadOlder();
    EXPECT_EQ(Row(100).top(), dragged);
    MoveTo({300, 600});
    EXPECT_NEAR(Row(100).top(), dragged + 100, 1);

    Release();
    Frames();
    ASSERT_TRUE(valueOf(lists.View(), "flicking").toBool());
    const double flicked = Row(100).top();
    loadOlder();
    EXPECT_EQ(Row(100).top(), flicked);
    EXPECT_TRUE(valueOf(lists.View(), "flicking").toBool());

    chat->Top();
    Frames();
    EXPECT_EQ(Row(70).top(), 0);
    QList<QQuickItem*> shown = FindShown("row 70")->parentItem()->childItems();
    shown.removeIf(std::not_fn(&QQuickItem::isVisible));
    EXPECT_TRUE(std::ranges::is_sorted(shown, {}, &QQuickItem::y)) << "Tab goes by this order";
}

TEST_F(ListsTest, PullingAtTheEndAsksForOnePageAGesture) {
    SampleLists::SetRows(lists.Chat(), Records(0, 20));
    auto* paging = addComponent<ScrollEndPaging>(lists.View());
    int requests = 0;
    paging->CanRequest = [] { return true; };
    paging->Request = [&] { ++requests; };

    Drag({300, 900}, {300, 400}, 4);
    Advance(3);
    ASSERT_TRUE(valueOf(lists.View(), "atYEnd").toBool());
    EXPECT_EQ(requests, 0) << "the flick alone reached the end";
    Drag({300, 900}, {300, 500});
    EXPECT_EQ(requests, 1);
    Wheel({300, 500}, -1);
    EXPECT_EQ(requests, 2);
    Drag({900, 900}, {900, 500});
    Drag({300, 500}, {300, 540});
    EXPECT_EQ(requests, 2);
}

TEST_F(SceneTest, AFollowingListShowsWhatIsNewUnlessThePlayerHasScrolledBack) {
    QQuickItem* list = Load(R"(import Dravelin.Ui
        FollowingList {
            height: 600
            spacing: 0
            rowTemplate: PlainLabel { height: 100 }
        })");
    list->setSize({500, 600});
    auto& rows = *valueOf(list, "rows").value<VirtualRows*>();
    int lost = 0;
    rows.DrawRow = [&](QQuickItem* row, int index) { setText(row, QString("row %1").arg(lost + index)); };
    const auto showsEnd = [&] { return valueOf(list, "atYEnd").toBool(); };
    const auto growTo = [&](int count) {
        rows.Resize(count);
        Frames(3);
    };
    growTo(5000);
    EXPECT_TRUE(showsEnd() && FindShown("row 4999"));
    growTo(5001);
    EXPECT_TRUE(showsEnd());

    Drag({250, 100}, {250, 500});
    Advance(2);
    const QString read = textOf(FindShown("row 4990"));
    growTo(5100);
    EXPECT_FALSE(showsEnd());
    EXPECT_EQ(read, textOf(FindShown("row 4990")));

    for (int drag = 0; drag < 40 && !showsEnd(); ++drag)
        Drag({250, 550}, {250, 50});
    Advance(2);
    growTo(5101);
    EXPECT_TRUE(showsEnd());
    // A full list loses its oldest row to the new one.
    rows.Remove(0);
    ++lost;
    growTo(5101);
    EXPECT_EQ(boundsOf(FindShown("row 5101")).bottom(), 600);

    // A fast wheel, whose last notches come wherever the list is by then.
    for (int away = 300; away < 420; away += 2) {
        setValue(list, "contentY", valueOf(list, "contentY").toReal() - away);
        for (int notch = 0; notch < 6; ++notch)
            Wheel({250, 300}, -1);
        Advance(0.5);
        growTo(5000 + away);
        EXPECT_TRUE(showsEnd()) << away;
    }
}

TEST_F(SceneTest, TabReachesNoRowThatIsGoneAndGoesOnFromThere) {
    QQuickItem* list = Load(R"(import Dravelin.Ui
        FollowingList { rowTemplate: PlainButton { height: 100 } })");
    list->setSize({500, 600});
    auto& rows = *valueOf(list, "rows").value<VirtualRows*>();
    rows.DrawRow = [](QQuickItem* row, int index) { row->setObjectName(QString("row %1").arg(index)); };
    for (const int count : {5, 2}) {
        rows.Resize(count);
        Frames(3);
        QSet<const QQuickItem*> reached;
        for (int press = 0; press < 10; ++press) {
            Key(Qt::Key_Tab);
            reached += stage->Window()->activeFocusItem();
        }
        EXPECT_EQ(reached.size(), count);
    }

    rows.Resize(5);
    Frames(3);
    FindShown("row 2")->forceActiveFocus();
    rows.Remove(2);
    Frames(3);
    Key(Qt::Key_Tab);
    EXPECT_EQ(stage->Window()->activeFocusItem()->objectName(), "row 3");
}

TEST_F(SceneTest, AViewThatHardlyScrollsAlsoGoesToItsEndsAndComesToRest) {
    QQuickItem* view = Load("import Dravelin.Ui; ScrollArea { contentHeight: 616 }");
    view->setSize({500, 600});
    for (int notches = 1; notches <= 6; ++notches) {
        for (const int direction : {-1, 1}) {
            for (int notch = 0; notch < notches; ++notch)
                Wheel({250, 300}, direction);
            Advance(0.5);
            EXPECT_TRUE(valueOf(view, direction < 0 ? "atYEnd" : "atYBeginning").toBool()) << notches;
            EXPECT_FALSE(valueOf(view, "moving").toBool()) << notches;
        }
    }
}

struct Guest {
    int Id = 0;
    QString Name;
    std::optional<int> Rank;
    RECORD(Id, Name | UpTo(80), Rank)
};

class RecordRowsTest : public SceneTest {
protected:
    RecordRowsTest() {
        Load(R"(import Dravelin.Ui
            Item {
                id: scene
                property int made: 0
                ScrollList {
                    objectName: "view"
                    width: 600; height: 1000
                    spacing: 0
                    delegate: Text {
                        required property var record
                        height: 100
                        text: record.Name + " " + (record.Rank ?? "-")
                        Component.onCompleted: ++scene.made
                    }
                }
            })");
        view = FindShown("view");
        setValue(view, "model", QVariant::fromValue<QObject*>(&rows));
        rows.Set(Guests(0, 100));
        Frames();
    }

    static QList<Guest> Guests(int first, int count) {
        QList<Guest> guests;
        for (int id = first; id < first + count; ++id)
            guests.append({id, QString("guest %1").arg(id)});
        return guests;
    }
    /// The place of a guest's row in the window; absent while it is out of sight.
    std::optional<qreal> Top(const QString& text) {
        Frames();
        const QQuickItem* row = FindShown(text);
        return row ? std::optional(boundsOf(row).top()) : std::nullopt;
    }
    int Made() const { return valueOf(stage->Scene(), "made").toInt(); }

    RecordRows<Guest, &Guest::Id> rows;
    QQuickItem* view = nullptr;
};

TEST_F(RecordRowsTest, ANewListChangesOnlyWhatIsNew) {
    EXPECT_LT(Made(), 20);
    setValue(view, "contentY", 2050);
    ASSERT_EQ(Top("guest 22 -"), 150);
    const int made = Made();

    QList<Guest> guests = Guests(-5, 105);
    guests.remove(15, 3);
    guests[guests.size() - 77].Rank = 7;
    rows.Set(guests);
    EXPECT_EQ(rows.Records().size(), 102);
    EXPECT_EQ(Top("guest 22 -"), 150);
    EXPECT_EQ(Top("guest 23 7"), 250);
    EXPECT_EQ(Made(), made);

    rows.Append(Guests(90, 20));
    EXPECT_EQ(rows.Records().last().Id, 109);
    EXPECT_EQ(rows.Records().size(), 112);
    rows.Remove(0);
    rows.Put({200, "newest"});
    rows.Put({24, "renamed"});
    EXPECT_EQ(rows.Records().first().Id, 200);
    EXPECT_EQ(Top("guest 22 -"), 150);
    EXPECT_EQ(Top("renamed -"), 350);
    EXPECT_EQ(Made(), made);
}

TEST_F(RecordRowsTest, ANewOrderIsShownInPlaceAndNewContentsFromTheirBeginning) {
    setValue(view, "contentY", 2050);
    Frames();
    QList<Guest> guests = Guests(0, 90);
    std::ranges::reverse(guests);
    rows.Set(guests);
    EXPECT_EQ(Top("guest 67 -"), 150);

    rows.Set({});
    EXPECT_EQ(Top("guest 67 -"), std::nullopt);
    rows.Set(Guests(0, 50));
    EXPECT_EQ(Top("guest 0 -"), 0);
}

} // namespace
} // namespace Dravelin
