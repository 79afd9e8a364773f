#include "ui/layout/PanelCoseOpenAnimate.h"
#include "tests/support/SceneTest.h"

namespace Dravelin {
namespace {

TEST_F(SceneTest, APanelFadesInAndASecondCallTurnsItBack) {
    Load("import Dravelin.Ui\nItem { Item { visible: false; PanelCoseOpenAnimate {} } }");
    auto* fader = Find<PanelCoseOpenAnimate>();
    const QQuickItem* panel = fader->element();
    fader->OpenClose();
    Frames(2);
    EXPECT_NEAR(panel->opacity(), 0.4, 1e-6);
    fader->OpenClose();
    Frames(3);
    EXPECT_FALSE(isShown(panel));
    fader->OpenClose();
    Advance(0.2);
    EXPECT_GE(panel->opacity(), 0.99);
}

} // namespace
} // namespace Dravelin
