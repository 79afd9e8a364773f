#include "game/tools/PeersList.h"
#include "game/tools/UserBanlistManager.h"
#include "localserver/rooms/Room.h"
#include "net/RoomPlayer.h"
#include "rooms/lobby/CustomRoomManager.h"
#include "rooms/lobby/RoomChat.h"
#include "shell/UIManager.h"
#include "table/chat/DynamicChatItem.h"
#include "tests/support/lobby/LobbyTest.h"

namespace Dravelin {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class RoomLobby : public LobbyTest {
public:
    static CustomRoomManager& Page() { return *CustomRoomManager::instance; }

    void ClickAndSettle(const QString& element) {
        Click(element);
        room.Settle();
    }
};

TEST_F(RoomLobby, APublicRoomIsJoinedAtOnceAndLeftAfterAQuestion) {
    room.OpenRoom({});
    room.Enter();
    EXPECT_TRUE(Shows("تفنگدار"));
    EXPECT_TRUE(Shows("16/3"));
    EXPECT_FALSE(FindShown("startGame"));
    EXPECT_FALSE(FindShown("manageRoom"));
    EXPECT_FALSE(FindShown("lobbyPad"));

    ClickAndSettle("joinRoom");
    EXPECT_TRUE(Card(3).isMine);
    EXPECT_FALSE(FindShown("joinRoom"));
    EXPECT_TRUE(FindShown("lobbyPad"));

    Key(Qt::Key_Back);
    ClickAndSettle("leaveRoom");
    EXPECT_FALSE(Page().IsActive());
    EXPECT_THAT(ZVoip::lobbyItems, IsEmpty());
}

TEST_F(RoomLobby, OnlyStaffWhoNeitherSitNorWatchMayListen) {
    room.SignIn(AccessType::GameManager);
    room.OpenRoom({});
    room.Enter();
    EXPECT_TRUE(FindShown("btnListen"));
    ClickAndSettle("watchRoom");
    EXPECT_FALSE(FindShown("btnListen"));
}

TEST_F(RoomLobby, AWrongPasswordCanBeTriedAgain) {
    room.OpenRoom({.password = "1234"});
    room.Enter();
    for (const QString password : {"4321", "1234"}) {
        EXPECT_FALSE(Network().isJoined());
        Advance(4, 0.25);
        Click("joinRoom");
        EXPECT_EQ(textOf(FindShown("roomPassword")), "");
        Type(password);
        ClickAndSettle("enterRoom");
        EXPECT_FALSE(UIManager::instance->GetLoaderVisible());
    }
    EXPECT_TRUE(Network().isJoined());
    EXPECT_EQ(Page().passwordUserInputed, "1234");
}

TEST_F(RoomLobby, MembersComeMoveAndGoWhileTheOthersKeepTheirCards) {
    room.SitDown();
    const QPointer<GameItem> staying = &Card(0);
    room.Room().SeatSimulated(Member(4));
    room.Settle();
    EXPECT_EQ(Card(4).usr->Username, "member4");

    RoomUser moved = Member(4);
    moved.IdInRoom = 16;
    ListMembers({*Card(0).usr, *Card(3).usr, moved});
    EXPECT_THAT(Page().getGameItemsInPoistion(4), IsEmpty());
    EXPECT_THAT(Page().getGameItemsInPoistion(16), ElementsAre(&Card(16)));
    EXPECT_THAT(Page().getGameItemsInPoistion(53), IsEmpty());

    room.Push("sru^member4^16");
    EXPECT_FALSE(ZVoip::CardOf(16));
    EXPECT_EQ(staying, &Card(0));
    EXPECT_TRUE(Shows("16/2"));
}

TEST_F(RoomLobby, CardsShowWhatTheirMembersDo) {
    room.SitDown();
    room.Push({"lik^0", "dlk^1", "hdu^2", "mco^0", "dcn^" + Card(1).usr->Username, "lik^9", "lik^104", "hdu^-1"});
    for (const QQuickItem* mark :
         {Card(0).ActLike, Card(1).ActDisLike, Card(2).ActVote, Card(0).imgSpeak, Card(1).ActInternetState})
        EXPECT_TRUE(isShown(mark));

    room.Push({"mcc^0", "uar^" + WriteRecord(*Card(1).usr)});
    EXPECT_FALSE(isShown(Card(0).imgSpeak));
    EXPECT_FALSE(isShown(Card(1).ActInternetState));

    room.Push("dcn^" + Card(1).usr->Username);
    room.Cut();
    room.Reconnect();
    EXPECT_FALSE(isShown(Card(1).ActInternetState)) << "who came back in the meantime is not told";
}

TEST_F(RoomLobby, AnEmojiGoesFromThePadToTheOwnCard) {
    DeliverArt();
    const int own = room.SitDown();
    Swipe({-200, 0});
    Look("lobby-emoji");
    ClickAndSettle("emoji0");
    EXPECT_FALSE(isShown(UIManager::instance->emojiPanelLobby));
    EXPECT_THAT(Card(own).ActEmoji->childItems(), testing::SizeIs(1));
}

TEST_F(RoomLobby, AnEmojiThatTheRoomRefusesSaysWhy) {
    DeliverArt();
    room.SitDown();
    room.Room().Answer(MessageType::Emoji, [](Local::Peer& peer, const RoomMessage&) {
        peer.Send(Message::Create(MessageType::AccessBlocked));
        return true;
    });
    room.Push("lke^True");
    Swipe({-200, 0});
    ClickAndSettle("emoji0");
    EXPECT_TRUE(Shows("ایموجی در این اتاق قفل است."));
    Look("lobby-emoji-locked");
}

TEST_F(RoomLobby, TheChatShowsPlainLinesCountsTheUnreadAndStaysShort) {
    DeliverArt();
    room.SitDown();
    room.Push({"stm^0^سلام به همه! امشب کی گرداننده است؟ زودتر بیایید که بازی را شروع کنیم، دیر شد.",
               "stm^1^<img src=x><b>hello</b>", "stm^100^من فقط تماشا می‌کنم"});
    EXPECT_EQ(Find<RoomChat>()->unread, 3);

    Click("openChat");
    Type("آماده‌ام");
    ClickAndSettle("chatSend");
    EXPECT_EQ(textOf(FindShown("chatInput")), "");
    EXPECT_TRUE(FindShown("آماده‌ام"));
    EXPECT_TRUE(FindShown("<img src=x><b>hello</b>"));
    EXPECT_EQ(Find<RoomChat>()->unread, 0);
    Look("lobby-chat");

    room.Push(QStringList(RoomChat::LinesKept, "stm^2^باز هم") << "stm^2^" + QString("😀").repeated(2000));
    Frames();
    const auto rows = componentsInChildren<DynamicChatItem>(stage->Scene());
    EXPECT_EQ(Find<RoomChat>()->lineCount, RoomChat::LinesKept);
    EXPECT_LT(rows.size(), 20) << "only those in sight are drawn";
    EXPECT_TRUE(FindShown(QString("😀").repeated(50) + "…"));
    EXPECT_LE(Find<RoomChat>()->lastLine.size(), 50) << "the footer has less room";
    EXPECT_LT(boundsOf(rows.last()->element()).bottom(), boundsOf(FindShown("chatInput")).top());
}

TEST_F(RoomLobby, ALineThatTheRoomRefusesStaysWithThePlayer) {
    room.SitDown();
    Local::Room::Member& self = *room.Room().MemberAt(Network().MyIdInRoom());
    self.mayWrite = false;
    Click("openChat");
    Type("سلام به همه");
    ClickAndSettle("chatSend");
    EXPECT_TRUE(Shows("شما دسترسی برای انجام این کار را ندارید!"));
    EXPECT_EQ(textOf(FindShown("chatInput")), "سلام به همه");

    room.Push("lkc^True");
    ClickAndSettle("chatSend");
    EXPECT_TRUE(Shows("گفتگوی اتاق قفل است."));
    EXPECT_EQ(textOf(FindShown("chatInput")), "سلام به همه");
    Look("lobby-chat-locked");

    self.mayWrite = true;
    ClickAndSettle("chatSend");
    Network().SendMicState(false);
    room.Push("acb^");
    EXPECT_TRUE(Shows("شما دسترسی برای انجام این کار را ندارید!"));
    EXPECT_EQ(textOf(FindShown("chatInput")), "") << "something else was refused";
}

TEST_F(RoomLobby, ALineThatStandsStillWithTheNetworkComesBackToThePlayer) {
    room.SitDown();
    room.roomAnswers = false;
    Click("openChat");
    Type("سلام به همه");
    ClickAndSettle("chatSend");
    EXPECT_EQ(textOf(FindShown("chatInput")), "");
    Advance(9, 0.25);
    room.Cut();
    EXPECT_EQ(textOf(FindShown("chatInput")), "سلام به همه");
}

TEST_F(RoomLobby, TheOwnerRunsTheRoom) {
    DeliverArt();
    room.SitDown({.simulated = 7, .isOwn = true});
    room.TakeSent();
    Click("manageRoom");
    for (const auto* toggle : {"قفل ورود", "قفل میکروفن", "قفل ایموجی", "قفل گفتگو", "شب", "شب", "گروه صدا"})
        ClickAndSettle(toggle);
    EXPECT_THAT(room.TakeSent(),
                ElementsAre("lkj^True", "lkm^True", "lke^True", "lkc^True", "snt^True", "snt^False", "evg^"));
    EXPECT_TRUE(isShown(Page().imgLockJoin));
    Look("lobby-manage");

    Click("تغییر سناریو");
    Click("بازپرس");
    Look("lobby-scenario");
    ClickAndSettle("تغییر");
    EXPECT_EQ(textOf(Page().txtRoomSebario), "بازپرس");
    EXPECT_FALSE(isShown(Page().PanelChangeSenario));

    Click("manageRoom");
    Click("پیام به همه");
    Type("تا یک دقیقهٔ دیگر شروع می‌کنیم");
    ClickAndSettle("ارسال");
    EXPECT_TRUE(Shows("تا یک دقیقهٔ دیگر"));
    Look("lobby-announcement");
    Advance(11, 0.25);
    EXPECT_FALSE(Shows("تا یک دقیقهٔ دیگر"));
}

TEST_F(RoomLobby, AnAnnouncementThatWasNotSentStaysInItsRoom) {
    for (int count = 0; count < 2; ++count) {
        room.SitDown({.isOwn = true});
        Click("manageRoom");
        Click("پیام به همه");
        EXPECT_FALSE(Shows("پنج دقیقه صبر کنید"));
        Type("پنج دقیقه صبر کنید");
        Network().LeftRoom();
    }
}

TEST_F(RoomLobby, AnAnnouncementThatTheRoomRefusesIsNotTypedAgain) {
    room.SitDown({.isOwn = true});
    const auto open = [this] {
        Click("manageRoom");
        Click("پیام به همه");
    };
    room.Room().Answer(MessageType::ModeratorMessage,
                       [isRefused = true](Local::Peer& peer, const RoomMessage&) mutable {
                           if (isRefused)
                               peer.Send(Message::Create(MessageType::Failed));
                           return std::exchange(isRefused, false);
                       });
    open();
    Type("پنج دقیقه صبر کنید");
    ClickAndSettle("ارسال");
    open();
    EXPECT_EQ(textOf(Page().txtSendMessage), "پنج دقیقه صبر کنید");
    Look("lobby-announcement-refused");

    ClickAndSettle("ارسال");
    EXPECT_TRUE(Shows("پنج دقیقه صبر کنید"));
    room.Push("eid^");
    EXPECT_EQ(textOf(Page().txtSendMessage), "") << "something else was refused";
}

TEST_F(RoomLobby, APeerIsBannedAndTheBanIsLifted) {
    const int own = room.SitDown({.simulated = 0, .isOwn = true});
    const RoomUser self = *Network().MemberAt(own);
    room.roomAnswers = false;
    room.TakeSent();
    Click("manageRoom");
    ClickAndSettle("حاضران");
    room.Push("pcl^" + WriteRecord(QList{self}));
    EXPECT_FALSE(FindShown("اخراج")) << "the own row has no such button";
    room.Push("pcl^" + WriteRecord(QList{self, Member(4)}));
    Advance(4, 0.25);
    Look("lobby-peers");
    Click("اخراج");
    Key(Qt::Key_Back);

    Click("manageRoom");
    Click("اخراج‌شدگان");
    Advance(11, 0.25);
    Click("تلاش دوباره");
    room.Push(R"(ubl^["member4"])");
    Click("رفع اخراج");
    EXPECT_TRUE(Shows("کسی از این اتاق اخراج نشده است."));
    EXPECT_THAT(room.TakeSent(), ElementsAre("pcl^", "urb^member4^1", "ubl^[]", "ubl^[]", "urb^member4^0"));
}

TEST_F(RoomLobby, ListsWithoutEndAreCutShort) {
    room.SitDown();
    const QString banned = "ubl^" + WriteRecord(QStringList(150, "member4"));
    room.Push({"pcl^" + WriteRecord(QList<RoomUser>(300, Member(4))), banned, banned});
    EXPECT_EQ(PeersList::instance->rootPeersItem->childItems().size(), 200);
    EXPECT_EQ(UserBanlistManager::instance->root->childItems().size(), 200);
}

TEST_F(RoomLobby, AModeratorHasTheButtonsWhileOnThatSeat) {
    room.SitDown();
    RoomUser self = *Card(3).usr;
    for (const int seat : {17, 3}) {
        self.IdInRoom = seat;
        ListMembers({self});
        EXPECT_EQ(isShown(Page().btnStartGame), seat == 17);
        EXPECT_EQ(isShown(Page().btnManage), seat == 17);
    }
}

TEST_F(RoomLobby, TheStartIsAskedForWithTheChairsThatAreFree) {
    room.SitDown({.seats = 6, .isOwn = true});
    Click("startGame");
    EXPECT_TRUE(Shows("2 صندلی هنوز خالی است") && Shows("همین 4 نفر"));
    Picture("lobby-start");
    Click("no");
    EXPECT_TRUE(room.TakeSent().isEmpty());
    Click("startGame");
    Click("yes");
    room.Settle();
    EXPECT_EQ(room.TakeSent(), QStringList("sgm^"));
}

TEST_F(RoomLobby, ALostLinkIsToldAndTheTableComesBack) {
    room.SitDown();
    room.Cut();
    EXPECT_TRUE(isShown(Page().panelReconnecting));
    room.Reconnect();
    EXPECT_FALSE(isShown(Page().panelReconnecting));
    emit Network().gameEvents->roomSilent(true);
    EXPECT_TRUE(Shows("پاسخی از سرور نمی‌رسد"));
    emit Network().gameEvents->roomSilent(false);
    EXPECT_FALSE(isShown(Page().panelReconnecting));
    EXPECT_EQ(ZVoip::lobbyItems.size(), 4u);
    EXPECT_TRUE(Card(3).isMine);
}

TEST_F(RoomLobby, NothingOfARoomThatThrewThePlayerOutShowsInTheNext) {
    room.SitDown();
    room.Push({"stm^0^old line", "lkj^True", "snt^True"});
    Click(Card(0).handleCenterAvatar);
    room.Room().Remove(RoomPlayer::Username());
    room.Settle();
    EXPECT_FALSE(Page().IsActive());
    EXPECT_FALSE(Shows("پروفایل"));

    room.SitDown({.simulated = 1});
    EXPECT_EQ(ZVoip::lobbyItems.size(), 2u);
    EXPECT_FALSE(Shows("old line"));
    EXPECT_FALSE(isShown(Page().imgLockJoin));
    EXPECT_FALSE(Layout().isNight);
}

TEST_F(RoomLobby, TablesOfEverySize) {
    DeliverArt(4);
    room.OpenRoom({.simulated = 2});
    room.Enter();
    Look("lobby-looking-in");
    for (const int seats : {8, 12, 16}) {
        Network().LeftRoom();
        room.SitDown({.simulated = seats - 1, .scenario = seats / 4, .seats = seats, .isOwn = true});
        Layout().EnterRoom(seats, seats == 12 ? 75 : 0);
        Look(QString("lobby-%1").arg(seats));
        EXPECT_EQ(int(ZVoip::lobbyItems.size()), seats);
    }
    Click(Card(2).handleCenterAvatar);
    Look("lobby-player-panel");
}

TEST_F(RoomLobby, AnyNameStaysInsideItsCard) {
    DeliverArt();
    room.OpenRoom({});
    room.Enter();
    const QStringList names{"",
                            "محمدرضا حسین‌زادهٔ اصفهانی‌الاصل",
                            QString(300, u'W'),
                            "Ali علی 2000 (x)",
                            "😀😎🔥💀👑🎉😀😎🔥💀",
                            "<color=#ff5555>سرخ</color> <b>تند</b>",
                            "<size=400>BIG</size>",
                            "<img src=http://x/y>",
                            "سه\nخط\nنام",
                            "\u202Eevil",
                            "<color=#000000>تاریک</color>",
                            "Z" + QString(40, QChar(0x0352)),
                            "<size=1>ریز</size>",
                            "<i>" + QString(80, u'ش') + "</i>"};
    QList<RoomUser> members;
    for (int seat = 0; seat < 22; ++seat) {
        members << Member(seat, names[seat % names.size()]);
        members.last().AccType = seat % 8;
        members.last().GroupName = seat % 8 == 7 ? "قبیلهٔ بسیار بزرگ شب‌گردهای شهر" : "";
    }
    ListMembers(members);
    Look("lobby-names");
    Click("scrollHint");
    Look("lobby-further-seats");

    for (int seat = 0; seat < 16; ++seat) {
        const GameItem& card = Card(seat);
        const QRectF plate = boundsOf(card.txtDisplayname);
        EXPECT_TRUE(boundsOf(card.element()).contains(plate)) << seat;
        const QQuickItem* label = card.txtDisplayname->childItems().first()->childItems().first();
        EXPECT_LE(valueOf(label, "contentWidth").toReal(), label->width()) << seat;
        EXPECT_EQ(valueOf(label, "lineCount").toInt(), 1) << seat;
    }
}

} // namespace
} // namespace Dravelin
