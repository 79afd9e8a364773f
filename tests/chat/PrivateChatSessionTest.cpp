#include "chat/privatechat/session/ChatSessionCore.h"
#include "tests/realtime/RealtimeTest.h"

#include <QRandomGenerator>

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
    Archive("4").MessageId = 0;
    Archive("5");
    // Some service may not even let go of one.
    int acknowledged = 0;
    Service().judge = [&](Realtime::RealtimeMessageType type) {
        return type == Realtime::DeliveryAckRequest::Type && ++acknowledged == 2 ? Fate::Busy : Fate::Answered;
    };
    Await(sara.SynchronizeAsync());
    EXPECT_EQ(sara.Snapshot().Conversations.value(0).Unread, 6);
    EXPECT_EQ(Service().archive.PendingOf(sara.UserId).size(), 2) << "what has no id cannot be acknowledged";
}

TEST_F(PrivateChatSessionTest, ManyDeliveriesWithoutAnIdDoNotEndTheCatchUp) {
    for (int message = 0; message <= 200; ++message)
        Archive("lost").MessageId = 0;
    EXPECT_NO_THROW(Await(sara.SynchronizeAsync()));
}

TEST_F(PrivateChatSessionTest, ALinkInAnothersNameEndsTheSession) {
    Session other(*this, "ali");
    Await(other.InitializeAsync());
    EXPECT_THROW(Connect(other, "sara"), OperationCancelled);
    EXPECT_TRUE(other.IsStopped());
}

