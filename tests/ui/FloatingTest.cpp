#include "core/Files.h"
#include "settings/GameState.h"
#include "tests/support/OnScreenKeyboard.h"
#include "tests/support/SceneTest.h"
#include "tests/support/lists/SampleLists.h"
#include "ui/floating/AiAgentClanAction.h"
#include "ui/floating/AiAgentController.h"
#include "ui/floating/FloatingChatWindow.h"

namespace Dravelin {
namespace {

float OnDisk(const QString& key) {
    return FileUiPreferences(DeviceUiPreferences::Shared()->Path()).Read(key, -1);
}

class FloatingWindowTest : public SceneTest {
protected:
    void Open() {
        QQuickItem* root = Load(R"(import Dravelin.Ui
            Item {
                anchors.fill: parent
                Item {
                    FloatingChatWindow {}
                    Card {
                        ChatVirtualList { scroll: view; rowTemplate: Item { property string text } }
                        ScrollArea { id: view; anchors.fill: parent; anchors.margins: 200 }
                        Item { objectName: "Connection"; width: parent.width; height: 200; IconButton { objectName: "close" } }
                        InputField { objectName: "input"; anchors.bottom: parent.bottom }
                    }
                }
            })");
        window = Find<FloatingChatWindow>();
        window->Configure(root, "chat", 0.88, 0.78);
    }
    QRectF Shown() const { return boundsOf(window->Frame()); }
    void DragBy(const QString& name, QPointF delta) {
        Drag(centreOf(FindShown(name)), centreOf(FindShown(name)) + delta);
    }

    FloatingChatWindow* window = nullptr;
};

TEST_F(FloatingWindowTest, OpensCentredMovesByItsHeaderAndIsRemembered) {
    Open();
    EXPECT_EQ(window->Frame()->size(), QSizeF(1080, 1920));
    EXPECT_DOUBLE_EQ(window->Frame()->scale(), 0.78);
    DragBy("close", {100, 100});
    EXPECT_EQ(centreOf(window->Frame()), QPointF(540, 960));

    DragBy("Connection", {-400, 96});
    EXPECT_NEAR(Shown().left(), 0, 0.01);
    EXPECT_NEAR(OnDisk("window.chat.y"), 0.45, 1e-4);
    const QPointF left = Shown().topLeft();
    Open();
    EXPECT_LT((Shown().topLeft() - left).manhattanLength(), 0.01);
}

TEST_F(FloatingWindowTest, StoredGeometryIsBroughtInsideAndResizingStartsFromWhatIsShown) {
    for (const auto& [name, value] : {std::pair{"x", -7}, {"y", 9}, {"width", 100}, {"height", 16000}})
        DeviceUiPreferences::Shared()->Write(QString("window.chat.") + name, float(value));
    Open();
    const QRectF before = Shown();
    EXPECT_EQ(window->Frame()->width(), 760);
    EXPECT_NEAR(before.left(), 0, 0.01);
    EXPECT_NEAR(before.top(), 8, 0.01);

    DragBy("Resize window", {80, -800});
    EXPECT_LT((Shown().topLeft() - before.topLeft()).manhattanLength(), 0.01);
    EXPECT_LT((Shown().bottomRight() - before.bottomRight() - QPointF(80, -800)).manhattanLength(), 0.01);
}

TEST_F(FloatingWindowTest, StaysAboveTheKeyboardWithItsListAtTheEnd) {
    Open();
    auto* messages = Find<ChatVirtualList>();
    SampleLists::SetRows(messages, SampleLists::Records(0, 50), true, true);
    OnScreenKeyboard keyboard;
    keyboard.share = 900 / 1920.0;
    Click("input");
    Advance(0.1);
    EXPECT_NEAR(Shown().bottom(), 1920 - 900 - 8, 0.01);
    EXPECT_DOUBLE_EQ(window->Frame()->scale(), 0.78);
    EXPECT_TRUE(messages->AtBottom());
    EXPECT_FALSE(FindShown("Resize window"));

    for (const double pause : {0.1, 0.12, 0.14}) {
        keyboard.share = 0;
        Advance(pause);
        keyboard.share = 0.5;
        Frames();
        EXPECT_EQ(Stage::Current().Raised(), 0) << "the window has made room by itself";
    }

    keyboard.share = (1920 - 16 - 210) / 1920.0;
    Advance(0.1);
    EXPECT_NEAR(window->Frame()->scale(), 0.5, 1e-6);
    keyboard.share = 0;
    Frames();
    EXPECT_EQ(window->Frame()->size(), QSizeF(1080, 1920));
}

TEST_F(FloatingWindowTest, AFailingKeyboardProbeWarnsOnceAndKeepsTrying) {
    int tries = 0;
    ChatKeyboardProbe probe([&]() -> std::unique_ptr<IKeyboardGeometry> {
        ++tries;
        throw std::runtime_error("missing");
    });
    for (int frame = 0; frame < 9; ++frame) {
        probe.Tick(true);
        Frames();
    }
    EXPECT_EQ(tries, 3);
    EXPECT_EQ(LogLines().filter("Keyboard geometry is unavailable").size(), 1);
}

class QuickAccessTest : public SceneTest {
protected:
    void SetUp() override {
        Load(R"(import Dravelin.Engine
            import Dravelin.Ui
            Item {
                id: scene
                anchors.fill: parent
                ValueSlider { id: slider; objectName: "slider"; y: 1700 }
                Item { id: settings; objectName: "settings"; visible: false }
                IconButton { id: clanIcon; visible: false; iconName: "shield" }
                ToastView {}
                TitledPage { objectName: "page"; visible: false; actions: IconButton { objectName: "action" } }
                Item {
                    id: button
                    objectName: "button"
                    x: 500; y: 900; width: 132; height: 132
                    AiAgentController {
                        safeArea: scene; menuRoot: menu; mainGroup: button; menuGroup: menu; mainImage: face
                        menuItems: [a, b, c, d]; opacitySlider: slider
                    }
                    AiAgentClanAction { down: a; up: clanIcon; onSettingsAsked: settings.visible = true }
                    Rectangle { id: face; objectName: "face"; anchors.fill: parent; color: "black" }
                    Item {
                        id: menu
                        IconButton { id: a; objectName: "clan"; x: -150; iconName: "settings" }
                        IconButton { id: b; x: 150 }
                        IconButton { id: c; y: -150 }
                        IconButton { id: d; y: 150 }
                    }
                }
            })");
        controller = Find<AiAgentController>();
        button = FindShown("button");
    }

