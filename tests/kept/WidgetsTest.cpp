#include "kept/widgets/Animators.h"
#include "kept/widgets/AutoHorizontalButtonSelector.h"
#include "kept/widgets/ButtonHelpers.h"
#include "kept/widgets/ChatWindowGeometry.h"
#include "tests/support/SceneTest.h"
#include "ui/layout/PushButton.h"

namespace Dravelin {
namespace {

class WidgetsTest : public SceneTest {
protected:
    void LoadInPage(const QString& items) {
        Load("import Dravelin.Kept\nimport Dravelin.Ui\nItem { anchors.fill: parent\n" + items + "}");
    }
    QQuickItem* Named(const QString& name) { return findElement(stage->Scene(), name); }
};

TEST_F(WidgetsTest, FittersFollowTheScreenAndTheirMarkers) {
    LoadInPage(R"(
        Item { objectName: "full"; SetFullScreenSizeUI {} }
        Item { width: 540; height: 960; Item { objectName: "safe"; SafeAreaFitter {} } }
        Row { objectName: "row"; height: 5; HeigthFitter {} Item { width: 10; height: 70 } }
        Item { id: upper; y: 100 } Item { y: 300; Item { id: lower; y: 200 } }
        Item { id: between; objectName: "between"; ElementSizeSetByDumy { dummyTop: upper; dummybottom: lower; target: between } })");
    stage->SetSafeMargins({0, 80, 0, 40});
    Frames();
    EXPECT_EQ(Named("full")->size(), QSizeF(1080, 1920));
    EXPECT_EQ(Named("safe")->y(), 40);
    EXPECT_EQ(Named("safe")->size(), QSizeF(540, 900));
    EXPECT_EQ(Named("row")->height(), 70);
    EXPECT_EQ(Named("between")->height(), 350);
}

TEST_F(WidgetsTest, AChatsWindowFitsTheSafeAreaAndStaysAboveTheKeyboard) {
    const QRectF safe(0, 100, 1080, 1800);
    const auto whole = ChatWindowGeometry::Fit(safe, 0, 1, false);
    EXPECT_EQ(whole.Center, safe.center());
    EXPECT_EQ(whole.Size, QSizeF(1080, 1920));
    EXPECT_EQ(whole.Scale, 0.88);
    for (const qreal keyboard : {1300, 300}) {
        const auto fit = ChatWindowGeometry::Fit(safe, keyboard, 1, true);
        const qreal half = fit.Scale * fit.Size.height() / 2;
        EXPECT_NEAR(fit.Center.y() - half, 108, 0.01);
        EXPECT_NEAR(fit.Center.y() + half, keyboard - 8, 0.01);
        EXPECT_GE(fit.Size.height(), 419.99);
    }
    EXPECT_EQ(ChatWindowGeometry::Fit(safe, 1300, 0.5, true).Size, whole.Size) << "It is small enough as it is.";
}

TEST_F(WidgetsTest, ScrollingAndTurningGoByFrameTime) {
    LoadInPage(R"(Flickable { objectName: "credits"; height: 100; contentHeight: 1100; ScrollTillEnd {} }
                  Item { objectName: "wheel"; UiRotate {} })");
    Frames(9);
    EXPECT_NEAR(valueOf(Named("credits"), "contentY").toReal(), 400, 1);
    EXPECT_NEAR(Named("wheel")->rotation(), 40, 0.01);
    Frames(17);
    EXPECT_LT(valueOf(Named("credits"), "contentY").toReal(), 100);
}

TEST_F(WidgetsTest, TheSelectedTabWidensAndComesToTheCentre) {
    LoadInPage(R"(Flickable { id: view; objectName: "view"; width: 1080; height: 132; contentWidth: row.width
        Row { id: row; width: 2400
            AutoHorizontalButtonSelector { scrollRect: view; defaultIndex: 9 }
            Repeater { model: 6; QuietButton { objectName: "tab" + index; Item { objectName: "SelectedImage" } } } } })");
    EXPECT_EQ(Find<AutoHorizontalButtonSelector>()->currentIndex, -1);
    Click("tab3");
    Advance(0.4);
    EXPECT_NEAR(Named("tab3")->width() - 132, 2.5 * (Named("tab0")->width() - 132), 0.01);
    EXPECT_NEAR(centreOf(Named("tab3")).x(), 540, 1);
    EXPECT_EQ(FindShown("SelectedImage")->parentItem(), Named("tab3"));
}

TEST_F(WidgetsTest, AClickIsPassedOnToTheMicrophoneButton) {
    LoadInPage(
        R"(QuietButton { id: mic; objectName: "mic"; property int toggles; PushButton { onMicrophoneToggled: ++mic.toggles } }
                  QuietButton { y: 200; objectName: "proxy"; CallPreviousButtonClick { targetButton: mic } })");
    Click("proxy");
    EXPECT_TRUE(Find<PushButton>()->Pushed);
    setInteractable(Named("mic"), false);
    Click("proxy");
    EXPECT_EQ(valueOf(Named("mic"), "toggles"), 1);
}

TEST_F(WidgetsTest, ATwoPictureButtonTurnsOverWithEachClick) {
    LoadInPage(R"(QuietButton { objectName: "button"; onClicked: pictures.Bind() }
                  BtnStateUIBinder { id: pictures; imgTrue: first; imgFalse: second } Item { id: first } Item { id: second })");
    auto* button = Find<BtnStateUIBinder>();
    for (const bool state : {false, true}) {
        Click("button");
        EXPECT_EQ(isShown(button->imgTrue), state);
        EXPECT_EQ(isShown(button->ImgFalse), !state);
    }
}

TEST_F(WidgetsTest, RadialDecorationsMoveAsSetAndComeToRestWhenHidden) {
    const struct {
        QString decoration;
        bool pulses, wobbles;
    } cases[] = {
        {"Radial360Animator { randomAnimation: false }", false, true},
        {"Radial360Animator { enableRotateAnimation: false }", true, false},
        {"Radial360Professional { randomAnim: false }", true, true},
        {"Radial360Professional { useScale: false }", false, true},
    };
    for (const auto& [decoration, pulses, wobbles] : cases) {
        SCOPED_TRACE(decoration.toStdString());
        LoadInPage("RadialFill { objectName: 'disc'; width: 200; height: 200; scale: 2; rotation: 30; " + decoration +
                   "}");
        QQuickItem* disc = Named("disc");
        const auto fill = [&] { return valueOf(disc, "fillAmount").toReal(); };
        Advance(0.9);
        EXPECT_EQ(fill(), 1);
        EXPECT_TRUE(RunUntil([&] { return fill() < 0.05; }, 4.2));
        EXPECT_TRUE(RunUntil([&] { return fill() == 1; }, 2.2));

        ASSERT_TRUE(RunUntil([&] { return disc->scale() == 2 && disc->rotation() == 30; }, 4));
        ASSERT_TRUE(RunUntil([&] { return disc->scale() != 2 || disc->rotation() != 30; }, 3.2));
        EXPECT_EQ(disc->scale() > 2, pulses);
        EXPECT_EQ(disc->rotation() < 30, wobbles);
        hide(disc);
        EXPECT_EQ(disc->scale(), 2);
        EXPECT_EQ(disc->rotation(), 30);
    }
}

TEST_F(WidgetsTest, AQuarterFillRunsClockwiseFromTheBottom) {
    LoadInPage("RadialFill { anchors.fill: parent; color: 'red'; fillAmount: 0.25 }");
    const QImage picture = Picture("kit-radial-fill", 0);
    EXPECT_EQ(picture.pixelColor(picture.width() * 2 / 5, picture.height() * 3 / 5), Qt::red);
    EXPECT_NE(picture.pixelColor(picture.width() * 3 / 5, picture.height() * 3 / 5), Qt::red);
}

TEST_F(WidgetsTest, AFinishedEmojiStaysHidesOrGoes) {
    const struct {
        bool closes, destroys, isShown, exists;
    } cases[] = {{false, true, true, true}, {true, false, false, true}, {true, true, false, false}};
    for (const auto& expected : cases) {
        Load("import Dravelin.Kept\nItem { Item { EmojiAnimationHandler {} } }");
        auto* handler = Find<EmojiAnimationHandler>();
        const QPointer emoji = handler->element();
        handler->CloseAfterFinish = expected.closes;
        handler->DestroyAfterFinish = expected.destroys;
        handler->EmojiFinished();
        EXPECT_EQ(isShown(emoji), expected.isShown);
        EXPECT_EQ(!emoji.isNull(), expected.exists);
    }
}

TEST_F(WidgetsTest, AGroupIsDimmedTogether) {
    LoadInPage("UiRootEnableFollower { txts: [label] } Item { id: label }");
    auto* group = Find<UiRootEnableFollower>();
    group->DoEnable(false);
    group->DoEnable(false);
    EXPECT_EQ(group->txts[0]->opacity(), 0.25);
    group->DoEnable(true);
    EXPECT_EQ(group->txts[0]->opacity(), 1);
}

} // namespace
} // namespace Dravelin
