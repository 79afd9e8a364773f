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

} // namespace
} // namespace Dravelin