    AiAgentController* controller = nullptr;
    QQuickItem* button = nullptr;
};

TEST_F(QuickAccessTest, TheOpenMenuStaysInsideAndTheDraggedPlaceIsKept) {
    EXPECT_EQ(button->position(), QPointF(500, 900));
    EXPECT_NEAR(button->opacity(), 150.0 / 255, 1e-6);
    Drag(centreOf(button), {5, 5});
    EXPECT_EQ(button->position(), QPointF(0, 0));
    EXPECT_FALSE(controller->IsOpen());
    EXPECT_NEAR(OnDisk(AiAgentController::PositionYKey), 1 - 66.0 / 1920, 1e-6);

    Click(button);
    Advance(0.25);
    EXPECT_EQ(boundsOf(FindShown("clan")).topLeft(), QPointF(0, 150));
    EXPECT_EQ(button->opacity(), 1);
    Click("clan");
    EXPECT_TRUE(FindShown("settings"));
    EXPECT_TRUE(controller->IsOpen());

    Click(button);
    Advance(0.25);
    EXPECT_FALSE(FindShown("clan"));
    EXPECT_LT(button->position().manhattanLength(), 0.01);
    SetUp();
    EXPECT_LT(button->position().manhattanLength(), 0.01);
}

TEST_F(QuickAccessTest, APageKeepsACornerOfItsHeadFreeUntilThePlayerDragsTheButtonAway) {
    auto* page = stage->Scene()->findChild<QQuickItem*>("page");
    auto* action = page->findChild<QQuickItem*>("action");
    show(page);
    Frames();
    EXPECT_EQ(button->position(), QPointF(0, 24));
    EXPECT_EQ(boundsOf(action).left(), boundsOf(button).right());
    hide(page);
    Frames();
    EXPECT_EQ(button->position(), QPointF(500, 900));

    show(page);
    Frames();
    hide(button);
    EXPECT_EQ(boundsOf(action).left(), 36) << "nothing stands there";
    show(button);
    Frames();
    EXPECT_EQ(boundsOf(action).left(), boundsOf(button).right());

    Drag(centreOf(button), {540, 500});
    show(page);
    Frames();
    EXPECT_EQ(centreOf(button), QPointF(540, 500));
    EXPECT_EQ(boundsOf(action).left(), 36);
}

TEST_F(QuickAccessTest, APageThatIsFreedLetsTheButtonGoBack) {
    auto* page = stage->Scene()->findChild<QQuickItem*>("page");
    show(page);
    Frames();
    destroy(page);
    Frames();
    EXPECT_EQ(button->position(), QPointF(500, 900));
}

TEST_F(QuickAccessTest, OpacityIsSavedAfterAPauseAndADragWhenTheApplicationPauses) {
    Click("slider");
    EXPECT_NEAR(button->opacity(), 0.5, 0.01);
    EXPECT_EQ(OnDisk(AiAgentController::OpacityKey), -1);
    Advance(0.3);
    EXPECT_NEAR(OnDisk(AiAgentController::OpacityKey), 0.5, 0.01);

    Press(centreOf(button));
    MoveTo({270, 960});
    stage->SetPaused(true);
    EXPECT_NEAR(OnDisk(AiAgentController::PositionXKey), 0.25, 1e-6);
}

TEST_F(QuickAccessTest, NewsTintsAndSwellsItButItAlwaysFits) {
    controller->SetNotificationVisual(0.5, 2);
    EXPECT_NEAR(valueOf(FindShown("face"), "color").value<QColor>().redF(), 0.5, 0.01);
    EXPECT_DOUBLE_EQ(button->scale(), 1.1);
    stage->SetSafeMargins({0, 0, 1080 - 216, 0});
    controller->SetOpen(true);
    Frames();
    EXPECT_DOUBLE_EQ(button->scale(), 0.5);
}

TEST_F(QuickAccessTest, AFailedSaveIsToldToThePlayer) {
    ASSERT_TRUE(ReplaceFile(DataFolder() + "/Ui", "a file where the folder belongs"));
    Drag(centreOf(button), {100, 100});
    EXPECT_TRUE(Shows("ذخیرهٔ تنظیمات نمایش انجام نشد."));
}

struct ScriptedClanWindow : QObject, IClanWindow {
    Task<> OpenClanAsync(int) override { co_await Delay(1, left.Token()); }
    qint64 Generation() const override { return 1; }
    bool IsShowing(int clanId) const override { return clanId == 7; }
    void ShowChatRooms() override { ++chats; }

    CancellationSource left;
    int chats = 0;
};

TEST_F(QuickAccessTest, AMemberGetsTheClanChatUnlessTheAccountChangesMeanwhile) {
    auto* state = addComponent<GameState>(stage->Scene());
    LoginData& account = *(state->CashUserData = std::make_shared<LoginData>());
    account.LoginOk = true;
    account.ID = 3;
    account.Token = "first";
    state->clan = Clan{.id = 7, .ClansMembers = {{.userID = 3, .joinedRequested = 1}}};
    ScriptedClanWindow clans;
    auto* action = Find<AiAgentClanAction>();
    action->Clans = &clans;

    Await(action->OpenAsync());
    EXPECT_EQ(clans.chats, 1);
    EXPECT_EQ(valueOf(action->Down, "iconName"), "shield");

    auto opening = action->OpenAsync();
    account.Token = "second";
    Await(std::move(opening));
    EXPECT_EQ(clans.chats, 1);

    opening = action->OpenAsync();
    clans.left.Cancel();
    Await(std::move(opening));
    EXPECT_FALSE(Shows("انجام نشد"));
}

} // namespace
} // namespace Dravelin
