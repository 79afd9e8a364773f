// A stored conversation of 100,000 messages opens without a link in at most 1.5 times what one of 100 takes. To catch
// up on 2,000 waiting messages takes at most twice what the same requests over a bare socket and the same rows take.
// One more message in an open conversation of 3,000, or of 600 long ones, costs the main thread at most 5 ms.
// Where an answer takes 100 ms, 200 conversations are listed within 1.5 s of the sign-in, on a new device and after a
// lost link, and one that is opened at once shows its messages within another 0.5 s.

#include "chat/privatechat/PrivateChatDriver.h"
#include "chat/privatechat/PrivateChatHost.h"
#include "chat/privatechat/PrivateChatOptions.h"
#include "chat/privatechat/window/PrivateChatWindow.h"
#include "core/MainThread.h"
#include "core/Setting.h"
#include "localserver/realtime/RealtimeService.h"
#include "tests/support/walk/ClientWalk.h"

#include <QDeadlineTimer>
#include <QTcpServer>
#include <QTcpSocket>
#include <QTimer>
#include <QUrl>
#include <QWebSocket>
#include <benchmark/benchmark.h>

#include <ctime>
#include <thread>

namespace Dravelin::PrivateChat {
namespace {

using namespace Realtime;

constexpr qint64 Peer = 1;
constexpr int Waiting = 2000;

class Chat : public ClientWalk {
public:
    qint64 Player() { return ServerAccount().profile.ID; }
    Local::RealtimeService& Service() { return servers->Get<Local::RealtimeService>(); }
    /// Draws as often as a display does.
    void Reach(const char* what, const std::function<bool()>& condition) {
        QDeadlineTimer frame(0);
        for (const QDeadlineTimer limit(60'000); !condition();) {
            QCoreApplication::processEvents();
            if (!MainThread::RunArrivals())
                std::this_thread::yield();
            if (limit.hasExpired())
                throw std::runtime_error(std::string("The client never gets to: ") + what);
            if (frame.hasExpired()) {
                Frames();
                frame.setRemainingTime(16);
            }
        }
    }

    /// The peer has written so many messages that the player has not received.
    void WriteWaiting() {
        Local::MessageArchive::Conversation& talk = Service().archive.Between(Peer, Player());
        for (int message = 0; message < Waiting; ++message)
            Service().archive.Add(talk, Peer,
                                  {.ConversationId = talk.id,
                                   .ClientMessageId = QUuid::createUuid().toString(QUuid::WithoutBraces),
                                   .ContentType = MessageContentType::Text,
                                   .Payload = "سلام!"});
    }

private:
    void TestBody() override {}
};

/// Passes on what the client and a service say to each other, each way 50 ms later.
class SlowLine {
public:
    explicit SlowLine(const QUrl& service) : m_service(service) {
        QObject::connect(&m_server, &QTcpServer::newConnection, [this] {
            QTcpSocket* client = m_server.nextPendingConnection();
            auto* remote = new QTcpSocket(client);
            remote->connectToHost(m_service.host(), quint16(m_service.port()));
            PassOn(client, remote);
            PassOn(remote, client);
        });
        m_server.listen(QHostAddress::LocalHost);
    }

    QString Address() const {
        QUrl address = m_service;
        address.setPort(m_server.serverPort());
        return address.toString();
    }

private:
    static void PassOn(QTcpSocket* from, QTcpSocket* to) {
        const auto after = [to](const std::function<void()>& action) {
            QTimer::singleShot(50, Qt::PreciseTimer, to, action);
        };
        const auto waiting = std::make_shared<QByteArrayList>();
        QObject::connect(from, &QTcpSocket::readyRead, to, [=] {
            waiting->append(from->readAll());
            after([=] { to->write(waiting->takeFirst()); });
        });
        QObject::connect(from, &QTcpSocket::disconnected, to, [=] { after([to] { to->disconnectFromHost(); }); });
    }

