#include "chat/privatechat/session/ChatSessionCore.h"
#include "tests/realtime/RealtimeTest.h"

namespace Dravelin::PrivateChat {
namespace {

using Fate = Local::RealtimeService::Fate;

/// Two friends' sessions, without their screens. What is put into the archive is never pushed.
class PrivateChatSessionTest : public Realtime::RealtimeTest {
public:
    struct Session : ChatSessionCore {
        Session(PrivateChatSessionTest& test, const QString& name)
            : ChatSessionCore(test.Account(name).profile.ID, test.Options(), test.folder.filePath(name + ".db")) {
            connect(this, &ChatSessionCore::syncNeeded, [this] { ++catchUpsAsked; });
        }
        QStringList Shown() const {
            QStringList texts;
            for (const ChatMessageView& message : Snapshot().Messages)
                texts.append(message.Body);
            return texts;
        }

        int catchUpsAsked = 0;
    };

    void Connect(Session& session, const QString& name) {
        Await(session.ConnectAsync(Service().Address(), name, servers->Accounts().IssueToken(Account(name))));
        Await(session.SynchronizeAsync());
    }
    void SetUp() override {
        for (Session* session : {&ali, &sara})
            Await(session->InitializeAsync());
        Connect(ali, "ali");
        Connect(sara, "sara");
        Await(ali.OpenPeerAsync(sara.UserId));
        talk = ali.Snapshot().SelectedId;
    }
    void Write(const QString& text) { Await(ali.SendAsync(talk, text, QUuid::createUuid())); }
    Local::MessageArchive::Message& Archive(const QByteArray& text) {
        Local::MessageArchive& archive = Service().archive;
        return archive
            .Add(archive.conversations[talk - 1], ali.UserId,
                 {.ClientMessageId = QUuid::createUuid().toString(), .Payload = text})
            .first->message;
    }

    /// What another of the recipient's devices has received. Each text is its number.
    void ArchiveElsewhere(int first, int last) {
        for (int message = first; message <= last; ++message) {
            Archive(QByteArray::number(message));
            Service().archive.conversations[talk - 1].entries.last().isDelivered = true;
        }
    }
    static QStringList Texts(int first, int last) {
        QStringList texts;
        for (int message = first; message <= last; ++message)
            texts.append(QString::number(message));
        return texts;
    }

