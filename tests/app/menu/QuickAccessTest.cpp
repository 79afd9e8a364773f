#include "assistant/AssistantSettings.h"
#include "chat/privatechat/PrivateChatOptions.h"
#include "core/Setting.h"
#include "localserver/rooms/Room.h"
#include "shell/UIManager.h"
#include "table/cards/LobbyItem.h"
#include "talk/older/ZVoip.h"
#include "tests/support/walk/RoomsClient.h"
#include "ui/floating/AiAgentController.h"

namespace Dravelin {
namespace {

class QuickAccess : public RoomsClient {
public:
    /// Stands in for a feature with an item in the menu.
    void AddItem() {
        auto* item = new QQmlComponent(stage->Engine(), stage->Engine());
        item->setData("import Dravelin.Ui\nIconButton { objectName: 'item'; iconName: 'group'; filled: true }", {});
        instantiate(item, Find<AiAgentController>()->menuItems[2]);
        Frames();
    }
    QQuickItem* Button() const { return FindShown("quickAccess"); }
    void ExpectFreeCards(const QString& picture) {
        Look(picture);
        for (int seat = 0; seat < Seats::PlayerCount; ++seat) {
            const LobbyItem* card = ZVoip::CardOf(seat);
            if (card && isShown(card->element()))
                EXPECT_FALSE(boundsOf(Button()).intersects(boundsOf(card->element()))) << seat;
        }
    }
};

TEST_F(QuickAccess, ComesWithItsFirstItemAndGoesWithTheAccount) {
    Setting<Assistant::AssistantSettings>() = {};
    Setting<PrivateChat::PrivateChatOptions>() = {};
    LaunchToMainPage();
    Click("settings");
    EXPECT_FALSE(Button() || FindShown("quickAccessOpacity"));
    AddItem();
    EXPECT_TRUE(Button());
    Look("quick-access-settings");
    const qreal before = Find<AiAgentController>()->IdleOpacity();
    Click(valueOf(FindShown("quickAccessOpacity"), "slider").value<QQuickItem*>());
    EXPECT_NE(Find<AiAgentController>()->IdleOpacity(), before);
    Key(Qt::Key_Escape);

    Click(Button());
    Advance(0.3, 0.1);
    EXPECT_TRUE(FindShown("item"));
    Look("quick-access-open");
    Key(Qt::Key_F5);
    Reach("login");
    EXPECT_FALSE(Button());
    SubmitLogin();
    ReachMainPage();
    EXPECT_TRUE(Button());
    EXPECT_FALSE(FindShown("item"));
}

TEST_F(QuickAccess, RestsOnNoButtonOfTheRoomListAndNoCardOfTheTable) {
    Local::Room& room = OpenRoom({.record = {.name = "کافه نادری"}}, 11);
    LaunchToMainPage();
    AddItem();
    OpenRoomList();
    Look("quick-access-rooms");
    EXPECT_FALSE(boundsOf(Button()).intersects(boundsOf(FindShown(RoomsClient::Button("connectRoom", room)))));

    driver.Use(room);
    Tap(RoomsClient::Button("connectRoom", room));
    Tap("joinRoom");
    Expect("a seat", [] { return Network().isJoined(); });
    driver.Settle();
    ExpectFreeCards("quick-access-lobby");
    driver.StartGame();
    Tap("btnCardSelectRole3");
    Expect("the board", [] { return !isShown(UIManager::instance->panelRoleView); });
    ExpectFreeCards("quick-access-game");
}

} // namespace
} // namespace Dravelin
