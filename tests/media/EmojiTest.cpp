/*
 * Covers emoji played over a room card and the picker that sends them. The fixture supplies four
 * animations, grants them all and activates all but number 1, then signs in with the picker
 * hidden. Playing goes straight through `RoomEmojiPlayer`, while sending goes through the picker's
 * buttons to the room, whose outgoing messages the tests read back.
 */
#include "media/emoji/EmojiPickerController.h"
#include "media/emoji/RoomEmojiPlayer.h"
#include "tests/media/MediaTest.h"
#include "tests/support/assets/SampleArt.h"

#include <QScopeGuard>

namespace Dravelin {
namespace {

using testing::ElementsAre;

class Emojis : public MediaTest {
public:
    Emojis() {
        for (int id = 0; id < 4; ++id) {
            art->Add(DeliveredEmojiView::Key(id), EmojiAnimation::Parse(SampleEmoji(1)));
            Account().Grant(3, id);
            Account().SetActive(3, id, id != 1);
        }
        Show(R"(
            Item { objectName: 'card'; width: 100; height: 100; RoomEmojiPlayer {} }
            Item {
                objectName: 'picker'; visible: false; y: 200
                EmojiPickerController {}
                EmojiGrid { width: 900; emoji: [0, 1, 2, 3] }
            })");
        SignIn();
    }

    RoomEmojiPlayer& Player() const { return *Find<RoomEmojiPlayer>(); }
    void Play(int id) { Player().Play(id, Element("card")); }
    void OpenPicker() {
        show(Element("picker"));
        Frames(2);
    }
    // Follows the order of the picker's entries, so position 1 in the result is emoji 1.
    QList<bool> Sendable() const {
        QList<bool> sendable;
        for (const EmojiPickerEntry* entry : Find<EmojiPickerController>()->Entries())
            sendable.append(entry->Button->isEnabled());
        return sendable;
    }
};

TEST_F(Emojis, OneOverACardMovesPlaysOnceAndLeavesNothing) {
    Play(0);
    Advance(0.5);
    EXPECT_NEAR(Find<EmojiPlaybackInstance>()->element()->childItems().first()->x(), 25, 3);
    Advance(0.6);
    EXPECT_EQ(Player().ActiveCount(), 0);
    EXPECT_TRUE(Element("card")->childItems().isEmpty());
    EXPECT_EQ(assets->LeaseCount(), 0);

    // With time standing still the animation cannot reach its end, yet it is removed after some 30
    // seconds of real time: it is there at 29 and gone at 31. The guard restores the scale, which
    // is shared by the process.
    Time::SetScale(0);
    const QScopeGuard resume([] { Time::SetScale(1); });
    Play(0);
    Advance(29, 1);
    EXPECT_EQ(Player().ActiveCount(), 1);
    Advance(2, 1);
    EXPECT_EQ(Player().ActiveCount(), 0);
}

TEST_F(Emojis, TheOldestMakesRoomAndAllEndWithTheSession) {
    // The -1 plays nothing. That leaves five for four places, so the first one, 0, has to go; the
    // same emoji may play twice.
    for (const int id : {0, 1, -1, 2, 3, 1})
        Play(id);
    QList<int> playing;
    for (const DeliveredEmojiView* view : componentsInChildren<DeliveredEmojiView>(Element("card")))
        playing.append(*view->ItemId);
    EXPECT_THAT(playing, ElementsAre(1, 2, 3, 1));

    // Room is made before the load fails, so the unknown emoji costs the oldest one its place and
    // three remain.
    Play(77);
    EXPECT_EQ(Player().ActiveCount(), 3);
    EXPECT_TRUE(Logged("[RoomEmoji] Playback unavailable: 77 (AssetDeliveryException)."));

    Ownership().EndSession();
    Frames();
    EXPECT_EQ(Player().ActiveCount(), 0);
    EXPECT_EQ(assets->LeaseCount(), 0);
}

TEST_F(Emojis, ThePickerUnlocksWhatIsActiveAndLoadsAndLoopsItsPreviews) {
    art->failing = {DeliveredEmojiView::Key(3)};
    OpenPicker();
    Advance(3);
    EXPECT_THAT(Sendable(), ElementsAre(true, false, true, false));
    // Emoji 1 is locked but still previewed, so 0, 1 and 2 hold leases; only 3, which failed to
    // load, has none.
    EXPECT_EQ(assets->LeaseCount(), 3);
    EXPECT_FALSE(Find<EmojiPickerController>()->Send(1));

    Frames(2);
    Ownership().EndSession();
    Frames();
    EXPECT_THAT(Sendable(), ElementsAre(false, false, false, false));
    EXPECT_EQ(assets->LeaseCount(), 0);
}

TEST_F(Emojis, AChosenOneGoesToTheRoomInTheFormOfItsPhaseAndClosesThePicker) {
    OpenPicker();
    Click("emoji2");
    // Without a seat nothing is sent and the picker stays open, so the next click needs no
    // reopening.
    EXPECT_TRUE(isShown(Element("picker")));

    room.SitDown();
    // Drops what sitting down has sent, so that only the emoji is left to compare.
    room.TakeSent();
    Click("emoji2");
    EXPECT_FALSE(isShown(Element("picker")));
    EXPECT_THAT(room.TakeSent(), ElementsAre("emj^3^2"));

    room.StartGame();
    OpenPicker();
    Click("emoji0");
    EXPECT_THAT(room.TakeCommands(), ElementsAre("emj`3`0"));
}

} // namespace
} // namespace Dravelin
