#include "localserver/assets/AssetHost.h"
#include "localserver/rooms/Room.h"
#include "localserver/stickers/StickerService.h"
#include "media/emoji/DeliveredEmojiView.h"
#include "media/stickers/StickerDisplaySlot.h"
#include "protocol/rooms/RoomReaction.h"
#include "shell/UIManager.h"
#include "table/reactions/RoomStickerClient.h"
#include "tests/support/assets/SampleArt.h"
#include "tests/support/lobby/LobbyTest.h"

namespace Dravelin {
namespace {

constexpr int StickerGroup = 6;

class Stickers : public LobbyTest {
public:
    Stickers() : LobbyTest("RoomStickerClient {}") {
        servers->Accounts().Ready().Grant(StickerGroup, 1);
        servers->Accounts().Ready().Grant(StickerGroup, 3);
        DeliverArt();
        mySeat = room.SitDown();
        room.Settle();
    }

    void OpenSheet() {
        show(UIManager::instance->emojiPanelLobby);
        Frames(2);
    }
    bool IsSheetOpen() const { return isShown(UIManager::instance->emojiPanelLobby); }
    /// The picture of the sticker on a seat's card; empty without one.
    static QString StickerAt(int seat) {
        const auto* sticker = componentInChildren<StickerDisplaySlot>(Card(seat).element());
        return sticker && sticker->isPlaying ? sticker->view->CurrentKey() : QString();
    }

    void Tell(const RoomReactionPacket& packet) {
        RoomReactionPacket addressed = packet;
        if (addressed.RoomId.isNull())
            addressed.RoomId = room.Room().Plan().record.roomIdentity;
        room.Push("rrx^" + RoomReactionWire::Encode(addressed));
    }
    /// A sticker of the first simulated member.
    static RoomReactionPacket Event() {
        return {.RequestId = QUuid::createUuid(),
                .EventId = QUuid::createUuid(),
                .Operation = "event",
                .Code = "Ok",
                .MemberKey = "sticker/1/4",
                .Sender = Card(0).usr->Username.toUpper(),
                .PackId = 1,
                .Seat = 0};
    }
    QList<RoomReactionPacket> TakeSaid() {
        QList<RoomReactionPacket> said;
        for (const QString& message : room.TakeSent())
            if (message.startsWith("rrx^"))
                said.append(RoomReactionWire::Decode(message.mid(4)));
        return said;
    }

