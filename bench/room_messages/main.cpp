// Room messages from the socket to the main thread, against merely splitting and copying the same bytes from the same
// kind of socket. `Delivered` ends where the main thread holds each message's text; `RoomLink` goes on to read and
// check its fields and to signal it to a handler. Each takes a million messages from a sender on a thread of its own.

#include "net/NetworkManager.h"
#include "protocol/messages/ZFrame.h"
#include "tests/support/TestStage.h"

#include <QElapsedTimer>
#include <QTcpSocket>
#include <QtEndian>
#include <benchmark/benchmark.h>

#include <netinet/in.h>
#include <unistd.h>

#include <fstream>

namespace Dravelin {
namespace {

constexpr qint64 MessageCount = 1'000'000;

/// Listens on loopback and writes the messages to its first client.
class Flood {
public:
    Flood() {
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        auto* name = reinterpret_cast<sockaddr*>(&address);
        if (bind(m_listener, name, size) != 0 || listen(m_listener, 1) != 0 ||
            getsockname(m_listener, name, &size) != 0)
            throw std::runtime_error("Cannot listen.");
        port = ntohs(address.sin_port);
        m_sender = std::thread(&Flood::Send, this);
    }

    ~Flood() {
        m_sender.join();
        close(m_client);
        close(m_listener);
    }

    int port = 0;

private:
    void Send() {
        QByteArray five;
        for (const char16_t* message : {u"~*!%lik^3", u"~*!%emj^11^24", u"~*!%stm^7^سلام، من امشب شهروندم",
                                        u"~*!%gcm^sel`12", u"~*!%gcm^vcn`4`6`False`True"})
            five += ZFrame::ToFrame(message);
        const QByteArray thousand = five.repeated(200);
        m_client = accept(m_listener, nullptr, nullptr);
        for (qint64 sent = 0; sent < MessageCount; sent += 1000)
            send(m_client, thousand.data(), thousand.size(), MSG_NOSIGNAL);
    }

    const int m_listener = socket(AF_INET, SOCK_STREAM, 0);
    int m_client = -1;
    std::thread m_sender;
};

double ResidentMegabytes() {
    qint64 size = 0;
    qint64 resident = 0;
    std::ifstream("/proc/self/statm") >> size >> resident;
    return double(resident * sysconf(_SC_PAGESIZE)) / (1 << 20);
}

/// Serves events until all messages were counted, and reports rate and memory of the first and last fifth.
void Measure(benchmark::State& state, const qint64& count) {
    const auto secondsUntil = [&](qint64 target) {
        QElapsedTimer timer;
        timer.start();
        while (count < target)
            QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
        return double(timer.nsecsElapsed()) / 1e9;
    };
    const double first = secondsUntil(MessageCount / 5);
    const qint64 countAfterFirst = count;
    const double memory = ResidentMegabytes();
    secondsUntil(MessageCount / 5 * 4);
    const qint64 countBeforeLast = count;
    const double last = secondsUntil(MessageCount);
    state.counters["first_per_s"] = double(countAfterFirst) / first;
    state.counters["last_per_s"] = double(MessageCount - countBeforeLast) / last;
    state.counters["growth_MiB"] = ResidentMegabytes() - memory;
    state.SetItemsProcessed(state.items_processed() + MessageCount);
}

void SplitAndCopy(benchmark::State& state) {
    for (auto _ : state) {
        const Flood flood;
        qint64 count = 0;
        QByteArray bytes;
        QTcpSocket socket;
        socket.setReadBufferSize(256 * 1024);
        QObject::connect(&socket, &QTcpSocket::readyRead, [&] {
            bytes += socket.readAll();
            qsizetype at = 0;
            while (bytes.size() - at >= 4) {
                const qint32 length = qFromLittleEndian<qint32>(bytes.constData() + at);
                if (bytes.size() - at - 4 < length)
                    break;
                QByteArray copy = bytes.sliced(at + 4, length);
                benchmark::DoNotOptimize(copy);
                at += 4 + length;
                ++count;
            }
            bytes.remove(0, at);
        });
        socket.connectToHost("127.0.0.1", quint16(flood.port));
        Measure(state, count);
    }
}

class CountingLink : public Link {
public:
    explicit CountingLink(int port) : Link("Test", "127.0.0.1", port, nullptr) { Open(); }

    qint64 count = 0;

private:
    void OnMessage(QStringView message) override { count += message.startsWith(Message::CharsVallidator); }
    void OnUnreachable() override {}
};

void Delivered(benchmark::State& state) {
    for (auto _ : state) {
        const Flood flood;
        CountingLink link(flood.port);
        Measure(state, link.count);
    }
}

void RoomLink(benchmark::State& state) {
    TestStage stage;
    stage.Load(R"(
        import Dravelin.Net
        import Dravelin.Settings
        import Dravelin.Shell
        Item { GameState {} UIManager {} GameAudio {} NetworkManager {} })");
    NetworkManager& network = *NetworkManager::instance;
    qint64 count = 0;
    QObject::connect(network.roomEvents, &RoomEvents::liked, [&] { ++count; });
    QObject::connect(network.roomEvents, &RoomEvents::emojiShown, [&] { ++count; });
    QObject::connect(network.roomEvents, &RoomEvents::chatReceived, [&] { ++count; });
    QObject::connect(network.gameEvents, &GameEvents::gameCommand, [&] { ++count; });
    for (auto _ : state) {
        const Flood flood;
        count = 0;
        network.ConnectToRoom(GameType::CustomRoom, {.IP = "127.0.0.1", .Port = flood.port});
        // Outside a game its commands are dropped.
        network.phase = Phase::Game;
        Measure(state, count);
        network.end();
    }
}

BENCHMARK(SplitAndCopy)->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(Delivered)->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(RoomLink)->UseRealTime()->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Dravelin
