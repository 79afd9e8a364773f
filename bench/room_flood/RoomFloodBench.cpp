// The whole client at a table of 16, drawing frames by the wall clock while its room sends faster than it can take.
// The figure is the longest gap between two frames: by the wall clock, and in the main thread's own processor time,
// which a busy machine does not stretch.

#include "localserver/rooms/Peer.h"
#include "localserver/rooms/Room.h"
#include "tests/support/walk/GameClient.h"

#include <QEventLoop>
#include <QQuickWindow>
#include <benchmark/benchmark.h>

namespace Dravelin {
namespace {

constexpr double FloodSeconds = 3;
/// How far the room keeps ahead of the client.
constexpr qsizetype BytesAhead = 4 * 1024 * 1024;

enum class Screen { Lobby, Chat, Board };

class Client : public GameClient {
public:
    explicit Client(Screen screen) {
        LaunchToMainPage();
        driver.SitDown({.simulated = Seats::PlayerCount - 1});
        if (screen == Screen::Chat)
            Tap("openChat");
        if (screen == Screen::Board) {
            driver.StartGame();
            PickRole();
            driver.PushCommands({"nmd`2", "stt`1", "era`True"});
        }
        Look("bench-flood");
    }

private:
    void TestBody() override {}
};

double ThreadMilliseconds() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

void Flood(benchmark::State& state, Screen screen, const QStringList& messages) {
    Client client(screen);
    const RoomConnection& link = *Client::Network().roomConnection;
    Local::Peer& peer = *client.driver.Room().Peers().first();
    QByteArray round;
    for (const QString& message : messages)
        round += ZFrame::ToFrame(Message::CharsVallidator + message);

    const qint64 handledBefore = link.FrameCounts().handled;
    const auto handled = [&] { return link.FrameCounts().handled - handledBefore; };
    qint64 roundsSent = 0;
    const auto keepAhead = [&] {
        if (round.isEmpty())
            return;
        const qint64 rounds = handled() / messages.size() + BytesAhead / round.size() + 1;
        peer.SendBytes(round.repeated(rounds - std::exchange(roundsSent, rounds)));
    };

    int frames = 0;
    double elapsed = 0;
    double longestGap = 0;
    double longestWork = 0;
    for (auto _ : state) {
        QEventLoop loop;
        keepAhead();
        double lastFrame = ThreadMilliseconds();
        const Ticker ticker([&](double seconds) {
            const double now = ThreadMilliseconds();
            longestWork = std::max(longestWork, now - std::exchange(lastFrame, now));
            longestGap = std::max(longestGap, seconds * 1e3);
            ++frames;
            if ((elapsed += seconds) >= FloodSeconds)
                return loop.quit();
            client.stage->Frame(seconds);
            client.stage->Window()->grabWindow();
            keepAhead();
        });
        loop.exec();
    }
    state.counters = {{"longest_gap_ms", longestGap},
                      {"longest_cpu_ms", longestWork},
                      {"frames_per_s", frames / elapsed},
                      {"messages_per_s", double(handled()) / elapsed}};
}

void Register(const char* name, Screen screen, const QStringList& messages) {
    benchmark::RegisterBenchmark(name, Flood, screen, messages)->Iterations(1)->Unit(benchmark::kSecond);
}

const bool registered = [] {
    const QString member = R"(uar^{"Username":"guest","DisplayName":"مهمان","IdInRoom":3})";
    Register("lobby/quiet", Screen::Lobby, {});
    Register("lobby/reactions", Screen::Lobby, {"lik^3", "dlk^4", "emj^11^24", "hdu^6", "mco^2", "mcc^2"});
    Register("lobby/chat", Screen::Chat, {"stm^7^سلام، من امشب شهروندم"});
    Register("lobby/members", Screen::Lobby, {member, "ujn^guest"});
    Register("lobby/members_named_in_emoji", Screen::Lobby,
             {QString(member).replace("مهمان", QString("😀").repeated(150)), "ujn^guest"});
    Register("lobby/scenario", Screen::Lobby, {"csn^1", "csn^2"});
    Register("lobby/notices", Screen::Lobby, {"dok^", "eid^", "mdm^ساکت"});
    Register("board/quiet", Screen::Board, {});
    Register("board/reactions", Screen::Board, {"gcm^lik`3", "gcm^dlk`4", "gcm^emj`11`24"});
    Register("board/turns", Screen::Board, {"gcm^sel`12", "gcm^vcn`4`6`False`True", "gcm^usl`12"});
    Register("board/days", Screen::Board, {"gcm^stt`2", "gcm^die`3", "gcm^stt`1", "gcm^slp`3"});
    return true;
}();

} // namespace
} // namespace Dravelin
