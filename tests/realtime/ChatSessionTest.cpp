#include "realtime/store/SqliteRealtimeLocalStore.h"
#include "realtime/sync/RealtimeChatSession.h"
#include "realtime/sync/RealtimePendingDeliverySync.h"
#include "tests/realtime/RealtimeTest.h"

#include <QCoreApplication>
#include <QDir>
#include <QFile>
#include <QRandomGenerator>

#include <csignal>
#include <spawn.h>
#include <sys/wait.h>

namespace Dravelin::Realtime {
namespace {

using testing::ElementsAre;
using Fate = Local::RealtimeService::Fate;

/// One user's device: it keeps what is pushed before it acknowledges it, and catches up after every connect.
class Device : public ScopeOwner {
public:
    Device(const RealtimeClientOptions& options, const QString& path, qint64 userId)
        : client(options), local({.DatabasePath = path, .UserId = userId, .SavePeerRead = SavePeerRead}) {
        m_turn.TrySet();
        QObject::connect(&client, &RealtimeClient::directMessageReceived,
                         [this](const DirectMessageReceived& message) { Forget(Receive(message)); });
        QObject::connect(&client, &RealtimeClient::postReconnectSyncRequired, [this] { Forget(CatchUp()); });
    }

    static void SavePeerRead(Database& database, const ReadReceiptReceived& receipt) {
        database.Execute("CREATE TABLE IF NOT EXISTS PeerRead (Sequence INTEGER)");
        database.Execute("INSERT INTO PeerRead VALUES (?)", receipt.UpToSequence);
    }

    Task<> CatchUp() {
        needsCatchUp = false;
        try {
            co_await InTurn([this] { return session.SyncAfterReconnectAsync({}, {}); });
        } catch (const RealtimeClientException&) {
            needsCatchUp = true;
        }
    }
    Task<> Receive(DirectMessageReceived message) {
        return InTurn([this, message]() -> Task<> {
            const Scope scope(this, {});
            co_await scope(local.SaveMessagesAsync({message}));
            store.ApplyDirectMessage(message);
            if (message.DeliveryId > 0 && client.IsReady())
                co_await scope(client.AcknowledgeDeliveryAsync(message.DeliveryId, message.MessageId, {}));
        });
    }
    Task<RealtimeSendResult> Write(qint64 conversation, const QString& text) {
        return InTurn([=, this] {
            return session.SendOrQueueMessageAsync(conversation, 0, QUuid::createUuid(), MessageContentType::Text,
                                                   text.toUtf8());
        });
    }
    Task<OfflineOutgoingRetryResult> Flush() {
        return InTurn([this] { return session.FlushPendingOutgoingAsync({}, {}); });
    }
    QStringList Shown(qint64 conversation) {
        QStringList texts;
        for (const RealtimeCachedMessage& message : store.GetOrCreateConversation(conversation).Messages())
            texts.append(message.IsDeleted() ? "-" : QString::fromUtf8(message.Payload));
        return texts;
    }

    RealtimeClient client;
    SqliteRealtimeLocalStore local;
    RealtimeConversationStore store;
    RealtimeChatSession session{client, store, &local};
    bool needsCatchUp = false;

private:
    /// One thing after the other, also what is pushed.
    template <class Body>
    auto InTurn(Body body) -> std::invoke_result_t<Body> {
        const Scope scope(this, {});
        const Completion<> isOver;
        const Completion<> before = std::exchange(m_turn, isOver);
        const auto pass = qScopeGuard([isOver] { isOver.TrySet(); });
        co_await before;
        scope.ThrowIfOver();
        if constexpr (std::is_same_v<std::invoke_result_t<Body>, Task<>>)
            co_await scope(body());
        else
            co_return co_await scope(body());
    }

