// The steps of an evening, each with the longest frame that it takes of the main thread. That of the sign-in may take
// 100 ms, and that of any later step 32, or a player on a phone feels a halt. Only the client's work counts, in
// processor time and without drawing; of the local servers' no more than their timers.
//
// `steps_bench game` walks through one part, once. By instructions, which no busy machine changes, and with a file for
// each step:
//     valgrind --tool=callgrind --toggle-collect='Dravelin::Stage::Frame*' --zero-before='*Evening::Begin*' \
//         --dump-before='*Evening::End*' build/release/bin/steps_bench game

#include "localserver/rooms/GameServers.h"
#include "shell/UIManager.h"
#include "tests/support/core/ClientWork.h"
#include "tests/support/walk/GameClient.h"

#include <cstdio>
#include <sys/mman.h>
#include <sys/wait.h>

namespace Dravelin {
namespace {

constexpr int Boss = 8;
constexpr int Rounds = 5;

/// A step's longest frame in the quickest round, since a busy machine makes even the processor slower.
struct Halt {
    char name[32];
    double goal;
    double milliseconds;
};

class Evening : public GameClient {
public:
    explicit Evening(Halt* halts) : m_next(halts) {}

    void SignIn() {
        LaunchToLogin();
        Settle();
        Begin();
        SubmitLogin();
        ReachMainPage();
        Settle();
        End("sign-in to the main page", 100);
        Advance(20);
        End("20 s of the main page");
    }

    void Pages() {
        LaunchToMainPage();
        for (const char* page : {"rooms", "shop", "leaderboard", "achievements", "friends", "clans", "guide", "profile",
                                 "settings", "runningGames"})
            LookAt(page);
        for (const char* chat : {"assistant", "privateChatButton"}) {
            Tap("quickAccess");
            LookAt(chat);
        }
    }

    void Game() {
        EnterGame(GameMode::Takavar);
        PlayToResults();
        End("game to its results");
        LeaveResults();
        End("results to the main page");
    }

    void NewerGame() {
        EnterGame(GameMode::FirstNewer);
        WatchUntil("the results", [] { return isShown(UIManager::instance->panelResault); });
        End("newer game to its results");
    }

protected:
    void Step(double seconds) override {
        const int frames = std::max(1, qRound(seconds / FrameSeconds));
        for (int frame = 0; frame < frames; ++frame) {
            GameClient::Step(seconds / frames);
            m_longest = std::max(m_longest, ClientWork::TakeMilliseconds());
        }
    }

private:
    void TestBody() override {}

    // Callgrind finds only what is not inlined.
    [[gnu::noinline]] void Begin() { m_longest = 0; }
    [[gnu::noinline]] void End(const char* name, double goal = 32) {
        qstrncpy(m_next->name, name, sizeof m_next->name);
        m_next->goal = goal;
        m_next->milliseconds = m_next->milliseconds > 0 ? std::min(m_next->milliseconds, m_longest) : m_longest;
        ++m_next;
        Begin();
    }

    /// Until all calls have been answered, and what moves has come to rest.
    void Settle() {
        for (int round = 0; round < 3; ++round) {
            Advance(0.3);
            Expect("the end of the calls", [] { return !BackgroundWork::Any(); });
        }
    }

    void LookAt(const char* page) {
        Settle();
        Begin();
        Tap(page);
        Settle();
        End(page);
        do {
            Key(Qt::Key_Back);
            Settle();
        } while (!FindShown("quickMatch") || FindShown("back"));
    }

    void EnterGame(int scenario) {
        LaunchToMainPage();
        Settle();
        Begin();
        EnterOwnRoom(scenario, Games().scenarios[scenario].seats, Boss);
        Settle();
        End("main page to the own room");
        StartOwnGame();
        End("own room to the role card");
        PickRole();
        End("role card to the board");
        Advance(20);
        End("20 s at the table");
    }

    Halt* m_next;
    double m_longest = 0;
};

} // namespace
} // namespace Dravelin

int main(int argc, char** argv) {
    using namespace Dravelin;
    const std::pair<const char*, void (Evening::*)()> parts[] = {{"sign-in", &Evening::SignIn},
                                                                 {"pages", &Evening::Pages},
                                                                 {"game", &Evening::Game},
                                                                 {"newer-game", &Evening::NewerGame}};
    for (const auto& [name, part] : parts) {
        if (argc > 1 && name != std::string_view(argv[1]))
            continue;
        constexpr size_t most = 32;
        auto* halts = static_cast<Halt*>(
            mmap(nullptr, most * sizeof(Halt), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
        for (int round = 0; round < (argc > 1 ? 1 : Rounds); ++round) {
            // A process of its own, since Qt keeps the fonts that it has loaded.
            if (fork() == 0) {
                const auto application = HeadlessApplication(argc, argv);
                MainThread::HoldArrivals();
                (Evening(halts).*part)();
                return 0;
            }
            wait(nullptr);
        }
        std::printf("%s\n", name);
        for (const Halt* halt = halts; halt->goal > 0; ++halt)
            std::printf("    %-28s %6.1f ms (goal %.0f)%s\n", halt->name, halt->milliseconds, halt->goal,
                        halt->milliseconds > halt->goal ? ", missed" : "");
        std::fflush(stdout);
    }
}
