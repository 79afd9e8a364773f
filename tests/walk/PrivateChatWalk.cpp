#include "chat/privatechat/PrivateChatDriver.h"
#include "chat/privatechat/PrivateChatHost.h"
#include "chat/privatechat/PrivateChatNotice.h"
#include "chat/privatechat/PrivateChatOptions.h"
#include "chat/privatechat/window/PrivateChatWindow.h"
#include "core/Files.h"
#include "core/Setting.h"
#include "localserver/realtime/RealtimeService.h"
#include "localserver/rooms/GameServers.h"
#include "localserver/social/SocialService.h"
#include "realtime/store/Database.h"
#include "settings/Dal.h"
#include "tests/support/walk/GameClient.h"
#include "transport/http/PinnedCertificateHandler.h"
#include "ui/UiAccessRules.h"
#include "ui/chat/UlmarChatTheme.h"

#include <QTcpServer>
#include <QTcpSocket>

namespace Dravelin::PrivateChat {
namespace {

using Fate = Local::RealtimeService::Fate;

/// A second player's device, without its screen.
class Friend {
public:
    Friend(ClientWalk& walk, const QString& folder)
        : m_walk(walk), m_account(walk.servers->Accounts().Create("sara", "secret-word", "سارا")),
          core(m_account.profile.ID,
               {.CertificateHandler =
                    std::make_shared<PinnedCertificateHandler>("chat", QStringList{walk.servers->Pin()})},
               folder + "/sara.sqlite") {
        m_walk.servers->Get<Local::SocialService>().Befriend(int(core.UserId), m_walk.ServerAccount().profile.ID);
        QObject::connect(&core, &ChatSessionCore::syncNeeded, [this] { Forget(core.SynchronizeAsync()); });
        m_walk.Await(core.InitializeAsync());
        Connect();
    }