    int mySeat = 0;
};

TEST_F(LobbyTest, EveryDeliveredEmojiThatThePlayerOwnsCanBeSent) {
    constexpr int emojiGroup = 3;
    constexpr int last = 29;
    const SampleArt art;
    for (int emoji = 0; emoji <= last; ++emoji)
        art.Put(DeliveredEmojiView::Key(emoji) + ".json", SampleEmoji(1));
    servers->Get<Local::AssetHost>().Publish(art.Folder());
    servers->Accounts().Ready().Grant(emojiGroup, last);
    servers->Accounts().Ready().SetActive(emojiGroup, last, true);
    DeliverArt();
    const int seat = room.SitDown();
    room.TakeSent();
    show(UIManager::instance->emojiPanelLobby);
    Frames(3);
    QQuickItem* button = FindShown("emoji29");
    ASSERT_TRUE(button);
    const qreal top = boundsOf(FindShown("emoji0")).top();
    ScrollIntoView(button);
    Look("emoji-many");
    Click("emoji29");
    EXPECT_THAT(room.TakeSent(), testing::Contains(QString("emj^%1^29").arg(seat)));
    show(UIManager::instance->emojiPanelLobby);
    Frames(3);
    EXPECT_EQ(boundsOf(FindShown("emoji0")).top(), top) << "The list begins anew.";
}

TEST_F(Stickers, OneOfAnOwnedPackFliesFromTheSheetToTheOwnCard) {
    OpenSheet();
    Look("stickers-emoji");
    Click("stickerPack2");
    Look("stickers-locked");
    Click("sticker/2/0");
    EXPECT_TRUE(TakeSaid().isEmpty());

    Click("stickerPack1");
    Look("stickers-pack");
    Click("sticker/1/2");
    room.Settle();
    EXPECT_FALSE(IsSheetOpen());
    ASSERT_TRUE(RunUntil([&] { return StickerAt(mySeat) == "sticker/1/2"; }));
    Advance(3.8);
    EXPECT_EQ(StickerAt(mySeat), "sticker/1/2");
    Advance(0.4);
    EXPECT_EQ(componentInChildren<StickerDisplaySlot>(Card(mySeat).element()), nullptr);
}

TEST_F(Stickers, WhatTheServerRefusesIsTold) {
    OpenSheet();
    auto& client = *RoomStickerClient::active;
    const auto send = [&](int pack, const QString& sticker) {
        client.Send(UIManager::instance->emojiPanelLobby, pack, sticker);
        room.Settle();
        EXPECT_TRUE(IsSheetOpen());
    };
    send(2, "sticker/2/0");
    EXPECT_TRUE(Shows("این پک استیکر برای حساب شما خریداری نشده است."));
    send(1, "sticker/3/0");
    EXPECT_TRUE(Shows("ارسال استیکر انجام نشد؛ دوباره تلاش کنید."));

    client.Send(nullptr, 1, "sticker/1/0");
    room.Settle();
    send(1, "sticker/1/1");
    EXPECT_TRUE(Shows("کمی صبر کنید و دوباره استیکر بفرستید."));
    room.Push("lke^True");
    room.Room().Unseat(Card(mySeat).usr->Username);
    room.Settle();
    send(1, "sticker/1/1");
    EXPECT_TRUE(Shows("در این وضعیت امکان ارسال استیکر ندارید."));
}

TEST_F(Stickers, OneAtATimeWaitsForItsReceipt) {
    room.roomAnswers = false;
    TakeSaid();
    auto& client = *RoomStickerClient::active;
    client.Send(nullptr, 1, "sticker/1/0");
    client.Send(nullptr, 1, "sticker/1/1");
    room.Settle();
    const QList<RoomReactionPacket> said = TakeSaid();
    ASSERT_EQ(said.size(), 1);
    EXPECT_EQ(said[0].MemberKey, "sticker/1/0");

    Tell({.RequestId = said[0].RequestId, .Operation = "receipt", .Code = "Pending"});
    Tell({.RequestId = QUuid::createUuid(), .Operation = "receipt", .Code = "Sent"});
    EXPECT_TRUE(client.IsSending());
    Tell({.RequestId = said[0].RequestId, .Operation = "receipt", .Code = "Sent"});
    EXPECT_FALSE(client.IsSending());

    client.Send(nullptr, 1, "sticker/1/1");
    Advance(RoomStickerClient::AnswerSeconds + 1, 0.5);
    EXPECT_FALSE(client.IsSending());
    EXPECT_TRUE(Shows("ارسال استیکر تأیید نشد؛ دوباره تلاش کنید."));
}

TEST_F(Stickers, OnlyAWholeEventOfWhoeverSitsThereIsShown) {
    using Packet = RoomReactionPacket;
    const std::function<void(Packet&)> faults[] = {
        [](Packet& event) { event.Version = 2; },
        [](Packet& event) { event.RoomId = QUuid::createUuid(); },
        [](Packet& event) { event.RequestId = {}; },
        [](Packet& event) { event.EventId = {}; },
        [](Packet& event) { event.Code = "Late"; },
        [](Packet& event) { event.Sender = Card(1).usr->Username; },
        [](Packet& event) { event.Sender = QString(121, u'a'); },
        [](Packet& event) { event.Seat = 9; },
        [](Packet& event) { event.Seat = Seats::FirstFurther; },
        [](Packet& event) { event.PackId = 3; },
        [](Packet& event) { event.PackId = 99; },
        [](Packet& event) { event.MemberKey.reset(); },
        [](Packet& event) { event.MemberKey = "avatar/3"; },
    };
    for (const auto& spoil : faults) {
        Packet event = Event();
        spoil(event);
        Tell(event);
        Advance(0.2);
        EXPECT_EQ(StickerAt(0), "") << WriteRecord(event).toStdString();
    }

    const Packet event = Event();
    Tell(event);
    ASSERT_TRUE(RunUntil([] { return StickerAt(0) == "sticker/1/4"; }));
    Advance(4.1);
    Tell(event);
    Advance(0.2);
    EXPECT_EQ(StickerAt(0), "");
}

TEST_F(Stickers, ALostLinkLeavesNoneBehindAndTheNextOneAsksAgain) {
    Tell(Event());
    ASSERT_TRUE(RunUntil([] { return !StickerAt(0).isEmpty(); }));
    RoomStickerClient::active->Send(nullptr, 1, "sticker/1/0");
    TakeSaid();
    room.Cut();
    Frames();
    EXPECT_EQ(StickerAt(0), "");
    EXPECT_FALSE(RoomStickerClient::active->IsSending());
    RoomStickerClient::active->Send(nullptr, 1, "sticker/1/0");
    EXPECT_TRUE(Shows("خطا در ارتباط"));
    room.Reconnect();
    room.Settle();
    EXPECT_EQ(TakeSaid().first().Operation, "capabilities");
}

} // namespace
} // namespace Dravelin