TEST_F(PrivateChatSessionTest, NothingButTextsLeaves) {
    ChatPolicyClient client(Options());
    RealtimeTest::Connect(client, "ali");
    EXPECT_THROW(Await(client.SendStickerAsync(talk, {}, QUuid::createUuid(), {})),
                 Realtime::RealtimeProtocolErrorException);
    EXPECT_TRUE(Service().archive.conversations[talk - 1].entries.isEmpty());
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

TEST_F(PrivateChatSessionTest, AMessageThatHasArrivedShowsSoBeforeItIsReadAndLater) {
    const auto hasArrived = [](const ChatSessionCore& session) {
        const ChatMessageView message = session.Snapshot().Messages.value(0);
        return message.Delivered && !message.Read;
    };
    Write("1");
    EXPECT_TRUE(WaitFor([&] { return hasArrived(ali); }));
    Session later(*this, "ali");
    Await(later.InitializeAsync());
    Await(later.OpenConversationAsync(talk));
    EXPECT_TRUE(hasArrived(later));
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

TEST_F(PrivateChatSessionTest, AMessageThatIsTakenBackShowsAgainWhenOnlyItsAnswerWasLost) {
    Service().judge = [](Realtime::RealtimeMessageType type) {
        return type == Realtime::DirectSendRequest::Type ? Fate::Unanswered : Fate::Answered;
    };
    const QUuid id = QUuid::createUuid();
    Await(ali.SendAsync(talk, "1", id));
    EXPECT_TRUE(ali.Snapshot().Messages.value(0).Queued);
    Await(ali.DiscardAsync(talk, id));
    EXPECT_EQ(ali.Shown(), QStringList());
    EXPECT_EQ(ali.catchUpsAsked, 1);
    Await(ali.SynchronizeAsync());
    const ChatMessageView shown = ali.Snapshot().Messages.value(0);
    Await(ali.DeleteAsync(talk, shown.Id, shown.Version));
    EXPECT_TRUE(Service().archive.conversations[talk - 1].entries.value(0).message.DeletedAtUnixMs.has_value());
}

TEST_F(PrivateChatSessionTest, AnEditShowsAlsoWhenItsAnswerWasLost) {
    Write("1");
    const ChatMessageView sent = ali.Snapshot().Messages.value(0);
    Service().judge = [](Realtime::RealtimeMessageType type) {
        return type == Realtime::MessageEditRequest::Type ? Fate::Unanswered : Fate::Answered;
    };
    EXPECT_THROW(Await(ali.EditAsync(talk, sent.Id, sent.Version, "2")), Realtime::RealtimeTimeoutException);
    EXPECT_EQ(ali.catchUpsAsked, 1);
    Await(ali.SynchronizeAsync());
    EXPECT_EQ(ali.Shown(), QStringList("2"));
}

TEST_F(PrivateChatSessionTest, OfSeveralNewConversationsTheLastOneOpens) {
    const qint64 reza = Account("reza").profile.ID;
    const qint64 mina = Account("mina").profile.ID;
    Task<> removal = ali.ArchiveAsync(talk);
    Task<> first = ali.OpenPeerAsync(reza);
    Task<> last = ali.OpenPeerAsync(mina);
    Await(std::move(removal));
    Await(std::move(first));
    Await(std::move(last));
    ASSERT_TRUE(ali.Snapshot().Selected());
    EXPECT_EQ(ali.Snapshot().Selected()->PeerId, mina);
}

TEST_F(PrivateChatSessionTest, AFirstMessageIsToldOfAlsoWhenTheListIsRefused) {
    int told = 0;
    int failures = 0;
    QObject::connect(&sara, &ChatSessionCore::newIncoming, [&] { ++told; });
    QObject::connect(&sara, &ChatSessionCore::failed, [&] { ++failures; });
    Service().judge = [](Realtime::RealtimeMessageType type) {
        return type == Realtime::ConversationListRequest::Type ? Fate::RateLimited : Fate::Answered;
    };
    Write("1");
    ASSERT_TRUE(WaitFor([&] { return failures > 0; }));
    EXPECT_EQ(told, 1);
}

TEST_F(PrivateChatSessionTest, AConversationThatWasRemovedDoesNotComeBackWithWhatHadFailedThere) {
    Service().judge = [](Realtime::RealtimeMessageType type) {
        return type == Realtime::DirectSendRequest::Type ? Fate::Busy : Fate::Answered;
    };
    Write("1");
    for (int flush = 0; flush < 4; ++flush)
        Await(ali.FlushAsync());
    // The user has gone on before its turn comes.
    Await(ali.OpenPeerAsync(Account("reza").profile.ID));
    Await(ali.ArchiveAsync(talk));
    Service().judge = {};
    Await(ali.SynchronizeAsync());
    EXPECT_EQ(ali.Snapshot().Conversations.size(), 1);
    EXPECT_TRUE(Service().archive.conversations[talk - 1].entries.isEmpty());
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

TEST_F(PrivateChatSessionTest, AConversationThatWasReadFurtherUpOpensAgainWithItsNewestPage) {
    ArchiveElsewhere(1, 300);
    Await(ali.OpenPeerAsync(Account("reza").profile.ID));
    const qint64 other = ali.Snapshot().SelectedId;
    Await(ali.OpenConversationAsync(talk));
    const QStringList newest = ali.Shown();
    ali.SetKeepsAll(true);
    for (const bool hasLink : {true, false}) {
        while (ali.Snapshot().HasOlder)
            Await(ali.OlderAsync());
        EXPECT_EQ(ali.Shown(), Texts(1, 300));
        if (!hasLink) {
            Service().BreakLinks();
            ASSERT_TRUE(WaitFor([&] { return !ali.Client().IsReady(); }));
            ali.StopWaitingForLink();
        }

        Await(ali.OpenConversationAsync(other));
        QSet<QStringList> shown;
        const auto watching = QObject::connect(&ali, &ChatSessionCore::changed, [&] { shown.insert(ali.Shown()); });
        Await(ali.OpenConversationAsync(talk));
        QObject::disconnect(watching);
        EXPECT_EQ(shown, QSet({newest})) << hasLink;
    }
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

TEST_F(PrivateChatSessionTest, TheChatIsOfUseBeforeTheChangesOfEachConversationAreThere) {
    Session reza(*this, "reza");
    Await(reza.InitializeAsync());
    Await(ali.OpenPeerAsync(reza.UserId));
    talk = ali.Snapshot().SelectedId;
    Write("1");
    Await(reza.ConnectAsync(Service().Address(), "reza", servers->Accounts().IssueToken(Account("reza"))));
    for (const Fate fate : {Fate::RateLimited, Fate::Ignored}) {
        bool isAsked = false;
        Service().judge = [&](Realtime::RealtimeMessageType type) {
            const bool isHeldUp = type == Realtime::ConversationChangesRequest::Type;
            isAsked |= isHeldUp;
            return isHeldUp ? fate : Fate::Answered;
        };
        const auto catchUp = Share(reza.SynchronizeAsync());
        ASSERT_TRUE(WaitFor([&] { return isAsked; }));
        EXPECT_EQ(reza.Snapshot().Conversations.size(), 1);
        Await(reza.OpenConversationAsync(talk));
        const QStringList shown = reza.Shown();
        EXPECT_EQ(shown.value(0), "1");
        Await(reza.SendAsync(talk, "2", QUuid::createUuid()));
        EXPECT_FALSE(reza.HasWaiting());
        EXPECT_FALSE(catchUp.IsDone());
        Service().judge = {};
        ASSERT_TRUE(RunUntil([&] { return catchUp.IsDone(); }));
        EXPECT_EQ(reza.Shown(), shown + QStringList{"2"});
    }
}

TEST_F(PrivateChatSessionTest, TheUserMaySignOutAtAnyPointOfACatchUp) {
    Local::MessageArchive& archive = Service().archive;
    for (qint64 peer = 501; peer <= 505; ++peer)
        archive.Add(archive.Between(peer, Account("reza").profile.ID), peer, {.ClientMessageId = "1", .Payload = "1"});
    const QString token = servers->Accounts().IssueToken(Account("reza"));
    bool isOver = false;
    for (int last = 1; !isOver; ++last) {
        auto session = std::make_unique<Session>(*this, "reza");
        Await(session->InitializeAsync());
        Await(session->ConnectAsync(Service().Address(), "reza", token));
        int requests = 0;
        Service().judge = [&](Realtime::RealtimeMessageType) {
            if (++requests == last)
                session.reset();
            // Some wait to ask again.
            return requests % 3 == 0 ? Fate::RateLimited : Fate::Answered;
        };
        const auto catchUp = Share(session->SynchronizeAsync());
        ASSERT_TRUE(RunUntil([&] { return catchUp.IsDone(); }));
        Service().judge = {};
        isOver = session != nullptr;
        if (isOver)
            EXPECT_EQ(session->Snapshot().Conversations.size(), 5);
        else
            EXPECT_THROW(catchUp.Result(), OperationCancelled) << last;
    }
}

TEST_F(PrivateChatSessionTest, WhatIsOpenIsCompletedFirstAndClosedOnceItIsRemovedElsewhere) {
    ArchiveElsewhere(1, 1);
    Await(sara.SynchronizeAsync());
    Await(sara.OpenConversationAsync(talk));
    ArchiveElsewhere(2, 3);
    bool isLimited = true;
    Service().judge = [&](Realtime::RealtimeMessageType type) {
        const bool isHistory = type == Realtime::ConversationHistoryRequest::Type;
        return type == Realtime::ConversationChangesRequest::Type || (isHistory && std::exchange(isLimited, false))
                   ? Fate::RateLimited
                   : Fate::Answered;
    };
    auto catchUp = Share(sara.SynchronizeAsync());
    EXPECT_TRUE(RunUntil([&] { return sara.Shown() == Texts(1, 3); }));
    EXPECT_FALSE(catchUp.IsDone());
    Service().judge = {};
    ASSERT_TRUE(RunUntil([&] { return catchUp.IsDone(); }));

    Service().BreakLinks();
    ASSERT_TRUE(WaitFor([&] { return !sara.Client().IsReady(); }));
    Service().Ask(sara.UserId, Realtime::ConversationArchiveRequest{talk});
    ASSERT_TRUE(RunUntil([&] { return sara.Client().IsReady(); }));
    bool isBlank = false;
    QObject::connect(&sara, &ChatSessionCore::changed,
                     [&] { isBlank |= sara.Snapshot().SelectedId > 0 && !sara.Snapshot().Selected(); });
    Await(sara.SynchronizeAsync());
    EXPECT_FALSE(isBlank);
    EXPECT_EQ(sara.Snapshot().SelectedId, 0);
}

TEST_F(PrivateChatSessionTest, AFriendWhoIsAskedForStaysOpenWhateverIsToldOfAnEarlierRemoval) {
    ArchiveElsewhere(1, 1);
    Await(sara.SynchronizeAsync());
    Service().BreakLinks();
    ASSERT_TRUE(WaitFor([&] { return !sara.Client().IsReady(); }));
    Service().Ask(sara.UserId, Realtime::ConversationArchiveRequest{talk});
    Await(sara.OpenPeerAsync(ali.UserId));
    ASSERT_TRUE(RunUntil([&] { return sara.Client().IsReady(); }));
    Await(sara.SynchronizeAsync());
    const ChatConversationView* open = sara.Snapshot().Selected();
    EXPECT_TRUE(open && open->CanSend);
}

TEST_F(PrivateChatSessionTest, WhoWritesWhileTheListIsHeldUpStaysListed) {
    constexpr int count = 101;
    Local::MessageArchive& archive = Service().archive;
    for (qint64 peer = 501; peer < 501 + count; ++peer)
        archive.Add(archive.Between(peer, sara.UserId), peer, {.ClientMessageId = "1", .Payload = "1"});
    Await(sara.SynchronizeAsync());
    ASSERT_EQ(sara.Snapshot().Conversations.size(), count);
    const qint64 last = sara.Snapshot().Conversations.last().Id;
    int pages = 0;
    Service().judge = [&](Realtime::RealtimeMessageType type) {
        const bool isHeldUp = type == Realtime::ConversationListRequest::Type && ++pages == 2;
        return isHeldUp ? Fate::RateLimited : Fate::Answered;
    };
    const auto catchUp = Share(sara.SynchronizeAsync());
    ASSERT_TRUE(WaitFor([&] { return pages == 2; }));
    Service().Ask(archive.conversations[last - 1].PeerOf(sara.UserId).userId,
                  Realtime::DirectSendRequest{.ConversationId = last, .ClientMessageId = "2", .Payload = "2"});
    qsizetype fewest = count;
    QObject::connect(&sara, &ChatSessionCore::changed,
                     [&] { fewest = std::min(fewest, sara.Snapshot().Conversations.size()); });
    ASSERT_TRUE(RunUntil([&] { return catchUp.IsDone(); }));
    EXPECT_EQ(fewest, count);
    EXPECT_EQ(sara.Snapshot().Conversations.first().Id, last);
}

TEST_F(PrivateChatSessionTest, WhatIsOpenedBeforeItsChangesAreThereIsNotFollowedAnew) {
    ali.CloseSelection();
    const auto& message = Archive("1");
    for (int version = 1; version <= 101; ++version)
        Service().Ask(ali.UserId, Realtime::MessageEditRequest{.ConversationId = talk,
                                                               .MessageId = message.MessageId,
                                                               .ExpectedVersion = version,
                                                               .NewContentType = Realtime::MessageContentType::Text,
                                                               .NewPayload = "one"});
    Await(sara.SynchronizeAsync());
    Session again(*this, "sara");
    Await(again.InitializeAsync());
    Await(again.ConnectAsync(Service().Address(), "sara", servers->Accounts().IssueToken(Account("sara"))));
    int pages = 0;
    Service().judge = [&](Realtime::RealtimeMessageType type) {
        pages += type == Realtime::ConversationChangesRequest::Type;
        return Fate::Answered;
    };
    Await(again.OpenConversationAsync(talk));
    Await(again.SynchronizeAsync());
    EXPECT_EQ(pages, 1);
}

/// As the driver does: there is always a link, and a catch-up when one is due.
class Keeper {
public:
    Keeper(PrivateChatSessionTest& test, ChatSessionCore& session, const QString& name)
        : m_test(test), m_session(session), m_name(name) {
        QObject::connect(&session, &ChatSessionCore::syncNeeded, [this] { m_isDue = true; });
        QObject::connect(&session, &ChatSessionCore::failed, [this] { m_isDue = true; });
        m_running.TrySet();
    }

    /// Whether all is well.
    bool Look() {
        if (!m_running.IsDone())
            return false;
        try {
            m_running.Result();
        } catch (const std::exception&) {
            m_isDue = true;
        }
        if (m_session.Client().State() == Realtime::RealtimeConnectionState::Disconnected) {
            m_isDue = true;
            m_running = Share(m_session.ConnectAsync(m_test.Service().Address(), m_name,
                                                     m_test.servers->Accounts().IssueToken(m_test.Account(m_name))));
        } else if (m_session.Client().IsReady() && std::exchange(m_isDue, false)) {
            m_running = Share(m_session.SynchronizeAsync());
        } else if (m_session.Client().IsReady() && m_session.HasWaiting()) {
            m_running = Share(m_session.FlushAsync());
        } else {
            return m_session.Client().IsReady();
        }
        return false;
    }

private:
    PrivateChatSessionTest& m_test;
    ChatSessionCore& m_session;
    const QString m_name;
    Completion<> m_running;
    bool m_isDue = true;
};

TEST_F(PrivateChatSessionTest, NothingIsLostDoubledOrOutOfOrderWhateverHappensDuringACatchUp) {
    Local::MessageArchive& archive = Service().archive;
    for (qint64 peer = 501; peer <= 512; ++peer)
        archive.Add(archive.Between(peer, sara.UserId), peer, {.ClientMessageId = "1", .Payload = "1"});
    Keeper keepers[] = {{*this, ali, "ali"}, {*this, sara, "sara"}};
    Session* const sessions[] = {&ali, &sara};
    const auto look = [&] {
        const bool isWell = keepers[0].Look();
        return keepers[1].Look() && isWell;
    };
    Await(sara.OpenPeerAsync(ali.UserId));
    QStringList written[2];
    QList<Completion<>> sent;
    // What one has sent may still be on its way to the other.
    const auto hasNewest = [&](Session* session) {
        const QStringList shown = session->Shown();
        return session->Snapshot().SelectedId != talk ||
               (shown.contains(written[0].last()) && shown.contains(written[1].last()));
    };
    for (const quint32 seed : {1u, 2u}) {
        SCOPED_TRACE(seed);
        QRandomGenerator random(seed);
        Service().judge = [&](Realtime::RealtimeMessageType) {
            constexpr Fate fates[] = {Fate::Unanswered, Fate::Cut, Fate::Ignored, Fate::RateLimited, Fate::RateLimited};
            return random.bounded(12) == 0 ? fates[random.bounded(5)] : Fate::Answered;
        };
        for (int step = 0; step < 60; ++step) {
            const int who = random.bounded(2);
            written[who].append(QString("%1-%2").arg(who).arg(written[who].size()));
            sent.append(Share(sessions[who]->SendAsync(talk, written[who].last(), QUuid::createUuid())));
            if (random.bounded(4) == 0)
                Forget(sara.OpenConversationAsync(random.bounded(2) ? talk : talk + 1 + random.bounded(12)));
            if (random.bounded(4) == 0 && !sara.Snapshot().Messages.isEmpty())
                Forget(sara.MarkReadAsync(sara.Snapshot().SelectedId, sara.Snapshot().Messages.last().Sequence));
            if (const int other = random.bounded(24); other < 12)
                Service().Ask(501 + other, Realtime::DirectSendRequest{
                                               .ConversationId = archive.Between(501 + other, sara.UserId).id,
                                               .ClientMessageId = QUuid::createUuid().toString(),
                                               .Payload = "2"});
            if (random.bounded(12) == 0)
                Service().BreakLinks();
            look();
            const double next = Time::Real() + 0.2 * random.bounded(4);
            ASSERT_TRUE(RunUntil([&] { return Time::Real() >= next; }));
        }
        Service().judge = {};
        ASSERT_TRUE(RunUntil(
            [&] {
                return look() && std::ranges::all_of(sent, &Completion<>::IsDone) &&
                       std::ranges::all_of(sessions, hasNewest);
            },
            300));
        for (Session* session : sessions) {
            const QStringList shown = session->Snapshot().SelectedId == talk ? session->Shown() : QStringList();
            Await(session->OpenConversationAsync(talk));
            while (session->Snapshot().HasOlder)
                Await(session->OlderAsync());
            EXPECT_EQ(shown, session->Shown().last(shown.size())) << "what is open has no gap";
            EXPECT_EQ(session->Shown().filter("0-"), written[0]);
            EXPECT_EQ(session->Shown().filter("1-"), written[1]);
        }
        EXPECT_EQ(ali.Shown(), sara.Shown());
        const auto& rows = sara.Snapshot().Conversations;
        const auto listed = archive.ListOf(sara.UserId);
        ASSERT_EQ(rows.size(), listed.size());
        for (qsizetype row = 0; row < rows.size(); ++row) {
            EXPECT_EQ(rows[row].Id, listed[row]->id);
            EXPECT_EQ(rows[row].Unread, listed[row]->UnreadOf(listed[row]->SideOf(sara.UserId)));
        }
    }
}

} // namespace
} // namespace Dravelin::PrivateChat
