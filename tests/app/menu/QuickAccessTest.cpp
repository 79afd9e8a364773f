#include "engine/input/BackHandler.h"
#include "localserver/rooms/Room.h"
#include "shell/UIManager.h"
#include "tests/support/walk/RoomsClient.h"
#include "ui/floating/AiAgentController.h"

namespace Dravelin {
namespace {

class QuickAccess : public RoomsClient {
public:
    QQuickItem* Button() const { return FindShown("quickAccess"); }
    void ExpectItHidesNoControl(const QString& picture) {
        Look(picture);
        for (const auto* item : stage->DesignArea()->findChildren<const QQuickItem*>()) {
            const bool isControl = item->acceptedMouseButtons() == Qt::LeftButton && !item->inherits("QQuickFlickable");
            if (isControl && !Button()->isAncestorOf(item) && BackHandler::Reaches(item))
                EXPECT_FALSE(boundsOf(Button()).intersects(boundsOf(item)))
                    << picture.toStdString() << ": " << item->objectName().toStdString();
        }
    }
};

TEST_F(QuickAccess, ComesAndGoesWithTheAccount) {
    LaunchToMainPage();
    Click("settings");
    Look("quick-access-settings");
    const qreal before = Find<AiAgentController>()->IdleOpacity();
    Click(valueOf(FindShown("quickAccessOpacity"), "slider").value<QQuickItem*>());
    EXPECT_NE(Find<AiAgentController>()->IdleOpacity(), before);
    Key(Qt::Key_Escape);

    const QPointF place = centreOf(Button());
    Click(Button());
    Advance(0.3, 0.1);
    EXPECT_TRUE(FindShown("quickFriends"));
    EXPECT_EQ(centreOf(Button()), place) << "a second tap would open something else";
    Look("quick-access-open");
    Key(Qt::Key_Escape);
    Advance(0.3, 0.1);
    EXPECT_FALSE(FindShown("quickFriends"));
    Click(Button());
    Advance(0.3, 0.1);
    Click("settings");
    Advance(0.3, 0.1);
    EXPECT_TRUE(FindShown("quickAccessOpacity"));
    EXPECT_FALSE(FindShown("quickFriends")) << "a press beside the menu closes it";
    Key(Qt::Key_Escape);
    Click(Button());
    Advance(0.3, 0.1);
    SignOut();
    EXPECT_FALSE(Button());
    SubmitLogin();
    ReachMainPage();
    EXPECT_TRUE(Button());
    EXPECT_FALSE(FindShown("quickFriends"));
}

TEST_F(QuickAccess, OpensAndClosesFromTheKeyboard) {
    LaunchToMainPage();
    const auto hasFocus = [&] { return Button()->isAncestorOf(stage->Window()->activeFocusItem()); };
    for (int step = 0; step < 50 && !hasFocus(); ++step)
        Key(Qt::Key_Tab);
    ASSERT_TRUE(hasFocus());
    for (const Qt::Key key : {Qt::Key_Space, Qt::Key_Return, Qt::Key_Enter}) {
        for (const bool isOpen : {true, false}) {
            Key(key);
            Advance(0.3, 0.1);
            EXPECT_EQ(FindShown("quickFriends") != nullptr, isOpen) << key;
        }
    }
    Look("quick-access-focus");
}

TEST_F(QuickAccess, HidesNoControlOfAPageOrATable) {
    Local::Room& room = OpenRoom({.record = {.name = "کافه نادری"}}, 11);
    LaunchToMainPage();
    ExpectItHidesNoControl("quick-access-main");
    OpenRoomList();
    ExpectItHidesNoControl("quick-access-rooms");

    driver.Use(room);
    Tap(RoomsClient::Button("connectRoom", room));
    Tap("joinRoom");
    Expect("a seat", [] { return Network().isJoined(); });
    driver.Settle();
    ExpectItHidesNoControl("quick-access-lobby");
    driver.StartGame();
    Tap("btnCardSelectRole3");
    Expect("the board", [] { return !isShown(UIManager::instance->panelRoleView); });
    ExpectItHidesNoControl("quick-access-game");
}

} // namespace
} // namespace Dravelin