    Completion<> m_turn;
};

class ChatSessionTest : public RealtimeTest {
public:
    std::unique_ptr<Device> Open(const QString& username) {
        auto device =
            std::make_unique<Device>(Options(), folder.filePath(username + ".db"), Account(username).profile.ID);
        Await(device->session.InitializeLocalStoreAsync({}));
        return device;
    }
    qint64 Begin(Device& device, const QString& peer) {
        return Await(device.session.OpenDirectConversationAsync(Account(peer).profile.ID, false, 0, {}))
            .Conversation.ConversationId;
    }
    bool IsQueueEmpty(Device& device) {
        const auto waiting = Await(device.local.LoadPendingOutgoingAsync({}, 100));
        return std::ranges::none_of(waiting, &LocalPendingOutgoingMessage::Retryable);
    }
    /// Its writer makes the first message of a conversation say "one".
    void EditFirst(const Local::MessageArchive::Conversation& talk) {
        Service().Ask(talk.sides[0].userId, MessageEditRequest{.ConversationId = talk.id,
                                                               .MessageId = talk.entries[0].message.MessageId,
                                                               .ExpectedVersion = 1,
                                                               .NewContentType = MessageContentType::Text,
                                                               .NewPayload = "one"});
    }
};

TEST_F(ChatSessionTest, WhatIsWrittenWithoutALinkArrivesInItsOrder) {
    auto ali = Open("ali");
    auto sara = Open("sara");
    Connect(ali->client, "ali");
    const qint64 talk = Begin(*ali, "sara");
    EXPECT_TRUE(Await(ali->Write(talk, "1")).IsAccepted());

    Service().judge = [](RealtimeMessageType type) {
        return type == DirectSendRequest::Type ? Fate::Cut : Fate::Answered;
    };
    EXPECT_EQ(Await(ali->Write(talk, "2")).QueueReason, "RealtimeClientException") << "it may have arrived";
    EXPECT_TRUE(Await(ali->Write(talk, "3")).IsQueued());
    ali.reset();

    // The next start, on the same files. The clock has been set back meanwhile.
    Time::Skip(-60);
    Service().judge = {};
    ali = Open("ali");
    Connect(ali->client, "ali");
    EXPECT_EQ(Await(ali->Write(talk, "4")).QueueReason, "earlier messages wait");
    const RealtimeSyncResult caughtUp = Await(ali->session.SyncAfterReconnectAsync({}, {}));
    EXPECT_EQ(caughtUp.OfflineOutgoingResult->AcceptedMessages.size(), 3);
    EXPECT_TRUE(IsQueueEmpty(*ali));

    Connect(sara->client, "sara");
    const RealtimeSyncResult first = Await(sara->session.SyncAfterReconnectAsync({}, {}));
    EXPECT_EQ(first.AckedDeliveryCount, 4);
    EXPECT_THAT(sara->Shown(talk), ElementsAre("1", "2", "3", "4"));
    EXPECT_EQ(sara->store.Find(talk)->UnreadCount(), 4);
    EXPECT_EQ(Await(sara->session.SyncAfterReconnectAsync({}, {})).PendingMessageCount, 0);
}

TEST_F(ChatSessionTest, ARefusalIsToldAndHoldsUpNothing) {
    const auto ali = Open("ali");
    Connect(ali->client, "ali");
    const qint64 talk = Begin(*ali, "sara");
    EXPECT_THROW(Await(ali->Write(talk, QString(70'000, 'x'))), RealtimeProtocolErrorException);
    EXPECT_THROW(Await(ali->Write(77, "to nobody")), RealtimeProtocolErrorException);
    EXPECT_TRUE(Await(ali->local.LoadPendingOutgoingAsync({}, 10)).isEmpty()) << "it is the writer's to try again";

    ali->client.Disconnect();
    EXPECT_TRUE(Await(ali->Write(talk, QString(70'000, 'x'))).IsQueued());
    EXPECT_EQ(Await(ali->Write(talk, "short")).QueueReason, "client is offline");
    Connect(ali->client, "ali");
    const OfflineOutgoingRetryResult flushed = Await(ali->session.FlushPendingOutgoingAsync({}, {}));
    EXPECT_EQ(flushed.Failures.size(), 1);
    EXPECT_EQ(flushed.Failures[0].ErrorCode, ErrorCodes::MessageTooLarge);
    EXPECT_THAT(ali->Shown(talk), ElementsAre("short"));
    EXPECT_EQ(Await(ali->local.LoadPendingOutgoingAsync(talk, 10)).size(), 1) << "the failed one stays to be seen";
}

TEST_F(ChatSessionTest, AMessageThatIsAlwaysPutOffLetsTheNextOnesPassAndStillArrives) {
    const auto ali = Open("ali");
    Connect(ali->client, "ali");
    const qint64 talk = Begin(*ali, "sara");
    ali->client.Disconnect();
    Await(ali->Write(talk, "1"));
    Await(ali->Write(talk, "2"));
    Connect(ali->client, "ali");
    Fate fate = Fate::RateLimited;
    Service().judge = [&](RealtimeMessageType) { return std::exchange(fate, Fate::Answered); };
    for (int flush = 0; flush < 10; ++flush) {
        EXPECT_TRUE(Await(ali->Flush()).Failures.value(0).Retryable) << flush;
        // Being asked too fast says nothing against the message.
        fate = flush < 4 ? Fate::RateLimited : Fate::Busy;
    }
    fate = Fate::Answered;
    Await(ali->Flush());
    EXPECT_THAT(ali->Shown(talk), ElementsAre("2", "1"));
}

/// The service's acceptance of some texts names no message.
class MuteClient : public RealtimeClient {
public:
    using RealtimeClient::RealtimeClient;

    Task<DirectSendAccepted> SendDirectMessageAsync(qint64 conversation, QUuid id, MessageContentType type,
                                                    QByteArray text, CancellationToken token) override {
        const auto answer = co_await RealtimeClient::SendDirectMessageAsync(conversation, id, type, text, token);
        co_return mute.contains(text) ? DirectSendAccepted() : answer;
    }

    QByteArrayList mute;
};

TEST_F(ChatSessionTest, AnAcceptanceThatNamesNoMessageIsNoneAndHoldsUpNoOther) {
    MuteClient client{Options()};
    SqliteRealtimeLocalStore local{{.DatabasePath = folder.filePath("ali.db"), .UserId = Account("ali").profile.ID}};
    RealtimeConversationStore store;
    RealtimeSyncCoordinator sync{client, store, &local};
    Await(sync.InitializeLocalStoreAsync({}));
    Connect(client, "ali");
    const qint64 talk = Await(client.EnsureDirectConversationAsync(Account("sara").profile.ID, {})).ConversationId;
    const auto waitingAfter = [&](int flushes) {
        while (flushes-- > 0)
            Await(sync.FlushPendingOutgoingAsync({}, {}));
        QByteArray texts;
        for (const LocalPendingOutgoingMessage& message : Await(local.LoadPendingOutgoingAsync({}, 10)))
            texts += message.Payload;
        return texts;
    };
    client.mute = {"1", "2"};
    const auto write = [&](const char* text) {
        return Await(sync.SendOrQueueMessageAsync(talk, 0, QUuid::createUuid(), MessageContentType::Text, text));
    };
    for (const char* text : {"1", "2", "3"})
        EXPECT_TRUE(write(text).IsQueued());
    EXPECT_EQ(waitingAfter(15), "12");
    EXPECT_TRUE(write("4").IsAccepted());
    client.mute = {"1"};
    EXPECT_EQ(waitingAfter(10), "1");
    client.mute = {};
    EXPECT_EQ(waitingAfter(1), "");
    EXPECT_EQ(Service().archive.conversations[0].entries.size(), 4);
}

TEST_F(ChatSessionTest, AnAcceptedMessageIsSentOnceAlsoWhenItCannotBeStored) {
    const auto ali = Open("ali");
    Connect(ali->client, "ali");
    const qint64 talk = Begin(*ali, "sara");
    ali->client.Disconnect();
    Await(ali->Write(talk, "1"));
    Connect(ali->client, "ali");
    Database(folder.filePath("ali.db"), 1000)
        .Execute("CREATE TRIGGER Full BEFORE INSERT ON Messages BEGIN SELECT RAISE(ABORT, 'full'); END");
    EXPECT_EQ(Await(ali->Flush()).AcceptedCount(), 1);
    EXPECT_TRUE(IsQueueEmpty(*ali));
    EXPECT_EQ(Await(ali->Write(talk, "2")).LocalPersistenceError, "DatabaseError");
}

TEST_F(ChatSessionTest, AMessageThatIsSentAgainKeepsItsText) {
    const auto ali = Open("ali");
    Connect(ali->client, "ali");
    const qint64 talk = Begin(*ali, "sara");
    const QUuid id = QUuid::createUuid();
    for (int attempt = 0; attempt < 2; ++attempt)
        Await(ali->session.SendOrQueueTextMessageAsync(talk, "1", id));
    EXPECT_THAT(ali->Shown(talk), ElementsAre("1"));
}

/// The service was restored from a copy, and counts from there once more.
TEST_F(ChatSessionTest, AMessageTakesThePlaceOfTheOneThatClashesWithIt) {
    const auto ali = Open("ali");
    const auto message = [](qint64 conversation, qint64 id, qint64 sequence, const QByteArray& text) {
        return DirectMessageReceived{
            .ConversationId = conversation, .MessageId = id, .ConversationSequence = sequence, .Payload = text};
    };
    const auto receive = [&](const QList<DirectMessageReceived>& messages) {
        Await(ali->local.SaveMessagesAsync(messages));
        for (const DirectMessageReceived& each : messages)
            ali->store.ApplyDirectMessage(each);
    };
    receive({message(1, 10, 1, "a"), message(1, 11, 2, "b"), message(1, 12, 3, "c"), message(2, 13, 1, "d")});
    receive({message(1, 20, 2, "another id"), message(1, 10, 3, "another place"), message(1, 13, 4, "another's id")});
    QStringList stored;
    for (const DirectMessageReceived& each : Await(ali->local.LoadHistoryAsync(1, {}, 10)).Messages)
        stored.append(QString::fromUtf8(each.Payload));
    EXPECT_THAT(stored, ElementsAre("another id", "another place", "another's id"));
    EXPECT_EQ(stored, ali->Shown(1));
    EXPECT_TRUE(Await(ali->local.LoadHistoryAsync(2, {}, 10)).Messages.isEmpty());

    // In memory are 20, 10 and 13, from the second place on.
    ali->store.ReplaceHistoryAfterStaleCursor(
        {.ConversationId = 1, .Messages = {message(1, 10, 2, "moved"), message(1, 13, 3, "too")}}, 0);
    EXPECT_THAT(ali->Shown(1), ElementsAre("moved", "too"));
}

TEST_F(ChatSessionTest, APageForWhichNoSizeIsGivenHasTheUsualOne) {
    SqliteRealtimeLocalStore local{{.DatabasePath = folder.filePath("ali.db"), .DefaultHistoryLimit = 2}};
    Await(local.InitializeAsync());
    for (const qint64 number : {1, 2, 3})
        Await(local.SaveMessagesAsync({{.ConversationId = 1, .MessageId = number, .ConversationSequence = number}}));
    for (const int limit : {0, -1}) {
        const ConversationHistoryResult page = Await(local.LoadHistoryAsync(1, {}, limit));
        EXPECT_EQ(page.Messages.size(), 2);
        EXPECT_TRUE(page.HasMore);
    }
}

TEST_F(ChatSessionTest, AStoreIsJournalledAsItsOptionsSayUnlessThatIsUnsafe) {
    for (const auto& [option, expected] : {std::pair("delete", "delete"), {"off", "wal"}, {"WAL; VACUUM", "wal"}}) {
        const QString path = folder.filePath(option);
        SqliteRealtimeLocalStore local{{.DatabasePath = path, .JournalMode = option}};
        Await(local.InitializeAsync());
        Database file(path, 1000);
        QString mode;
        Query row(file, "PRAGMA journal_mode");
        ASSERT_TRUE(row.Next());
        row.Read(mode);
        EXPECT_EQ(mode, expected);
    }
}

TEST_F(ChatSessionTest, AnArchivingHidesAConversationWithoutNewerMessages) {
    const auto ali = Open("ali");
    Await(ali->local.SaveMessagesAsync({{.ConversationId = 1, .MessageId = 1, .ConversationSequence = 25}}));
    const auto archive = [&](qint64 changeId, qint64 through) {
        const ConversationStateChangesResult page{
            .Changes = {{.StateChangeId = changeId,
                         .ChangeType = RealtimeMessageType::ConversationArchivedReceived,
                         .ConversationId = 1,
                         .ArchivedThroughSequence = through}}};
        return Await(ali->local.ApplyConversationStateChangesAsync(page)).ArchivedConversationIds;
    };
    EXPECT_TRUE(archive(1, 24).isEmpty());
    EXPECT_EQ(Await(ali->local.LoadConversationsAsync(10)).size(), 1);
    EXPECT_THAT(archive(2, 25), ElementsAre(1));
    EXPECT_TRUE(Await(ali->local.LoadConversationsAsync(10)).isEmpty());
}

TEST_F(ChatSessionTest, ADamagedFileIsReplacedAndGivesBackWhatWasNotSent) {
    const QString path = folder.filePath("ali.db");
    {
        const auto ali = Open("ali");
        // Each fills a page of the file.
        for (const char letter : {'a', 'b', 'c'})
            Await(ali->Write(1, QString(3000, letter)));
    }
    const auto breakPageOf = [&](const QByteArray& content) {
        Database(path, 1000).Execute("PRAGMA wal_checkpoint(TRUNCATE)");
        constexpr qint64 page = 4096;
        QFile file(path);
        EXPECT_TRUE(file.open(QFile::ReadWrite));
        EXPECT_TRUE(file.seek(file.readAll().indexOf(content) / page * page));
        file.write(QByteArray(page, 'z'));
    };
    const auto unsent = [&] {
        QByteArray letters;
        for (const LocalPendingOutgoingMessage& message : Await(Open("ali")->local.LoadPendingOutgoingAsync({}, 10)))
            letters += message.Payload.first(1);
        return letters;
    };
    breakPageOf(QByteArray(3000, 'b'));
    // As on a full disk, no new file can be made at first.
    ASSERT_TRUE(QDir().mkdir(path + ".new"));
    EXPECT_THROW(unsent(), DatabaseError);
    ASSERT_TRUE(QDir().rmdir(path + ".new"));
    EXPECT_EQ(unsent(), "ac");
    breakPageOf("SQLite format");
    EXPECT_EQ(unsent(), "");
}

TEST_F(ChatSessionTest, CatchesUpOnEditsDeletionsAndWhatThePeerHasRead) {
    const auto ali = Open("ali");
    const auto sara = Open("sara");
    Connect(ali->client, "ali");
    const qint64 talk = Begin(*ali, "sara");
    for (const char* text : {"1", "2", "3"})
        Await(ali->Write(talk, text));
    Connect(sara->client, "sara");
    Await(sara->session.SyncAfterReconnectAsync({}, {}));

    sara->client.Disconnect();
    const QList<RealtimeCachedMessage> sent = ali->store.Find(talk)->Messages();
    Await(ali->client.EditMessageAsync(talk, sent[0].MessageId, 1, MessageContentType::Text, "one", {}));
    Await(ali->client.DeleteMessageAsync(talk, sent[1].MessageId, 1, {}));
    EXPECT_THROW(Await(ali->client.EditMessageAsync(talk, sent[0].MessageId, 1, MessageContentType::Text, "x", {})),
                 RealtimeProtocolErrorException)
        << "it was edited meanwhile";
    ali->client.Disconnect();
    Connect(sara->client, "sara");
    Await(sara->session.SyncAfterReconnectAsync({}, {}));
    EXPECT_THAT(sara->Shown(talk), ElementsAre("one", "-", "3"));
    Await(sara->client.ReadUpToAsync(talk, 3, {}));

    // A log that no longer reaches back costs a new look at the history, and nothing else.
    Service().judge = [&](RealtimeMessageType type) {
        return type == ConversationChangesRequest::Type ? Fate::CursorStale : Fate::Answered;
    };
    Await(sara->session.SyncAfterReconnectAsync({}, {}));
    EXPECT_THAT(sara->Shown(talk), ElementsAre("one", "-", "3"));
    Service().judge = {};
    Connect(ali->client, "ali");
    const RealtimeSyncResult caughtUp = Await(ali->session.SyncAfterReconnectAsync({}, {}));
    ASSERT_EQ(caughtUp.ConversationResults.size(), 1);
    EXPECT_EQ(caughtUp.ConversationResults[0].LastAppliedChangeId, 3);
    EXPECT_THAT(Await(ali->local.LoadHistoryAsync(talk, {}, 10)).Messages,
                ElementsAre(testing::Field(&DirectMessageReceived::Payload, "one"),
                            testing::Field(&DirectMessageReceived::Payload, ""),
                            testing::Field(&DirectMessageReceived::Payload, "3")));
    Database file(folder.filePath("ali.db"), 1000);
    qint64 peerHasRead = 0;
    if (Query row(file, "SELECT MAX(Sequence) FROM PeerRead"); row.Next())
        row.Read(peerHasRead);
    EXPECT_EQ(peerHasRead, 3);
}

TEST_F(ChatSessionTest, AChangeThatCannotBeStoredIsAskedForAgain) {
    const auto ali = Open("ali");
    const auto sara = Open("sara");
    Connect(ali->client, "ali");
    const qint64 talk = Begin(*ali, "sara");
    const qint64 message = Await(ali->Write(talk, "1")).AcceptedMessage->MessageId;
    Connect(sara->client, "sara");
    Await(sara->session.SyncAfterReconnectAsync({}, {}));
    Await(ali->client.EditMessageAsync(talk, message, 1, MessageContentType::Text, "one", {}));

    Database file(folder.filePath("sara.db"), 1000);
    file.Execute("CREATE TRIGGER Full BEFORE UPDATE ON Conversations BEGIN SELECT RAISE(ABORT, 'full'); END");
    EXPECT_THROW(Await(sara->session.SyncConversationChangesAsync(talk, {})), DatabaseError);
    file.Execute("DROP TRIGGER Full");
    Await(sara->session.SyncConversationChangesAsync(talk, {}));
    EXPECT_THAT(Await(sara->local.LoadHistoryAsync(talk, {}, 10)).Messages,
                ElementsAre(testing::Field(&DirectMessageReceived::Payload, "one")));
}

TEST_F(ChatSessionTest, APermissionThatCannotBeStoredIsStoredLater) {
    const auto ali = Open("ali");
    Connect(ali->client, "ali");
    const qint64 talk = Begin(*ali, "sara");
    Database file(folder.filePath("ali.db"), 1000);
    file.Execute("CREATE TRIGGER Full BEFORE UPDATE ON Conversations BEGIN SELECT RAISE(ABORT, 'full'); END");
    Await(ali->session.ApplyConversationPermissionsChangedAsync(
        {.ChangeType = RealtimeMessageType::ConversationPermissionsChangedReceived,
         .ConversationId = talk,
         .CanRead = true,
         .PermissionRevision = 9},
        {}));
    EXPECT_TRUE(ali->session.LastPermissionPersistenceError);
    file.Execute("DROP TRIGGER Full");
    Await(ali->session.RetryPermissionPersistenceAsync({}));
    EXPECT_FALSE(ali->session.LastPermissionPersistenceError);
    EXPECT_FALSE(Await(ali->local.LoadConversationsAsync(1)).value(0).CanSend);
}

/// Sees which conversations are asked about, and how many at a time. None is answered before a fourth is asked about,
/// so a busy machine counts them, too. The service refuses some.
class FollowingClient : public RealtimeClient {
public:
    using RealtimeClient::RealtimeClient;

    Task<ConversationChangesResult> GetConversationChangesAsync(qint64 conversation, qint64 after, int limit,
                                                                CancellationToken token) override {
        asked.append(conversation);
        most = std::max(most, ++waiting);
        const auto end = qScopeGuard([this] { --waiting; });
        if (waiting == 4)
            fourth.TrySet();
        co_await fourth;
        const auto answer = co_await RealtimeClient::GetConversationChangesAsync(conversation, after, limit, token);
        if (refused.contains(conversation))
            throw RealtimeProtocolErrorException({.Code = refused[conversation]});
        co_return answer;
    }

    QList<qint64> asked;
    int waiting = 0;
    int most = 0;
    Completion<> fourth;
    QMap<qint64, QString> refused;
};

TEST_F(ChatSessionTest, FollowsFourConversationsAtATimeAndLetsNoneHoldUpTheOthers) {
    const qint64 user = Account("ali").profile.ID;
    FollowingClient client{Options()};
    SqliteRealtimeLocalStore local{{.DatabasePath = folder.filePath("ali.db"), .UserId = user}};
    RealtimeConversationStore store;
    RealtimeSyncCoordinator sync{client, store, &local};
    Await(sync.InitializeLocalStoreAsync({}));
    Local::MessageArchive& archive = Service().archive;
    for (qint64 peer = 501; peer <= 510; ++peer)
        archive.Add(archive.Between(peer, user), peer, {.ClientMessageId = "1", .Payload = "1"});
    Connect(client, "ali");
    Await(sync.SyncAfterReconnectAsync({}, {}));
    for (const auto& talk : std::as_const(archive.conversations))
        EditFirst(talk);

    // All four are asked too fast, and then some once more.
    QMap<RealtimeMessageType, int> requests;
    Service().judge = [&](RealtimeMessageType type) {
        return type != PingMessage::Type && ++requests[type] <= 6 ? Fate::RateLimited : Fate::Answered;
    };
    client.asked.clear();
    client.refused = {{3, ErrorCodes::InternalError}, {5, ErrorCodes::ConversationNotFound}};
    const RealtimeSyncResult caughtUp = Await(sync.SyncAfterReconnectAsync({8}, {}));
    EXPECT_EQ(client.most, 4);
    EXPECT_EQ(client.asked.first(), 8) << "it is the one that is open";
    EXPECT_EQ(caughtUp.ConversationResults.size(), 8);
    for (qint64 talk = 1; talk <= 10; ++talk) {
        const auto messages = store.Find(talk)->Messages();
        EXPECT_EQ(messages.isEmpty() ? "" : messages[0].Payload, talk == 3 ? "1" : talk == 5 ? "" : "one") << talk;
    }
}

/// Something happens after the service has read a history, and before that is here.
class SlowClient : public RealtimeClient {
public:
    using RealtimeClient::RealtimeClient;

    Task<ConversationHistoryResult> GetConversationHistoryAsync(qint64 conversation, std::optional<qint64> before,
                                                                int limit, CancellationToken token) override {
        const auto answer = co_await RealtimeClient::GetConversationHistoryAsync(conversation, before, limit, token);
        meanwhile();
        co_return answer;
    }

    std::function<void()> meanwhile;
};

TEST_F(ChatSessionTest, AnOlderHistoryUndoesNoDeletion) {
    const qint64 user = Account("ali").profile.ID;
    SlowClient client{Options()};
    SqliteRealtimeLocalStore local{{.DatabasePath = folder.filePath("ali.db"), .UserId = user}};
    RealtimeConversationStore store;
    RealtimeSyncCoordinator sync{client, store, &local};
    Await(sync.InitializeLocalStoreAsync({}));
    Local::MessageArchive& archive = Service().archive;
    auto& entry = *archive.Add(archive.Between(501, user), 501, {.ClientMessageId = "1", .Payload = "1"}).first;
    entry.isDelivered = true;
    EditFirst(archive.Between(501, user));
    client.meanwhile = [&] {
        Service().Ask(
            501, MessageDeleteRequest{.ConversationId = 1, .MessageId = entry.message.MessageId, .ExpectedVersion = 2});
    };
    Connect(client, "ali");
    Await(sync.SyncAfterReconnectAsync({}, {}));
    EXPECT_TRUE(store.Find(1)->Messages().value(0, RealtimeCachedMessage({})).IsDeleted());
    EXPECT_TRUE(Await(local.LoadHistoryAsync(1, {}, 1)).Messages.value(0).DeletedAtUnixMs);
}

TEST_F(ChatSessionTest, OnlyAMessageThatIsNotHereAsksForTheHistory) {
    RealtimeConversationStore store;
    store.ApplyDirectMessage({.ConversationId = 1, .MessageId = 1, .ConversationSequence = 1, .Version = 3});
    const auto replay = [&](qint64 changeId, qint64 messageId) {
        return store.ApplyConversationChanges(
            {.ConversationId = 1,
             .Changes = {{.ChangeId = changeId,
                          .ChangeType = RealtimeMessageType::MessageEditedReceived,
                          .MessageEdited = MessageEditedReceived{
                              .ConversationId = 1, .MessageId = messageId, .ConversationSequence = 1, .Version = 2}}}});
    };
    EXPECT_FALSE(replay(1, 1).RequiresHistoryReload) << "the edit was heard when it was made";
    EXPECT_TRUE(replay(2, 2).RequiresHistoryReload);
}

TEST_F(ChatSessionTest, SendsWhatItIsAskedToAsItsOwnKind) {
    const auto ali = Open("ali");
    const QString token = servers->Accounts().IssueToken(Account("ali"));
    Await(ali->session.ConnectAndSyncAsync(Service().Address(), token, "ali", {}, {}));
    const qint64 talk = Begin(*ali, "sara");
    Await(ali->session.SendOrQueueTextMessageAsync(talk, "سلام", QUuid::createUuid()));
    Await(ali->client.SendStickerAsync(talk, {.AssetId = "sticker/1/wave", .PackId = "1"}, QUuid::createUuid(), {}));
    Await(ali->client.SendEmojiAsync(talk, {.AssetId = "emoji/1"}, QUuid::createUuid(), {}));
    const auto sent = Await(ali->client.GetConversationHistoryAsync(talk, {}, 10, {})).Messages;
    ASSERT_EQ(sent.size(), 3);
    EXPECT_EQ(QString::fromUtf8(sent[0].Payload), "سلام");
    EXPECT_EQ(sent[1].ContentType, MessageContentType::Sticker);
    EXPECT_EQ(DeserializePayload<AssetReferencePayload>(sent[1].Payload).AssetId, "sticker/1/wave");
    EXPECT_EQ(sent[2].ContentType, MessageContentType::Emoji);
}

TEST_F(ChatSessionTest, MemoryIsClearedOrKeptAsTheLinkEnds) {
    const auto ali = Open("ali");
    const qint64 sara = Account("sara").profile.ID;
    Connect(ali->client, "ali");
    EXPECT_EQ(Await(ali->session.ConnectAsync({}, {}, {}, {})).UserId, Account("ali").profile.ID) << "there is a link";
    const qint64 talk = Begin(*ali, "sara");
    Await(ali->Write(talk, "1"));
    EXPECT_TRUE(Await(ali->session.DisconnectAsync(true, false, 0, {})).CachedConversations.isEmpty());
    EXPECT_FALSE(ali->store.Find(talk));

    Await(ali->session.SendOrQueueDirectTextMessageAsync(talk, sara, "2", QUuid::createUuid()));
    Await(ali->session.QueueOutgoingMessageAsync(talk, sara, QUuid::createUuid(), MessageContentType::Text, "3", 0));
    Connect(ali->client, "ali");
    Await(ali->session.FlushQueueAsync({}, {}));
    const auto opened = Await(ali->session.OpenDirectConversationAsync(sara, true, 10, {}));
    EXPECT_EQ(opened.History->Messages.size(), 3);
    EXPECT_THAT(Await(ali->session.DisconnectAsync(false, true, 10, {})).CachedConversations,
                ElementsAre(testing::Field(&ConversationSummary::PeerUserId, sara)));
    EXPECT_THAT(ali->Shown(talk), ElementsAre("1", "2", "3"));
}

TEST_F(ChatSessionTest, TheNewerNameAndRightsCountWhetherInMemoryOrOnDisk) {
    const auto ali = Open("ali");
    const auto summary = [](int revision) {
        return ConversationSummary{.ConversationId = 1,
                                   .CanSend = revision % 2 == 0,
                                   .CanRead = true,
                                   .PermissionRevision = revision,
                                   .DisplayName = QString::number(revision),
                                   .DisplayNameRevision = revision};
    };
    for (const auto& [inMemory, onDisk] : {std::pair(2, 1), {3, 4}}) {
        ConversationSummary known = summary(inMemory);
        ali->store.ApplyConversationSummary(known);
        Await(ali->local.SaveConversationSummariesAsync({summary(onDisk)}));
        const ConversationSummary loaded = Await(ali->session.LoadCachedConversationsAsync(1, {})).value(0);
        EXPECT_EQ(loaded.DisplayName, QString::number(std::max(inMemory, onDisk)));
        EXPECT_EQ(ali->store.Find(1)->DisplayName, loaded.DisplayName);
        EXPECT_TRUE(loaded.CanSend);
        EXPECT_TRUE(ali->store.Find(1)->CanSend);
    }
}

/// Both write while links are cut, answers are lost and the service is busy: in the end both show the same.
TEST_F(ChatSessionTest, NothingIsLostDoubledOrOutOfOrder) {
    for (const quint32 seed : {1u, 2u, 3u}) {
        SCOPED_TRACE(seed);
        QRandomGenerator random(seed);
        const QString names[] = {QString("ali%1").arg(seed), QString("sara%1").arg(seed)};
        std::unique_ptr<Device> devices[] = {Open(names[0]), Open(names[1])};
        Connect(devices[0]->client, names[0]);
        const qint64 talk = Begin(*devices[0], names[1]);
        Service().judge = [&](RealtimeMessageType) {
            constexpr Fate fates[] = {Fate::Unanswered, Fate::Cut, Fate::Ignored, Fate::RateLimited, Fate::Busy};
            return random.bounded(6) == 0 ? fates[random.bounded(5)] : Fate::Answered;
        };
        QStringList written[2];
        for (int step = 0; step < 45; ++step) {
            const int who = random.bounded(2);
            Device& device = *devices[who];
            if (device.client.State() == RealtimeConnectionState::Disconnected && random.bounded(3) == 0) {
                try {
                    Connect(device.client, names[who]);
                    Await(device.CatchUp());
                } catch (const RealtimeClientException&) {
                    // The next step tries again.
                }
            }
            const QString text = QString("%1-%2").arg(who).arg(written[who].size());
            try {
                Await(device.Write(talk, text));
                written[who].append(text);
            } catch (const RealtimeProtocolErrorException&) {
                // The writer sees it fail.
            }
            if (random.bounded(12) == 0)
                Service().BreakLinks();
            Advance(random.bounded(3), 0.1);
        }

        Service().judge = {};
        // A link may still end for what was ignored before.
        const auto settle = [&](Device& device, const QString& name) {
            try {
                EXPECT_TRUE(RunUntil([&] {
                    return device.client.IsReady() || device.client.State() == RealtimeConnectionState::Disconnected;
                }));
                if (!device.client.IsReady())
                    Connect(device.client, name);
                while (!IsQueueEmpty(device))
                    Await(device.Flush());
                Await(device.CatchUp());
                return !device.needsCatchUp;
            } catch (const RealtimeClientException&) {
                return false;
            }
        };
        for (const int who : {0, 1, 0})
            while (!settle(*devices[who], names[who]))
                Frames();
        const QStringList shown = devices[0]->Shown(talk);
        EXPECT_EQ(shown, devices[1]->Shown(talk));
        EXPECT_EQ(shown.filter("0-"), written[0]);
        EXPECT_EQ(shown.filter("1-"), written[1]);
    }
}

TEST_F(ChatSessionTest, ARestartOfTheServiceLosesNothing) {
    auto ali = Open("ali");
    auto sara = Open("sara");
    Connect(ali->client, "ali");
    const qint64 talk = Begin(*ali, "sara");
    Connect(sara->client, "sara");
    EXPECT_TRUE(Await(ali->Write(talk, "1")).IsAccepted());
    servers.reset();
    ASSERT_TRUE(RunUntil([&] { return !ali->client.IsReady(); }));
    EXPECT_TRUE(Await(ali->Write(talk, "2")).IsQueued());

    servers = std::make_unique<Servers>(folder.filePath("servers"));
    ASSERT_TRUE(RunUntil([&] { return sara->Shown(talk).size() == 2; }));
    EXPECT_THAT(sara->Shown(talk), ElementsAre("1", "2"));
}

TEST_F(ChatSessionTest, AnAttemptThatFailsAfterAnotherWasAcceptedRevivesNothing) {
    auto ali = Open("ali");
    const QString id = QUuid::createUuid().toString(QUuid::WithoutBraces);
    Await(ali->local.QueueOutgoingAsync({.ClientMessageId = id, .ConversationId = 1, .Payload = "text"}));
    Await(ali->local.MarkPendingOutgoingAcceptedAsync(
        id, {.ConversationId = 1, .MessageId = 1, .ConversationSequence = 1, .Payload = "text", .Version = 1}));
    Await(ali->local.MarkPendingOutgoingFailedAsync(id, "TIMEOUT", true, 0));
    EXPECT_FALSE(Await(ali->local.HasWaitingOutgoingAsync()));
}

/// A client in a process of its own, which this program is, too, when it gets one of these.
struct ClientProcess {
    static constexpr auto Variable = "DRAVELIN_TEST_CHAT_CLIENT";

    QString address;
    QString pin;
    QString token;
    QString store;
    qint64 userId = 0;
    qint64 conversation = 0;
    QStringList texts;
    RECORD(address, pin, token, store, userId, conversation, texts)

    /// Writes the texts, and ends once nothing waits any more.
    void Run(TestLoop& loop) const {
        // The service answers when it can, so no limit may run out.
        const auto finish = [&loop](auto task) {
            const auto outcome = Share(std::move(task));
            if (!loop.WaitFor([&] { return outcome.IsDone(); }))
                throw std::runtime_error("The service does not answer.");
            return outcome.Result();
        };
        Device device({.CertificateHandler = std::make_shared<PinnedCertificateHandler>("realtime", QStringList{pin})},
                      store, userId);
        finish(device.session.InitializeLocalStoreAsync({}));
        finish(device.client.ConnectAsync(address, token, "ali", {}));
        for (const QString& text : texts)
            finish(device.Write(conversation, text));
        while (finish(device.local.HasWaitingOutgoingAsync()))
            finish(device.session.FlushPendingOutgoingAsync({}, {}));
    }
};

TEST_F(ChatSessionTest, AClientThatIsKilledInMidSendLosesAndDoublesNothing) {
    if (const QByteArray given = qgetenv(ClientProcess::Variable); !given.isEmpty())
        return FromJson<ClientProcess>(Json::parse(given)).Run(*this);

    auto ali = Open("ali");
    Connect(ali->client, "ali");
    const qint64 talk = Begin(*ali, "sara");
    ali.reset();

    pid_t process = 0;
    int sendings = 0;
    Service().judge = [&](RealtimeMessageType type) {
        if (type != DirectSendRequest::Type || (++sendings != 3 && sendings != 6))
            return Fate::Answered;
        kill(process, SIGKILL);
        return sendings == 3 ? Fate::Unanswered : Fate::Ignored;
    };
    const auto statusOf = [&](const QStringList& texts) {
        const ClientProcess client{Service().Address(),
                                   servers->Pin(),
                                   servers->Accounts().IssueToken(Account("ali")),
                                   folder.filePath("ali.db"),
                                   Account("ali").profile.ID,
                                   talk,
                                   texts};
        qputenv(ClientProcess::Variable, QByteArray::fromStdString(ToJson(client).dump()));
        const auto unset = qScopeGuard([] { qunsetenv(ClientProcess::Variable); });
        QByteArray program = QFile::encodeName(QCoreApplication::applicationFilePath());
        QByteArray test =
            QByteArray("--gtest_filter=*.") + testing::UnitTest::GetInstance()->current_test_info()->name();
        char brief[] = "--gtest_brief=1";
        char* arguments[] = {program.data(), test.data(), brief, nullptr};
        // The thread sanitizer does not bear how QProcess starts one.
        EXPECT_EQ(posix_spawn(&process, program, nullptr, nullptr, arguments, environ), 0);
        int status = -1;
        EXPECT_TRUE(WaitFor([&] { return waitpid(process, &status, WNOHANG) == process; }));
        return status;
    };
    EXPECT_EQ(statusOf({"1", "2", "3"}), SIGKILL) << "before it heard that the third was accepted";
    EXPECT_EQ(statusOf({"4", "5", "6"}), SIGKILL) << "before the fifth was accepted";
    EXPECT_EQ(statusOf({"7"}), 0);

    const auto sara = Open("sara");
    Connect(sara->client, "sara");
    Await(sara->session.SyncAfterReconnectAsync({}, {}));
    EXPECT_THAT(sara->Shown(talk), ElementsAre("1", "2", "3", "4", "5", "6", "7"));
    ali = Open("ali");
    Await(ali->session.LoadCachedHistoryAsync(talk, {}, 10, {}));
    EXPECT_EQ(ali->Shown(talk), sara->Shown(talk));
}

TEST(ConversationStateTest, TheUnreadCountOutlivesTheRightToRead) {
    RealtimeConversationState talk(7);
    talk.ApplyUnread(5, 1);
    talk.CanRead = false;
    EXPECT_EQ(talk.UnreadCount(), 0);
    EXPECT_EQ(talk.CaptureUnreadSnapshot(), std::pair(std::optional<qint64>(5), qint64(1)));
}

TEST_F(ChatSessionTest, AStoreOfAnotherOwnerIsLeftAsItIs) {
    auto ali = Open("ali");
    ali.reset();
    Device thief(Options(), folder.filePath("ali.db"), 999);
    EXPECT_THROW(Await(thief.session.InitializeLocalStoreAsync({})), DatabaseError);
    EXPECT_THROW(Await(thief.local.LoadConversationsAsync(10)), DatabaseError);
    EXPECT_TRUE(Open("ali"));
}

} // namespace
} // namespace Dravelin::Realtime