    const QUrl m_service;
    QTcpServer m_server;
};

/// From the sign-in until the list tells of everything, and from there until a conversation shows its messages.
void List(benchmark::State& state) {
    const auto count = int(state.range(0));
    const bool isNewDevice = state.range(1) == 0;
    double opened = 0;
    for (auto _ : state) {
        Chat chat;
        Local::MessageArchive& archive = chat.Service().archive;
        archive.conversations.clear();
        // Another device has received them.
        const auto write = [&](int friendNumber) {
            Local::MessageArchive::Conversation& talk = archive.Between(900'100 + friendNumber, chat.Player());
            archive
                .Add(talk, talk.PeerOf(chat.Player()).userId,
                     {.ClientMessageId = QUuid::createUuid().toString(), .Payload = "سلام!"})
                .first->isDelivered = true;
            return talk.id;
        };
        for (int friendNumber = 0; friendNumber < count; ++friendNumber)
            write(friendNumber);
        const SlowLine line(chat.Service().Address());
        auto& options = Setting<PrivateChatOptions>();
        options.ServerUrl = line.Address();
        options.Enabled = !isNewDevice;
        chat.LaunchToMainPage();
        const auto session = [] { return PrivateChatDriver::Active->Session(); };
        const auto listed = [&] {
            return session() ? session()->Snapshot().Conversations : QList<ChatConversationView>();
        };
        qint64 news = 0;
        if (isNewDevice) {
            options.Enabled = true;
        } else {
            chat.Reach("the list", [&] { return listed().size() == count; });
            chat.Service().BreakLinks();
            chat.Reach("the end of the link", [&] { return !session()->Client().IsReady(); });
            news = write(count / 2);
            chat.Reach("the link", [&] { return session()->Client().IsReady(); });
        }
        QElapsedTimer time;
        time.start();
        chat.Reach("the list", [&] { return listed().size() == count && (news == 0 || listed().first().Id == news); });
        state.SetIterationTime(double(time.restart()) / 1000);
        Forget(session()->OpenConversationAsync(listed().last().Id));
        chat.Reach("the messages", [&] { return !session()->Snapshot().Messages.isEmpty(); });
        opened += double(time.elapsed()) / 1000;
    }
    state.counters["opened"] = benchmark::Counter(opened, benchmark::Counter::kAvgIterations);
}

void OpenStored(benchmark::State& state) {
    Chat chat;
    // Nobody listens there.
    auto& options = Setting<PrivateChatOptions>();
    options.ServerUrl = "wss://127.0.0.1:9/ws";
    {
        ChatLocalStore store(options.DatabasePath(chat.dataFolder.path(), chat.Player()), chat.Player());
        chat.Await(store.InitializeAsync());
        QList<ConversationSummary> talks;
        for (const qint64 talk : {1, 2}) {
            const qint64 count = talk == 1 ? state.range(0) : 1;
            QList<DirectMessageReceived> messages;
            for (qint64 sequence = 1; sequence <= count; ++sequence)
                messages.append({.ConversationId = talk,
                                 .MessageId = talk * 1'000'000 + sequence,
                                 .ConversationSequence = sequence,
                                 .SenderUserId = sequence % 3 ? Peer : chat.Player(),
                                 .RecipientUserId = sequence % 3 ? chat.Player() : Peer,
                                 .ContentType = MessageContentType::Text,
                                 .Payload = "سلام! امشب بازی می‌کنی؟",
                                 .ServerTimestampUnixMs = sequence,
                                 .Version = 1});
            talks.append({.ConversationId = talk,
                          .Type = ConversationSummary::Direct,
                          .Status = 1,
                          .PeerUserId = Peer + talk,
                          .LastMessageSequence = count,
                          .LastActivityUnixMs = 1,
                          .CanSend = true,
                          .CanRead = true,
                          .RetentionMode = 1,
                          .PermissionRevision = 1});
            chat.Await(store.SaveConversationSummariesAsync(talks));
            chat.Await(store.SaveMessagesAsync(messages));
        }
    }
    chat.LaunchToMainPage();
    chat.Reach("the session", [] { return PrivateChatDriver::Active && PrivateChatDriver::Active->Session(); });
    PrivateChatHost::Active->Open();
    auto& window = *chat.Find<PrivateChatWindow>();
    chat.Reach("the list", [&] { return window.conversationCount == 2; });
    const auto isDone = [&] { return !window.isLoading; };
    chat.Reach("the end of the loading", isDone);
    const auto open = [&](qint64 talk) {
        window.Choose(talk);
        chat.Reach("the rows", [&] { return window.selected == talk && window.messageCount > 0; });
        benchmark::DoNotOptimize(chat.stage->Window()->grabWindow());
    };
    for (auto _ : state) {
        open(1);
        state.PauseTiming();
        chat.Reach("the end of the loading", isDone);
        open(2);
        chat.Reach("the end of the loading", isDone);
        state.ResumeTiming();
    }
}

/// The main thread's own time for a message that comes into the open conversation, and for its frame.
void Arrive(benchmark::State& state) {
    constexpr qint64 friendId = 900'044;
    Chat chat;
    const QByteArray text = QByteArray("سلام! ").repeated(int(state.range(1)));
    Local::MessageArchive& archive = chat.Service().archive;
    archive.conversations.clear();
    Local::MessageArchive::Conversation& talk = archive.Between(friendId, chat.Player());
    for (int message = 0; message < state.range(0); ++message) {
        const DirectSendRequest request{.ClientMessageId = QString::number(message), .Payload = text};
        archive.Add(talk, friendId, request).first->isDelivered = true;
    }
    chat.LaunchToMainPage();
    chat.Reach("the link", [] { return PrivateChatDriver::Active->status == "متصل"; });
    PrivateChatHost::OpenPeer(friendId);
    auto& window = *chat.Find<PrivateChatWindow>();
    chat.Reach("the conversation", [&] { return window.messageCount > 0 && !window.isLoading; });
    ChatSessionCore& session = *PrivateChatDriver::Active->Session();
    while (session.Snapshot().HasOlder)
        chat.Await(session.OlderAsync());
    if (state.range(2))
        window.messages->Top();
    chat.Frames(10);
    const auto now = [] {
        timespec time{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return double(time.tv_sec) + 1e-9 * double(time.tv_nsec);
    };
    for (auto _ : state) {
        chat.Service().Ask(friendId, DirectSendRequest{.ConversationId = talk.id,
                                                       .ClientMessageId = QUuid::createUuid().toString(),
                                                       .ContentType = MessageContentType::Text,
                                                       .Payload = text});
        double spent = 0;
        while (session.Snapshot().Messages.last().Sequence != talk.LastSequence()) {
            // The service has its turn, too.
            QCoreApplication::processEvents();
            const double before = now();
            if (MainThread::RunArrivals())
                spent += now() - before;
        }
        const double before = now();
        chat.Frames();
        state.SetIterationTime(spent + now() - before);
    }
    state.counters["shown"] = double(session.Snapshot().Messages.size());
}

void CatchUp(benchmark::State& state) {
    Chat chat;
    chat.LaunchToMainPage();
    chat.Reach("the link", [] { return PrivateChatDriver::Active->status == "متصل"; });
    ChatSessionCore& session = *PrivateChatDriver::Active->Session();
    for (auto _ : state) {
        state.PauseTiming();
        chat.Service().BreakLinks();
        chat.Reach("the end of the link", [&] { return !session.Client().IsReady(); });
        chat.WriteWaiting();
        const Local::MessageArchive::Entry& last = chat.Service().archive.conversations.last().entries.last();
        chat.Reach("the link", [&] { return session.Client().IsReady(); });
        state.ResumeTiming();
        chat.Reach("the last message", [&] { return last.isDelivered; });
    }
}

void CatchUpBare(benchmark::State& state) {
    Chat chat;
    QWebSocket socket;
    socket.ignoreSslErrors();
    QObject::connect(&socket, &QWebSocket::sslErrors, [&] { socket.ignoreSslErrors(); });
    QByteArray answer;
    QObject::connect(&socket, &QWebSocket::binaryMessageReceived, [&](const QByteArray& bytes) { answer = bytes; });
    const auto ask = [&]<class Request>(const Request& request) {
        answer.clear();
        socket.sendBinaryMessage(SerializeEnvelope(CreateEnvelope(Request::Type, "a", 0, request)));
        while (answer.isEmpty())
            QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
        return DeserializePayload<typename Request::Answer>(DeserializeEnvelope(answer).Payload);
    };
    socket.open(chat.Service().Address());
    chat.Reach("the socket", [&] { return socket.isValid(); });
    ask(AuthRequest{.Token = chat.servers->Accounts().IssueToken(chat.ServerAccount())});
    Database database(chat.dataFolder.filePath("bare.sqlite"), 1000);
    database.Execute("PRAGMA journal_mode = WAL");
    database.Execute("CREATE TABLE Messages (Id INTEGER PRIMARY KEY, Talk INTEGER, Payload BLOB)");
    for (auto _ : state) {
        state.PauseTiming();
        chat.WriteWaiting();
        state.ResumeTiming();
        for (bool hasMore = true; hasMore;) {
            const SyncPendingResult page = ask(SyncPendingRequest{.Limit = 100});
            Database::Transaction transaction(database);
            for (const DirectMessageReceived& message : page.Messages)
                database.Execute("INSERT INTO Messages VALUES (?, ?, ?)", message.MessageId, message.ConversationId,
                                 message.Payload);
            transaction.Commit();
            for (const DirectMessageReceived& message : page.Messages)
                ask(DeliveryAckRequest{.DeliveryId = message.DeliveryId, .MessageId = message.MessageId});
            hasMore = page.HasMore;
        }
    }
}

BENCHMARK(List)
    ->ArgNames({"conversations", "lostLink"})
    ->ArgsProduct({{50, 200}, {0, 1}})
    ->Iterations(1)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);
BENCHMARK(OpenStored)->Arg(100)->Arg(100'000)->Iterations(20)->Unit(benchmark::kMillisecond);
BENCHMARK(Arrive)
    ->ArgNames({"messages", "length", "readsFurtherUp"})
    ->Args({50, 1, 0})
    ->Args({3000, 1, 0})
    ->Args({3000, 1, 1})
    ->Args({50, 5900, 0})
    ->Args({600, 5900, 0})
    ->Args({600, 5900, 1})
    ->Iterations(20)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);
BENCHMARK(CatchUp)->Iterations(3)->Unit(benchmark::kMillisecond);
BENCHMARK(CatchUpBare)->Iterations(3)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Dravelin::PrivateChat
