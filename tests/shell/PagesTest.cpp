#include "shell/pages/Page.h"
#include "tests/support/SceneTest.h"

namespace Dravelin {
namespace {

class PagesTest : public SceneTest {
public:
    PagesTest() {
        Load(R"(import Dravelin.Shell
            Item {
                anchors.fill: parent
                PageStack {}
                Item { objectName: "window"; anchors.fill: parent; z: Page.Floating }
                Item { objectName: "lobby"; anchors.fill: parent; Page { layer: Page.Room; closedBy: Page.RoomExit } }
                Item { id: settings; objectName: "settings"; anchors.fill: parent }
                Page { objectName: "other"; item: settings; layer: Page.OverRoom; closedBy: Page.RoomExit }
                Item {
                    Page { objectName: "late"; id: late; source: "ShellTests/SamplePage"; layer: Page.OverRoom; closedBy: Page.GameStart }
                    Entry { place: late.item ? late.item.rows : null; content: Text { text: "first" } }
                    Entry { place: late.item ? late.item.rows : null; content: Text { text: "second" } }
                    Entry { place: late.item ? late.item.rows : null; content: Text { text: "third" } }
                }
            })");
        late = stage->Scene()->findChild<Page*>("late");
    }

    QStringList Rows() const {
        QStringList texts;
        for (const QQuickItem* row : valueOf(late->Element(), "rows").value<QQuickItem*>()->childItems())
            texts.append(textOf(row));
        return texts;
    }

    Page* late = nullptr;
};

TEST_F(PagesTest, APageIsMadeAtItsFirstOpeningAndLivesUntilTheSignOut) {
    Page::Tell(Page::GameStart);
    Page::Tell(Page::SignOut);
    EXPECT_FALSE(late->Element());

    late->Open();
    const QPointer<QQuickItem> first = late->Element();
    EXPECT_TRUE(isShown(first));
    EXPECT_TRUE(isInFrontOf(first, FindShown("lobby")));
    EXPECT_TRUE(isInFrontOf(FindShown("window"), first));
    EXPECT_EQ(Rows(), (QStringList{"first", "second", "third"}));

    Page::Tell(Page::RoomEntry);
    EXPECT_TRUE(isShown(first));
    Page::Tell(Page::GameStart);
    EXPECT_FALSE(isShown(first));
    EXPECT_EQ(late->Open().value<QQuickItem*>(), first);

    Page::Tell(Page::SignOut);
    EXPECT_FALSE(late->Element() || first);
    late->Open();
    EXPECT_EQ(Rows(), (QStringList{"first", "second", "third"}));
}

TEST_F(PagesTest, APageComesBackToTheFrontOfItsLayer) {
    auto* other = stage->Scene()->findChild<Page*>("other");
    EXPECT_FALSE(late->IsInFront());
    late->Open();
    EXPECT_TRUE(late->IsInFront());
    other->Open();
    EXPECT_FALSE(late->IsInFront());
    late->Open();
    EXPECT_TRUE(late->IsInFront());
    EXPECT_FALSE(other->IsInFront());
}

TEST_F(PagesTest, APageThatIsThereFromTheBeginningIsOnlyClosed) {
    const QPointer<QQuickItem> lobby = FindShown("lobby");
    Page::Tell(Page::SignOut);
    EXPECT_TRUE(isShown(lobby));
    Page::Tell(Page::RoomExit);
    EXPECT_TRUE(lobby && !isShown(lobby));
    EXPECT_FALSE(FindShown("settings"));
}

} // namespace
} // namespace Dravelin
