#include "engine/scene/PictureItem.h"
#include "tests/support/SceneTest.h"

namespace Dravelin {
namespace {

using Drawings = SceneTest;

TEST_F(Drawings, KeepNoPixelsWhileTheirPageIsHidden) {
    QQuickItem* page = Load(R"(import Dravelin.App
        Item { GameTitle {} })");
    const auto* emblem = page->findChild<PictureItem*>();
    ASSERT_TRUE(emblem && emblem->HasImage());
    const QImage drawn = emblem->Image();

    hide(page);
    Frames();
    EXPECT_FALSE(emblem->HasImage());

    show(page);
    Frames();
    EXPECT_EQ(emblem->Image(), drawn);
}

TEST_F(Drawings, ThatShowTheSameAreDrawnOnce) {
    Load(R"(import Dravelin.App
        Row { GameTitle { width: 500 } GameTitle { width: 500 } GameTitle { width: 500; emblemSize: 100 } })");
    const auto emblems = stage->Scene()->findChildren<PictureItem*>();
    ASSERT_EQ(emblems.size(), 3);
    EXPECT_EQ(emblems[0]->Image().cacheKey(), emblems[1]->Image().cacheKey());
    EXPECT_NE(emblems[0]->Image().size(), emblems[2]->Image().size());

    const qint64 drawn = emblems[0]->Image().cacheKey();
    layOutNow(stage->Scene());
    EXPECT_EQ(emblems[0]->Image().cacheKey(), drawn);
}

} // namespace
} // namespace Dravelin
