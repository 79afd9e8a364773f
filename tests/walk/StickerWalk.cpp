#include "game/actions/GamePlaySwipeManager.h"
#include "localserver/rooms/Room.h"
#include "localserver/stickers/StickerService.h"
#include "media/stickers/StickerDisplaySlot.h"
#include "table/cards/LobbyItem.h"
#include "table/cards/SeatCards.h"
#include "tests/support/walk/GameClient.h"

namespace Dravelin {
namespace {

class StickerWalk : public GameClient {
public:
    /// Strokes the swipe pad to the left, which opens the sheet of the emoji and stickers.
    void OpenSheet() {
        for (const GamePlaySwipeManager* pad : componentsInChildren<GamePlaySwipeManager>(stage->Scene())) {
            if (pad->IsActive())
                Drag(centreOf(pad->center), centreOf(pad->center) + QPointF(-250, 0));
        }
    }
    void ExpectStickerOn(int seat) {
        Expect("a sticker on the card", [seat] {
            const LobbyItem* card = SeatCards::CardOf(seat);
            const auto* sticker = card ? componentInChildren<StickerDisplaySlot>(card->element()) : nullptr;
            return sticker && sticker->isPlaying;
        });
        Advance(0.9);
    }
    void ThrowFrom(int seat, const QString& sticker) {
        servers->Get<Local::StickerService>().Throw(driver.Room(), seat, 3, sticker);
        ExpectStickerOn(seat);
    }
};

TEST_F(StickerWalk, APackIsBoughtAndItsStickersFlyInTheLobbyAndInTheGame) {
    LaunchToMainPage();
    Tap("shop");
    Reach("category6");
    PassNotice();
    Click("category6");
    Tap("sticker-pack/2");
    Expect("the stickers", [&] { return Reach("buy")->isEnabled(); });
    Click("buy");
    Expect("the pack", [&] { return ServerAccount().Owns(6, 2); });
    PassNotice();
    Tap("back");
    ReachMainPage();

    Local::Room& room = OpenRoom({.record = {.name = "کافه نادری"}}, 7);
    driver.Use(room);
    OpenRoomList();
    Tap(Button("connectRoom", room));
    Tap("joinRoom");
    Expect("a seat", [] { return Network().isJoined(); });
    driver.Settle();
    PassNotice();
    OpenSheet();
    Tap("stickerPack1");
    Look("walk-sticker-1-locked");
    Click("stickerPack2");
    Reach("sticker/2/2");
    Look("walk-sticker-2-pack");
    Click("sticker/2/2");
    ExpectStickerOn(Network().MyIdInRoom());
    Look("walk-sticker-3-own");
    ThrowFrom(2, "sticker/3/1");
    Look("walk-sticker-4-lobby");

    driver.StartGame(2);
    PickRole();
    driver.PushCommands({"stt`1", "era`True"});
    OpenSheet();
    Tap("stickerPack2");
    Tap("sticker/2/5");
    ExpectStickerOn(Network().MyIdInRoom());
    ThrowFrom(0, "sticker/3/8");
    Look("walk-sticker-5-game");

    Advance(GamePlaySwipeManager::LockSeconds);
    OpenSheet();
    Reach("stickerPack1");
    driver.PushCommand("era`False");
    EXPECT_FALSE(FindShown("stickerPack1"));
}

} // namespace
} // namespace Dravelin