    Session ali{*this, "ali"};
    Session sara{*this, "sara"};
    qint64 talk = 0;
};

TEST_F(PrivateChatSessionTest, ADeliveryThatBreaksTheRulesHoldsUpNoOther) {
    Archive("1");
    Archive(QByteArray(70'000, 'x'));
    Archive("2").SenderUserId = 0;
    Archive("3").DeliveryId = 0;
    Archive("4");
    // Some service may not even let go of one.
    int acknowledged = 0;
    Service().judge = [&](Realtime::RealtimeMessageType type) {
        return type == Realtime::DeliveryAckRequest::Type && ++acknowledged == 2 ? Fate::Busy : Fate::Answered;
    };
    Await(sara.SynchronizeAsync());
    EXPECT_EQ(sara.Snapshot().Conversations.value(0).Unread, 5);
    EXPECT_EQ(Service().archive.PendingOf(sara.UserId).size(), 1) << "what has no delivery cannot be acknowledged";
}

TEST_F(PrivateChatSessionTest, ALinkInAnothersNameEndsTheSession) {
    Session other(*this, "ali");
    Await(other.InitializeAsync());
    EXPECT_THROW(Connect(other, "sara"), OperationCancelled);
    EXPECT_TRUE(other.IsStopped());
}

TEST_F(PrivateChatSessionTest, EachMessageShowsOnceWhileTheyLeave) {
    int sent = 0;
    Service().judge = [&](Realtime::RealtimeMessageType type) {
        return type == Realtime::DirectSendRequest::Type && ++sent == 2 ? Fate::Ignored : Fate::Answered;
    };
    const auto write = [&](const QString& text) { Forget(ali.SendAsync(talk, text, QUuid::createUuid())); };
    write("1");
    write("2");
    ASSERT_TRUE(WaitFor([&] { return sent == 2; }));
    write("3");
    EXPECT_EQ(ali.Shown(), QStringList({"1", "2", "3"}));
}

TEST_F(PrivateChatSessionTest, MessagesThatWaitForTheirTurnShareOne) {
    const qint64 before = ali.Snapshot().Revision;
    for (qint64 sequence = 1; sequence <= 50; ++sequence)
        emit const_cast<Realtime::RealtimeClient&>(ali.Client())
            .directMessageReceived({.ConversationId = talk,
                                    .MessageId = sequence,
                                    .ConversationSequence = sequence,
                                    .SenderUserId = ali.UserId,
                                    .RecipientUserId = sara.UserId});
    ASSERT_TRUE(WaitFor([&] { return ali.Shown().size() == 50; }));
    // The first finds nobody before it.
    EXPECT_EQ(ali.Snapshot().Revision, before + 2);
}

TEST_F(PrivateChatSessionTest, ATextIsReadOnceHoweverManyFollow) {
    Write("1");
    const ChatSnapshot before = ali.Snapshot();
    Write("2");
    EXPECT_EQ(ali.Snapshot().Messages[0].Body.constData(), before.Messages[0].Body.constData());
}

TEST_F(PrivateChatSessionTest, WhatIsWrittenNextUsesUpNoAttemptOfAMessageThatWasRefused) {
    int attempts = 0;
    Service().judge = [&](Realtime::RealtimeMessageType type) {
        return type == Realtime::DirectSendRequest::Type && ++attempts ? Fate::Busy : Fate::Answered;
    };
    const QStringList texts{"1", "2", "3", "4", "5", "6"};
    for (const QString& text : texts)
        Write(text);
    EXPECT_EQ(attempts, 1);
    Service().judge = {};
    Await(ali.FlushAsync());
    EXPECT_EQ(ali.Shown(), texts);
    EXPECT_FALSE(ali.HasWaiting());
}

TEST_F(PrivateChatSessionTest, AMessageThatWasPutOffTooOftenShowsAsFailedAndCanBeDeletedWhereverItIs) {
    Service().judge = [](Realtime::RealtimeMessageType type) {
        return type == Realtime::DirectSendRequest::Type ? Fate::Busy : Fate::Answered;
    };
    const QUuid id = QUuid::createUuid();
    Await(ali.SendAsync(talk, "1", id));
    EXPECT_TRUE(ali.Snapshot().Messages.value(0).Queued);
    for (int flush = 0; flush < 4; ++flush)
        Await(ali.FlushAsync());
    EXPECT_TRUE(ali.Snapshot().Messages.value(0).Failed);
    EXPECT_TRUE(ali.HasWaiting());

    // It goes while the player deletes it and closes the chat.
    Task<> deletion;
    Service().judge = [&](Realtime::RealtimeMessageType type) {
        if (type == Realtime::DirectSendRequest::Type) {
            deletion = ali.DiscardAsync(talk, id);
            ali.CloseSelection();
        }
        return Fate::Answered;
    };
    Await(ali.SynchronizeAsync());
    Await(std::move(deletion));
    EXPECT_TRUE(Service().archive.conversations[talk - 1].entries.value(0).message.DeletedAtUnixMs.has_value());
    EXPECT_FALSE(ali.HasWaiting());
}

TEST_F(PrivateChatSessionTest, ALongOutageOfTheServiceChangesNoOrder) {
    Service().judge = [](Realtime::RealtimeMessageType type) {
        return type == Realtime::DirectSendRequest::Type ? Fate::Busy : Fate::Answered;
    };
    for (const char* text : {"1", "2", "3"})
        Write(text);
    for (int flush = 0; flush < 6; ++flush)
        Await(ali.FlushAsync());
    Service().judge = {};
    Await(ali.FlushAsync());
    EXPECT_EQ(ali.Shown(), QStringList({"1", "2", "3"}));
}

TEST_F(PrivateChatSessionTest, NothingBehindAGapIsReadBeforeACatchUpHasClosedIt) {
    Write("1");
    ASSERT_TRUE(WaitFor([&] { return !sara.Snapshot().Conversations.isEmpty(); }));
    Await(sara.OpenConversationAsync(talk));
    Archive("2");
    for (const char* text : {"3", "4"})
        Write(text);
    ASSERT_TRUE(WaitFor([&] { return sara.Shown().size() == 3; }));
    const auto hasRead = [&] { return Service().archive.conversations[talk - 1].SideOf(sara.UserId).readThrough; };
    Await(sara.MarkReadAsync(talk, 4));
    EXPECT_EQ(hasRead(), 1);
    EXPECT_EQ(sara.catchUpsAsked, 1);

    Await(sara.SynchronizeAsync());
    EXPECT_EQ(sara.Shown(), QStringList({"1", "2", "3", "4"}));
    Await(sara.MarkReadAsync(talk, 4));
    EXPECT_EQ(hasRead(), 4);

    // What the service no longer has is waited for once.
    Archive("5").ConversationSequence = 0;
    Write("6");
    ASSERT_TRUE(WaitFor([&] { return sara.catchUpsAsked == 2; }));
    Await(sara.SynchronizeAsync());
    Write("7");
    ASSERT_TRUE(WaitFor([&] { return sara.Shown().size() == 6; }));
    Await(sara.MarkReadAsync(talk, 7));
    EXPECT_EQ(hasRead(), 7);
    EXPECT_EQ(sara.catchUpsAsked, 2);
}

TEST_F(PrivateChatSessionTest, WhatIsStoredWithAGapIsCompletedByTheLink) {
    Archive("1");
    // Written on another device.
    for (const char* text : {"2", "3"}) {
        auto& message = Archive(text);
        std::swap(message.SenderUserId, message.RecipientUserId);
    }
    for (int message = 4; message <= 52; ++message)
        Archive(QByteArray::number(message));
    Await(sara.SynchronizeAsync());
    Service().judge = [](Realtime::RealtimeMessageType type) {
        return type == Realtime::ConversationHistoryRequest::Type ? Fate::Busy : Fate::Answered;
    };
    EXPECT_ANY_THROW(Await(sara.OpenConversationAsync(talk)));
    EXPECT_EQ(sara.Shown().first(2), QStringList({"1", "4"}));
    Service().judge = {};
    Await(sara.SynchronizeAsync());
    Await(sara.OlderAsync());
    EXPECT_EQ(sara.Shown().first(4), QStringList({"1", "2", "3", "4"}));
}

TEST_F(PrivateChatSessionTest, AnOlderMessageThatIsOfferedAgainLeavesNoGap) {
    ArchiveElsewhere(1, 60);
    Await(sara.SynchronizeAsync());
    Await(sara.OpenConversationAsync(talk));
    Service().archive.conversations[talk - 1].entries[0].isDelivered = false;
    Await(sara.SynchronizeAsync());
    EXPECT_EQ(sara.Shown(), Texts(11, 60));
    Await(sara.OlderAsync());
    EXPECT_EQ(sara.Shown(), Texts(1, 60));
}

TEST_F(PrivateChatSessionTest, WhatArrivesElsewhereDuringACatchUpLeavesNoGap) {
    ArchiveElsewhere(1, 1);
    Await(sara.SynchronizeAsync());
    Await(sara.OpenConversationAsync(talk));
    Service().judge = [&](Realtime::RealtimeMessageType type) {
        if (type == Realtime::ConversationHistoryRequest::Type)
            ArchiveElsewhere(2, 61);
        return Fate::Answered;
    };
    Await(sara.SynchronizeAsync());
    EXPECT_EQ(sara.Shown(), Texts(12, 61));
}

TEST_F(PrivateChatSessionTest, AGapThatIsLoadedWithoutALinkIsClosedByTheNextOne) {
    Archive("1");
    ArchiveElsewhere(2, 3);
    for (int message = 4; message <= 62; ++message)
        Archive(QByteArray::number(message));
    Await(sara.SynchronizeAsync());
    Service().BreakLinks();
    ASSERT_TRUE(WaitFor([&] { return !sara.Client().IsReady(); }));
    sara.StopWaitingForLink();
    Await(sara.OpenConversationAsync(talk));
    Await(sara.OlderAsync());
    EXPECT_EQ(sara.Shown().first(2), QStringList({"1", "4"}));
    Connect(sara, "sara");
    EXPECT_EQ(sara.Shown(), Texts(13, 62));
}

TEST_F(PrivateChatSessionTest, AChangeToAnOlderMessageWaitsUntilThatIsLoaded) {
    ali.CloseSelection();
    for (int message = 1; message <= 160; ++message)
        Archive(QByteArray::number(message));
    Await(sara.SynchronizeAsync());
    Await(sara.OpenConversationAsync(talk));
    for (const int loaded : {100, 150}) {
        Await(sara.OlderAsync());
        ASSERT_EQ(sara.Shown().size(), loaded);
    }
    int histories = 0;
    Service().judge = [&](Realtime::RealtimeMessageType type) {
        histories += type == Realtime::ConversationHistoryRequest::Type;
        return Fate::Answered;
    };
    const auto& entries = Service().archive.conversations[talk - 1].entries;
    Service().Ask(ali.UserId, Realtime::MessageEditRequest{.ConversationId = talk,
                                                           .MessageId = entries[0].message.MessageId,
                                                           .ExpectedVersion = 1,
                                                           .NewContentType = Realtime::MessageContentType::Text,
                                                           .NewPayload = "one"});
    Service().Ask(ali.UserId, Realtime::MessageDeleteRequest{.ConversationId = talk,
                                                             .MessageId = entries[1].message.MessageId,
                                                             .ExpectedVersion = 1});
    Write("161");
    ASSERT_TRUE(WaitFor([&] { return sara.Shown().last() == "161"; }));
    EXPECT_EQ(histories, 0);
    // Now the log of changes tells of both once more.
    Await(sara.SynchronizeAsync());
    EXPECT_EQ(sara.Shown().size(), 151);
    Await(sara.OlderAsync());
    EXPECT_EQ(sara.Shown().first(3), QStringList({"one", "این پیام حذف شده است.", "3"}));
}

} // namespace
} // namespace Dravelin::PrivateChat