    void Connect() {
        m_walk.Await(core.ConnectAsync(m_walk.servers->Get<Local::RealtimeService>().Address(), "sara",
                                       m_walk.servers->Accounts().IssueToken(m_account)));
        m_walk.Await(core.SynchronizeAsync());
    }
    /// Opens the conversation with the player, and writes there.
    void Write(const QString& text) {
        if (core.Snapshot().SelectedId == 0)
            m_walk.Await(core.OpenPeerAsync(m_walk.ServerAccount().profile.ID));
        m_walk.Await(core.SendAsync(core.Snapshot().SelectedId, text, QUuid::createUuid()));
    }
    QStringList Shown() const {
        QStringList texts;
        for (const ChatMessageView& message : core.Snapshot().Messages)
            texts.append(message.Body);
        return texts;
    }

private:
    ClientWalk& m_walk;
    Local::Account& m_account;

public:
    ChatSessionCore core;
};

class PrivateChatWalk : public ClientWalk {
public:
    void ExpectText(const QString& text) {
        Expect(text, [&] { return Shows(text); });
    }
    void Open() {
        Tap("quickAccess");
        Advance(0.3);
        Click("privateChatButton");
        Reach("privateChat");
    }
    void Send(const QString& text) {
        Type(text);
        Key(Qt::Key_Return);
        ExpectText(text);
    }
    bool IsInRed(const QString& nameOrText) {
        return valueOf(FindShown(nameOrText), "color") == Find<UlmarChatTheme>()->error();
    }
    Local::RealtimeService& Service() { return servers->Get<Local::RealtimeService>(); }
};

TEST_F(PrivateChatWalk, TwoFriendsWriteEditDeleteAndMissNothing) {
    Service().archive.conversations.clear();
    Service().judge = [](Realtime::RealtimeMessageType) { return Fate::Cut; };
    LaunchToMainPage();
    Open();
    ExpectText("تلاش دوباره");
    Look("chat-unknown");
    Service().judge = {};
    Click("تلاش دوباره");
    ExpectText("هنوز گفتگویی ندارید");
    Look("chat-empty");
    Key(Qt::Key_Escape);
    EXPECT_FALSE(FindShown("privateChat"));

    // The client does not learn at once whose message it is.
    Friend sara(*this, dataFolder.path());
    Service().judge = [](Realtime::RealtimeMessageType type) {
        return type == Realtime::ConversationListRequest::Type ? Fate::Ignored : Fate::Answered;
    };
    sara.Write("سلام! امشب بازی می‌کنی؟");
    Expect("the failed request", [] { return PrivateChatDriver::Active->status != "متصل"; });
    Service().judge = {};
    Expect("the mark", [this] { return Find<PrivateChatNotice>()->redness == 1; });
    Open();
    ExpectText("پیام جدید");
    Look("chat-list");
    Tap("conversation" + QString::number(sara.core.UserId));
    ExpectText("سلام! امشب بازی می‌کنی؟");
    Send("بله، ساعت نه.");
    Expect("her copy", [&] { return sara.Shown().contains("بله، ساعت نه."); });
    Expect("her reading mark", [&] { return sara.core.Snapshot().Messages.value(0).Read; });
    Local::MessageArchive::Conversation& conversation = Service().archive.conversations.first();
    const auto& own = conversation.SideOf(ServerAccount().profile.ID);
    Expect("the own message's reading mark", [&] { return own.readThrough == conversation.LastSequence(); });
    Await(sara.core.MarkReadAsync(sara.core.Snapshot().SelectedId, 2));
    Look("chat-conversation");

    Click("بله، ساعت نه.");
    Click("editMessage");
    Fill("messageInput", "بله، ساعت ده.");
    // It gets through, but the player does not learn it.
    Service().judge = [](Realtime::RealtimeMessageType type) {
        return type == Realtime::MessageEditRequest::Type ? Fate::Cut : Fate::Answered;
    };
    Key(Qt::Key_Return);
    Expect("the edit", [&] { return sara.Shown().contains("بله، ساعت ده."); });
    ExpectText("ویرایش‌شده");
    Service().judge = {};
    Key(Qt::Key_Return);
    Expect("the end of the edit", [this] { return !Find<PrivateChatWindow>()->isEditing; });
    Click("chatMenu");
    Look("chat-picker");
    Click("picture3");
    Expect("the emoji", [&] { return sara.Shown().size() == 3; });
    Expect("the closed picker", [this] { return !Find<PrivateChatWindow>()->isPickerShown; });
    Click("chatMenu");
    Click("pickerTab1");
    Expect("the stickers", [&] { return FindShown("picture0"); });
    Find<PrivateChatWindow>()->SendSticker(1, "sticker/1/Wave");
    ExpectText("متن یا مقصد پیام معتبر نیست.");
    Click("picture0");
    Expect("the sticker", [&] { return sara.Shown().size() == 4; });
    Expect("the closed picker", [this] { return !Find<PrivateChatWindow>()->isPickerShown; });
    Look("chat-pictures");
    Click("بله، ساعت ده.");
    Look("chat-actions");
    Click("deleteMessage");
    ExpectText("این پیام حذف شده است.");
    Expect("her copy", [&] { return sara.Shown().value(1) == "این پیام حذف شده است."; });

    // Nothing arrives any more, and what is written waits.
    Service().judge = [](Realtime::RealtimeMessageType) { return Fate::Cut; };
    Service().BreakLinks();
    ExpectText("ارتباط چت قطع است");
    Send("صدایم می‌رسد؟");
    ExpectText("در صف ارسال");
    Look("chat-offline");
    Service().judge = {};
    Expect("her copy", [&] { return sara.Shown().contains("صدایم می‌رسد؟"); });
    Expect("the sent message", [&] { return !Shows("در صف ارسال"); });
    const ChatSnapshot& snapshot = PrivateChatDriver::Active->Session()->Snapshot();
    EXPECT_EQ(snapshot.Selected()->Activity, snapshot.Messages.last().Timestamp);

    // The service is busy for almost a minute.
    int refusals = 0;
    Service().judge = [&](Realtime::RealtimeMessageType type) {
        return type == Realtime::DirectSendRequest::Type && ++refusals <= 6 ? Fate::Busy : Fate::Answered;
    };
    Send("هنوز هستی؟");
    ExpectText("ارسال نشد");
    Expect("her copy", [&] { return sara.Shown().contains("هنوز هستی؟"); });

    // What waited shows, and can be answered, before the service knows that it has come.
    Service().judge = [](Realtime::RealtimeMessageType type) {
        return type == Realtime::DeliveryAckRequest::Type ? Fate::Ignored : Fate::Answered;
    };
    Service().BreakLinks();
    Local::MessageArchive::Conversation& talk = Service().archive.conversations.first();
    Service().archive.Add(talk, sara.core.UserId, {.ClientMessageId = "1", .Payload = "بلند و واضح!"});
    ExpectText("بلند و واضح!");
    Send("چه خوب.");
    Expect("her copy", [&] { return sara.Shown().contains("چه خوب."); });
    EXPECT_FALSE(talk.entries[talk.entries.size() - 2].isDelivered);
    Service().judge = {};
    Expect("the link", [] { return PrivateChatDriver::Active->status == "متصل"; });

    Click("archiveChat");
    Tap("yes");
    ExpectText("هنوز گفتگویی ندارید");
    SignOut();
    Expect("the end of the session", [] { return !PrivateChatDriver::Active->Session(); });
    EXPECT_FALSE(FindShown("privateChat"));
}

TEST_F(PrivateChatWalk, AFriendReadsAndAnswersUntilTheFriendshipEnds) {
    const int player = ServerAccount().profile.ID;
    const auto isConnected = [] { return PrivateChatDriver::Active->status == "متصل"; };
    LaunchToMainPage();
    Expect("the link", isConnected);
    Tap("friends");
    Expect("the tabs", [&] { return Reach("socialTabs")->isEnabled(); });
    Click("دوستان");
    Tap("rowSecondary900044");
    ExpectText("اگر برسم، حتماً.");
    const int shown = Find<PrivateChatWindow>()->messageCount;
    Expect("the first row", [&] {
        Wheel(boundsOf(FindShown("privateChat")).center(), 5);
        return FindShown("olderMessages") != nullptr;
    });
    Click("olderMessages");
    Expect("older messages", [&] { return Find<PrivateChatWindow>()->messageCount > shown; });
    Look("chat-older");

    // What the player is reading stays while the chat catches up, and when the link comes back.
    const int loaded = Find<PrivateChatWindow>()->messageCount;
    Await(PrivateChatDriver::Active->Session()->SynchronizeAsync());
    EXPECT_EQ(Find<PrivateChatWindow>()->messageCount, loaded);
    Service().BreakLinks();
    ExpectText("ارتباط چت قطع است");
    Expect("the link", isConnected);
    EXPECT_EQ(Find<PrivateChatWindow>()->messageCount, loaded);
    EXPECT_FALSE(FindShown("olderMessages"));

    // A stored conversation opens also while the chat catches up.
    Service().judge = [](Realtime::RealtimeMessageType type) {
        return type == Realtime::ConversationListRequest::Type ? Fate::Ignored : Fate::Answered;
    };
    Service().BreakLinks();
    ExpectText("ارتباط چت قطع است");
    Expect("the link", [] { return PrivateChatDriver::Active->Session()->Client().IsReady(); });
    Click("chatList");
    Tap("conversation900043");
    ExpectText("سلام! دیشب خیلی خوب بازی کردی.");
    Click("chatList");
    Tap("conversation900044");
    ExpectText("اگر برسم، حتماً.");
    EXPECT_FALSE(isConnected());
    Service().judge = {};
    Expect("the link", isConnected);

    Send("امشب هستم.");
    const auto messages = [] { return PrivateChatDriver::Active->Session()->Snapshot().Messages; };
    Expect("an answer", [&] { return messages().last().Sender != player; });
    EXPECT_TRUE(messages().at(messages().size() - 2).Read);
    Look("chat-answered");
    Service().judge = [](Realtime::RealtimeMessageType) { return Fate::Cut; };
    Service().BreakLinks();
    ExpectText("ارتباط چت قطع است");
    Send("فردا چطور؟");
    Click("chatMenu");
    EXPECT_TRUE(Find<PrivateChatWindow>()->isPickerShown);
    servers->Get<Local::SocialService>().EndFriendship(900'044, player);
    Service().judge = {};
    Expect("the end of the writing", [this] { return !Find<PrivateChatWindow>()->isWritable; });
    EXPECT_FALSE(Find<PrivateChatWindow>()->isPickerShown);
    Click("chatMenu");
    EXPECT_FALSE(Find<PrivateChatWindow>()->isPickerShown) << "nothing in it can be sent";
    ExpectText("ارسال نشد");
    EXPECT_TRUE(IsInRed("ارسال نشد"));
    EXPECT_FALSE(IsInRed("inputHint"));
    Click("فردا چطور؟");
    Look("chat-ended");
    bool isSentAgain = false;
    Service().judge = [&](Realtime::RealtimeMessageType type) {
        isSentAgain |= type == Realtime::DirectSendRequest::Type;
        return Fate::Answered;
    };
    Click("resendMessage");
    Expect("another attempt", [&] { return isSentAgain; });
    Service().judge = {};
    ExpectText("ارسال پیام: ");
    EXPECT_TRUE(IsInRed("inputHint"));
    Look("chat-failure");
    Click("فردا چطور؟");
    Click("deleteMessage");
    Expect("the failed message gone", [this] { return !Shows("فردا چطور؟"); });

    Click("chatList");
    Click("peer900044");
    Reach("cardMessages");
    EXPECT_FALSE(FindShown("privateChat")) << "it would lie over the card";
    Click("cardMessages");
    Reach("privateChat");

    // One that was removed on another device meanwhile closes.
    Click("chatList");
    Tap("conversation900043");
    ExpectText("سلام! دیشب خیلی خوب بازی کردی.");
    Service().judge = [](Realtime::RealtimeMessageType) { return Fate::Cut; };
    Service().BreakLinks();
    ExpectText("ارتباط چت قطع است");
    Local::MessageArchive& archive = Service().archive;
    Local::MessageArchive::Conversation& talk = archive.Between(900'043, player);
    const qint64 through = talk.SideOf(player).archivedThrough = talk.LastSequence();
    archive.LogState(player, {.ChangeType = Realtime::RealtimeMessageType::ConversationArchivedReceived,
                              .ConversationId = talk.id,
                              .ArchivedThroughSequence = through});
    Service().judge = {};
    Expect("the list", [this] { return Find<PrivateChatWindow>()->isListShown; });
}

TEST_F(PrivateChatWalk, TheNextAccountSeesNothingOfTheLast) {
    const auto isConnected = [] { return PrivateChatDriver::Active->status == "متصل"; };
    servers->Accounts().Create("sister", "secret-word", "خواهر");
    // Somebody whose message stays unread.
    const qint64 reza = servers->Accounts().Create("reza", "secret-word", "رضا").profile.ID;
    Local::MessageArchive& archive = Service().archive;
    archive.conversations.clear();
    archive.Add(archive.Between(reza, ServerAccount().profile.ID), reza, {.ClientMessageId = "1", .Payload = "کجایی؟"});

    LaunchToMainPage();
    Friend sara(*this, dataFolder.path());
    sara.Write("فردا هم بازی می‌کنی؟");
    Open();
    const QString toSara = "conversation" + QString::number(sara.core.UserId);
    Tap(toSara);
    ExpectText("فردا هم بازی می‌کنی؟");
    Service().judge = [](Realtime::RealtimeMessageType) { return Fate::Cut; };
    Service().BreakLinks();
    ExpectText("ارتباط چت قطع است");
    Send("شاید.");
    ExpectText("در صف ارسال");
    Type("این هنوز مانده");
    Expect("the mark", [this] { return Find<PrivateChatNotice>()->redness == 1; });
    SignOut();
    Service().judge = {};

    SubmitLogin("sister", "secret-word");
    ReachMainPage();
    Expect("the link", isConnected);
    EXPECT_EQ(Find<PrivateChatNotice>()->redness, 0);
    Open();
    ExpectText("هنوز گفتگویی ندارید");
    EXPECT_EQ(textOf(Find<PrivateChatWindow>()->input), "");
    EXPECT_FALSE(sara.Shown().contains("شاید.")) << "it was not hers to send";
    SignOut();

    SubmitLogin();
    ReachMainPage();
    Expect("her copy", [&] { return sara.Shown().count("شاید.") == 1; });

    // A conversation that was taken off the list stays open for writing, also while the chat catches up.
    Open();
    Tap(toSara);
    Expect("the right to remove it", [this] { return Find<PrivateChatWindow>()->canArchive; });
    Click("archiveChat");
    Tap("yes");
    Expect("the list", [&] { return Find<PrivateChatWindow>()->isListShown && !FindShown(toSara); });
    PrivateChatHost::OpenPeer(sara.core.UserId);
    Reach("messageInput");
    // So it does for a player who turns back in the very moment in which another one opens.
    PrivateChatHost::OpenPeer(reza);
    PrivateChatHost::OpenPeer(sara.core.UserId);
    Expect("the end of the loading", [this] { return !Find<PrivateChatWindow>()->isLoading; });
    EXPECT_EQ(Find<PrivateChatWindow>()->peerName, "سارا");
    sara.core.Cancel();
    bool hasFollowed = false;
    bool isCatchingUp = false;
    Service().judge = [&](Realtime::RealtimeMessageType type) {
        hasFollowed |= type == Realtime::ConversationStateChangesRequest::Type;
        if (!hasFollowed || type != Realtime::SyncPendingRequest::Type)
            return Fate::Answered;
        isCatchingUp = true;
        return Fate::Ignored;
    };
    Service().BreakLinks();
    ExpectText("ارتباط چت قطع است");
    Expect("the catch-up", [&] { return isCatchingUp; });
    Send("باز هم سلام.");
    Service().judge = {};
    Expect("the sent message", [] {
        const auto& messages = PrivateChatDriver::Active->Session()->Snapshot().Messages;
        return !messages.isEmpty() && messages.last().Id > 0 && messages.last().Body == "باز هم سلام.";
    });
}

TEST_F(PrivateChatWalk, AnEditThatEndsUnlocksNoOtherConversation) {
    LaunchToMainPage();
    Expect("the link", [] { return PrivateChatDriver::Active->status == "متصل"; });
    const auto open = [this](int peer) {
        PrivateChatHost::OpenPeer(peer);
        Expect("the conversation", [&] {
            const ChatConversationView* selected = PrivateChatDriver::Active->Session()->Snapshot().Selected();
            return selected && selected->PeerId == peer && Find<PrivateChatWindow>()->canSend;
        });
    };
    int edits = 0;
    Service().judge = [&](Realtime::RealtimeMessageType type) {
        return type == Realtime::MessageEditRequest::Type && ++edits ? Fate::Ignored : Fate::Answered;
    };
    const auto edit = [this](const QString& text) {
        Click(text);
        Click("editMessage");
        Type("!");
        Key(Qt::Key_Return);
        EXPECT_TRUE(Find<PrivateChatWindow>()->isSaving);
    };
    for (const int peer : {900'043, 900'044}) {
        open(peer);
        Send("خودم");
        Expect("the sent message",
               [] { return PrivateChatDriver::Active->Session()->Snapshot().Messages.last().Id > 0; });
    }
    edit("خودم");
    open(900'043);
    edit("خودم");
    Expect("the second edit's turn", [&] { return edits == 2; });
    Frames(3);
    EXPECT_TRUE(Find<PrivateChatWindow>()->isSaving);
}

TEST_F(PrivateChatWalk, AnEditOfAMessageThatHasChangedGoesThroughWhenItIsSentAgain) {
    LaunchToMainPage();
    Expect("the link", [] { return PrivateChatDriver::Active->status == "متصل"; });
    PrivateChatHost::OpenPeer(900'044);
    Expect("the conversation", [this] { return Find<PrivateChatWindow>()->canSend; });
    Send("یک");
    Expect("the sent message", [] { return PrivateChatDriver::Active->Session()->Snapshot().Messages.last().Id > 0; });
    Click("یک");
    Click("editMessage");
    Fill("messageInput", "دو");
    Service().judge = [](Realtime::RealtimeMessageType type) {
        return type == Realtime::MessageEditRequest::Type ? Fate::Cut : Fate::Answered;
    };
    Key(Qt::Key_Return);
    ExpectText("ویرایش‌شده");
    Service().judge = {};
    Fill("messageInput", "سه");
    Key(Qt::Key_Return);
    ExpectText("پیام تغییر کرده است");
    Key(Qt::Key_Return);
    Expect("the end of the edit", [this] { return !Find<PrivateChatWindow>()->isEditing; });
    EXPECT_TRUE(Shows("سه"));
}

TEST_F(PrivateChatWalk, AnEditEndsAlsoWhenTheWindowWasClosed) {
    LaunchToMainPage();
    Expect("the link", [] { return PrivateChatDriver::Active->status == "متصل"; });
    const auto open = [this] {
        PrivateChatHost::OpenPeer(900'044);
        Expect("the conversation", [this] { return Find<PrivateChatWindow>()->canSend; });
    };
    open();
    Send("خودم");
    Expect("the sent message", [] { return PrivateChatDriver::Active->Session()->Snapshot().Messages.last().Id > 0; });
    Click("خودم");
    Click("editMessage");
    Type("!");
    Find<PrivateChatWindow>()->SendInput();
    PrivateChatHost::Active->Close();
    Advance(1);
    open();
    ExpectText("خودم!");
    EXPECT_FALSE(Find<PrivateChatWindow>()->isEditing);
}

TEST_F(PrivateChatWalk, APressOpensItsOwnConversationAlsoWhenTheListMoves) {
    Local::MessageArchive& archive = Service().archive;
    archive.conversations.clear();
    const auto write = [&](int peer, const QString& text) {
        archive.Add(archive.Between(peer, ServerAccount().profile.ID), peer,
                    {.ClientMessageId = text, .Payload = text.toUtf8()});
        Await(PrivateChatDriver::Active->Session()->SynchronizeAsync());
        Frames(2);
    };
    LaunchToMainPage();
    Expect("the link", [] { return PrivateChatDriver::Active->status == "متصل"; });
    for (const int peer : {900'042, 900'043, 900'044})
        write(peer, QString::number(peer));
    Open();
    Press(centreOf(Reach("conversation900043")));
    write(900'042, "سلام");
    Release();
    const qint64 pressed = archive.Between(900'043, ServerAccount().profile.ID).id;
    Expect("the conversation", [&] { return Find<PrivateChatWindow>()->selected == pressed; });

    Click("chatList");
    Press(centreOf(Reach("conversation900042")));
    Local::MessageArchive::Conversation& removed = archive.Between(900'042, ServerAccount().profile.ID);
    removed.SideOf(ServerAccount().profile.ID).archivedThrough = removed.LastSequence();
    write(900'045, "سلام");
    Release();
    Await(PrivateChatDriver::Active->Session()->SynchronizeAsync());
    EXPECT_EQ(Find<PrivateChatWindow>()->selected, pressed) << "not the one that has come in its place";
}

TEST_F(PrivateChatWalk, ALateConversationTakesThePlayerNowhere) {
    const auto account = [this](const QString& username) {
        return servers->Accounts().Create(username, "secret-word", username).profile.ID;
    };
    const int reza = account("reza");
    const int mina = account("mina");
    const int stranger = account("stranger");
    const auto isConnected = [] { return PrivateChatDriver::Active->status == "متصل"; };
    LaunchToMainPage();
    Friend sara(*this, dataFolder.path());
    sara.Write("هستی؟");
    servers->Get<Local::SocialService>().Befriend(reza, int(sara.core.UserId));
    for (const int each : {reza, mina})
        servers->Get<Local::SocialService>().Befriend(each, ServerAccount().profile.ID);

    // She asks for the first conversation with Reza, and goes back before it is there.
    const qint64 open = sara.core.Snapshot().SelectedId;
    Task<> late = sara.core.OpenPeerAsync(reza);
    EXPECT_EQ(sara.core.Snapshot().SelectedId, 0);
    Await(sara.core.OpenConversationAsync(open));
    Await(std::move(late));
    EXPECT_EQ(sara.core.Snapshot().SelectedId, open);

    // The player's waits for the link.
    Expect("the link", isConnected);
    Open();
    const QString toSara = "conversation" + QString::number(sara.core.UserId);
    Reach(toSara);
    Expect("her message", [this] { return Service().archive.PendingOf(ServerAccount().profile.ID).isEmpty(); });
    Service().judge = [](Realtime::RealtimeMessageType) { return Fate::Cut; };
    Service().BreakLinks();
    ExpectText("ارتباط چت قطع است");
    PrivateChatHost::OpenPeer(reza);
    Tap(toSara);
    ExpectText("هستی؟");
    Type("الان می‌آیم");
    // Nobody else gets what is written for him meanwhile.
    PrivateChatHost::OpenPeer(reza);
    Type("سلام رضا");
    PrivateChatHost::OpenPeer(sara.core.UserId);
    ExpectText("هستی؟");
    Service().judge = {};
    Expect("the link", isConnected);
    Advance(1);
    EXPECT_TRUE(Shows("هستی؟"));
    EXPECT_EQ(textOf(Find<PrivateChatWindow>()->input), "الان می‌آیم");

    // Over the list, too, the player is told what is refused.
    Click("chatList");
    PrivateChatHost::OpenPeer(stranger);
    ExpectText("برای ارسال پیام، دوستی تأییدشده و نبود بلاک لازم است.");
    PrivateChatHost::OpenPeer(sara.core.UserId);
    ExpectText("هستی؟");

    // Whoever turns back to her before a new conversation has its turn stays there.
    Service().judge = [](Realtime::RealtimeMessageType type) {
        return type == Realtime::DirectSendRequest::Type ? Fate::Ignored : Fate::Answered;
    };
    Key(Qt::Key_Return);
    PrivateChatHost::OpenPeer(mina);
    Type("سلام مینا");
    PrivateChatHost::OpenPeer(sara.core.UserId);
    Expect("the end of the loading", [this] { return !Find<PrivateChatWindow>()->isLoading; });
    EXPECT_TRUE(Shows("هستی؟"));
    EXPECT_EQ(textOf(Find<PrivateChatWindow>()->input), "");
    Service().judge = {};

    // With no other conversation open, the refusal leads to the list.
    Click("closeChat");
    PrivateChatHost::OpenPeer(stranger);
    EXPECT_FALSE(Find<PrivateChatWindow>()->isListShown);
    Expect("the list", [this] { return Find<PrivateChatWindow>()->isListShown; });

    // What the service holds up stands in nobody's way, and the friend who was asked for last counts.
    Service().judge = [](Realtime::RealtimeMessageType type) {
        return type == Realtime::ConversationHistoryRequest::Type ? Fate::RateLimited : Fate::Answered;
    };
    PrivateChatHost::OpenPeer(sara.core.UserId);
    ExpectText("هستی؟");
    PrivateChatHost::OpenPeer(mina);
    PrivateChatHost::OpenPeer(reza);
    Expect("Reza", [this] { return Find<PrivateChatWindow>()->peerName == "reza"; });
}

TEST_F(PrivateChatWalk, AMessageThatGetsNoAnswerCanBeTakenBack) {
    LaunchToMainPage();
    PrivateChatHost::OpenPeer(900'044);
    Reach("messageInput");
    Expect("the conversation", [this] {
        const auto& window = *Find<PrivateChatWindow>();
        return window.canSend && !window.isLoading;
    });
    Service().judge = [](Realtime::RealtimeMessageType type) {
        return type == Realtime::DirectSendRequest::Type ? Fate::Ignored : Fate::Answered;
    };
    Send("پیام نخست");
    ExpectText("در صف ارسال");
    Send("پیام دوم");
    Click("پیام نخست");
    Click("deleteMessage");
    Expect("the first one gone", [this] { return !Shows("پیام نخست"); });
    Service().judge = {};
    Expect("the next one to leave", [this] { return !Shows("در صف ارسال"); });
    EXPECT_TRUE(Shows("پیام دوم"));
}

TEST_F(PrivateChatWalk, WhatIsBeingWrittenIsNeitherLostNorSentTwice) {
    // Presses Enter, and lets that request wait in vain.
    const auto sendInVain = [this](Realtime::RealtimeMessageType request, Fate fate = Fate::Ignored) {
        bool hasCome = false;
        Service().judge = [&](Realtime::RealtimeMessageType type) {
            hasCome |= type == request;
            return type == request ? fate : Fate::Answered;
        };
        Key(Qt::Key_Return);
        Expect("the request", [&] { return hasCome; });
        Service().judge = {};
    };
    LaunchToMainPage();
    const auto open = [this](int peer) {
        PrivateChatHost::OpenPeer(peer);
        Reach("messageInput");
        Expect("the conversation", [this] {
            const auto& window = *Find<PrivateChatWindow>();
            return window.canSend && !window.isLoading;
        });
    };
    open(900'044);
    const auto& window = *Find<PrivateChatWindow>();
    const auto written = [&] { return textOf(window.input); };

    Type("یک");
    sendInVain(Realtime::DirectSendRequest::Type);
    EXPECT_TRUE(Shows("در صف ارسال"));
    Type("دو");
    EXPECT_EQ(written(), "دو");
    Expect("the sent message", [&] { return !Shows("در صف ارسال"); });

    Click("یک");
    Click("editMessage");
    Fill("messageInput", "سه");
    Click("اگر برسم، حتماً.");
    EXPECT_EQ(written(), "سه");
    sendInVain(Realtime::MessageEditRequest::Type);
    Type("چهار");
    EXPECT_EQ(written(), "سه");
    // Only that conversation waits.
    PrivateChatHost::OpenPeer(900'043);
    Expect("the other one", [&] { return window.peerName != "مهسا تهرانی"; });
    EXPECT_TRUE(window.canSend);
    open(900'044);
    EXPECT_EQ(written(), "سه");
    Key(Qt::Key_Return);
    Expect("the end of the edit", [&] { return !window.isEditing; });
    EXPECT_TRUE(Shows("سه"));
    EXPECT_EQ(written(), "دو");

    PrivateChatHost::Active->Close();
    open(900'043);
    EXPECT_EQ(written(), "");
    open(900'044);
    EXPECT_EQ(written(), "دو");

    // The disk is full, and the window is closed before the answer is given up. The message has gone all the same.
    Realtime::Database disk(Setting<PrivateChatOptions>().DatabasePath(DataFolder(), ServerAccount().profile.ID), 5000);
    disk.Execute("CREATE TRIGGER Full BEFORE INSERT ON PendingOutgoingMessages BEGIN SELECT RAISE(ABORT, 'full'); END");
    sendInVain(Realtime::DirectSendRequest::Type, Fate::Unanswered);
    EXPECT_EQ(written(), "");
    PrivateChatHost::Active->Close();
    Advance(20, 0.1);
    open(900'044);
    Expect("the text", [&] { return written() == "دو"; });
    disk.Execute("DROP TRIGGER Full");
    const auto& messages = Service().archive.Between(900'044, ServerAccount().profile.ID).entries;
    const qsizetype count = messages.size();
    Key(Qt::Key_Return);
    Await(PrivateChatDriver::Active->Session()->FlushAsync());
    EXPECT_EQ(messages.size(), count);

    // What is refused tells so in no other conversation.
    Type("پنج");
    bool isRefused = false;
    Service().judge = [&](Realtime::RealtimeMessageType type) {
        if (type == Realtime::DirectSendRequest::Type && !std::exchange(isRefused, true))
            servers->Get<Local::SocialService>().EndFriendship(900'044, ServerAccount().profile.ID);
        return Fate::Answered;
    };
    Key(Qt::Key_Return);
    PrivateChatHost::OpenPeer(900'043);
    Expect("the refusal", [&] { return isRefused && window.peerName != "مهسا تهرانی"; });
    // Its turn comes after the message's.
    Await(PrivateChatDriver::Active->Session()->FlushAsync());
    EXPECT_EQ(window.failure, "");
    EXPECT_EQ(written(), "");
    PrivateChatHost::OpenPeer(900'044);
    ExpectText("ارسال نشد");
}

TEST_F(PrivateChatWalk, ANewMessageIsAnnouncedUntilThePlayerSwitchesThatOff) {
    LaunchToMainPage();
    Friend sara(*this, dataFolder.path());
    // What came before counts as old.
    Expect("the link", [] { return PrivateChatDriver::Active->status == "متصل"; });
    bool hasCome = false;
    QObject::connect(PrivateChatDriver::Active, &PrivateChatDriver::freshMessage, [&] { hasCome = true; });
    for (const bool isAnnounced : {true, false}) {
        hasCome = false;
        sara.Write("هستی؟");
        Expect("the message", [&] { return hasCome; });
        Advance(0.15, 0.05);
        EXPECT_EQ(FindShown("quickAccess")->scale() > 1, isAnnounced);
        Advance(2);
        EXPECT_EQ(Find<PrivateChatNotice>()->redness, 1);
        Dal::SetEnableMessageNotification(false);
    }
}

TEST_F(PrivateChatWalk, ALongMessageIsShownInParts) {
    Local::MessageArchive& archive = Service().archive;
    archive.conversations.clear();
    archive.Add(archive.Between(900'044, ServerAccount().profile.ID), 900'044,
                {.ClientMessageId = "1", .Payload = (QString("سلام ").repeated(400) + "پایان").toUtf8()});
    LaunchToMainPage();
    PrivateChatHost::OpenPeer(900'044);
    Reach("readOn");
    Look("chat-long");
    const auto& window = *Find<PrivateChatWindow>();
    EXPECT_EQ(window.messageCount, 1);
    Click("readOn");
    Frames(2);
    EXPECT_FALSE(window.messages->AtBottom()) << "the player reads on from there";
    window.messages->Bottom();
    Frames(2);
    Click("readOn");
    Frames(2);
    EXPECT_EQ(window.messageCount, 3);
    window.messages->Bottom();
    Frames(2);
    EXPECT_TRUE(Shows("پایان"));
    EXPECT_FALSE(FindShown("readOn"));
    Click("chatMenu");
    Frames(2);
    EXPECT_TRUE(window.messages->AtBottom()) << "above the picker";
}

TEST_F(PrivateChatWalk, AFriendWhoWritesOnAndOnTakesThePlaceFromNobodyWhoReadsFurtherUp) {
    Local::MessageArchive& archive = Service().archive;
    archive.conversations.clear();
    Local::MessageArchive::Conversation& talk = archive.Between(900'044, ServerAccount().profile.ID);
    const auto write = [&](int count) {
        for (int message = 0; message < count; ++message) {
            const QString number = QString::number(talk.LastSequence() + 1);
            archive.Add(talk, 900'044, {.ClientMessageId = number, .Payload = ("پیام " + number + ".").toUtf8()});
        }
        Await(PrivateChatDriver::Active->Session()->SynchronizeAsync());
        Frames(2);
    };
    LaunchToMainPage();
    Expect("the link", [] { return PrivateChatDriver::Active->status == "متصل"; });
    write(60);
    PrivateChatHost::OpenPeer(900'044);
    ExpectText("پیام 60.");
    const auto& window = *Find<PrivateChatWindow>();
    Expect("the conversation", [&] { return !window.isLoading; });
    window.messages->Top();
    Frames(2);
    write(250);
    EXPECT_TRUE(Shows("پیام 11."));
    EXPECT_EQ(window.messageCount, 300);

    // Only the newest stay with somebody who follows the friend. The others come as those before them.
    window.messages->Bottom();
    Frames(2);
    write(1);
    EXPECT_TRUE(Shows("پیام 311."));
    EXPECT_EQ(window.messageCount, 200);
    Expect("the reading mark", [&] { return talk.SideOf(ServerAccount().profile.ID).readThrough == 311; });
    window.messages->Top();
    Frames(2);
    EXPECT_TRUE(Shows("پیام 112."));
    Click("olderMessages");
    Expect("older messages", [&] { return window.messageCount == 250; });
    EXPECT_TRUE(Shows("پیام 112."));
}

TEST_F(PrivateChatWalk, AServiceThatCannotBeReachedIsTriedAfterEverLongerPauses) {
    QTcpServer service;
    ASSERT_TRUE(service.listen(QHostAddress::LocalHost));
    QList<double> attempts;
    QObject::connect(&service, &QTcpServer::newConnection, [&] {
        attempts.append(Time::Real());
        service.nextPendingConnection()->abort();
    });
    Json settings = SettingsFile();
    settings["privateChat"]["ServerUrl"] = QString("wss://127.0.0.1:%1/ws").arg(service.serverPort());
    UseDevice(settings);
    LaunchToMainPage();
    Expect("four attempts", [&] { return attempts.size() == 4; });
    for (int pause = 0; pause < 3; ++pause)
        EXPECT_GE(attempts[pause + 1] - attempts[pause], 2 << pause);
    EXPECT_EQ(LogLines().filter("/ws cannot be used").size(), 1) << "It is not told again with each.";
}

class ChatInGameWalk : public GameClient {};

TEST_F(ChatInGameWalk, AGameEndsThePrivateChatAndBackClosesTheAssistantAlone) {
    LaunchToMainPage();
    Tap("quickMatch");
    Tap("quickMatch0");
    PrivateChatHost::Active->Open();
    Reach("privateChat");
    Expect("a seat", [] { return Network().isJoined(); });
    driver.Use(*Games().Rooms().last());
    WatchUntil("the game", [] { return UiAccessRules::PrivateChatBlocked(); });
    EXPECT_FALSE(FindShown("privateChat"));
    PickRole();

    Tap("quickAccess");
    Advance(0.3);
    EXPECT_FALSE(FindShown("privateChatButton"));
    Click("assistant");
    Reach("assistantWindow");
    Look("assistant-game");
    Key(Qt::Key_Escape);
    EXPECT_FALSE(FindShown("assistantWindow"));
    EXPECT_FALSE(FindShown("yes")) << "nobody has asked to leave the game";
    EXPECT_TRUE(Network().isJoined());
}

} // namespace
} // namespace Dravelin::PrivateChat
