// The steps of an evening, each with the longest frame that it takes of the main thread. That of the sign-in may take
// 100 ms, and that of any later step 32, or a player on a phone feels a halt. Only the client's work counts, in
// processor time and without drawing; of the local servers' no more than their timers.
//
// The last part counts the textures that are made from the start to a table of 16, with every frame drawn as on a
// screen: 80 of them and 55 MB at most.
//
// `steps_bench game` walks through one part, once. By instructions, which no busy machine changes, and with a file for
// each step:
//     valgrind --tool=callgrind --toggle-collect='Dravelin::Stage::Frame*' --zero-before='*Evening::Begin*' \
//         --dump-before='*Evening::End*' build/release/bin/steps_bench game

#include "bench/steps/MadeTextures.h"
#include "localserver/rooms/GameServers.h"
#include "shell/UIManager.h"
#include "tests/support/core/ClientWork.h"
#include "tests/support/walk/GameClient.h"

#include <QQuickWindow>

#include <cstdio>
#include <sys/mman.h>
#include <sys/wait.h>

namespace Dravelin {
namespace {

constexpr int Boss = 8;
constexpr int Rounds = 5;

/// The lowest of all rounds, since a busy machine makes even the processor slower.
struct Figure {
    char name[32];
    char unit[4];
    double goal;
    double value;
};

class Evening : public GameClient {
public:
    explicit Evening(Figure* figures) : m_next(figures) {}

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
        Tap("clans");
        LookAt("کمانداران شب", "own clan");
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

    void Textures() {
        m_draws = true;
        stage->Window()->show();
        LaunchToMainPage();
        StartOwnRoom(GameMode::Takavar, 16, Boss);
        PickRole();
        Advance(1);
        Tell("textures made", "", MadeTextures::Count(), 80);
        Tell("their memory", "MB", MadeTextures::Megabytes(), 55);
    }

protected:
    void Step(double seconds) override {
        const int frames = std::max(1, qRound(seconds / FrameSeconds));
        for (int frame = 0; frame < frames; ++frame) {
            GameClient::Step(seconds / frames);
            m_longest = std::max(m_longest, ClientWork::TakeMilliseconds());
            if (m_draws)
                stage->Window()->grabWindow();
        }
    }

private:
    void TestBody() override {}

    // Callgrind finds only what is not inlined.
    [[gnu::noinline]] void Begin() { m_longest = 0; }
    [[gnu::noinline]] void End(const char* name, double goal = 32) {
        Tell(name, "ms", m_longest, goal);
        Begin();
    }

    void Tell(const char* name, const char* unit, double value, double goal) {
        qstrncpy(m_next->name, name, sizeof m_next->name);
        qstrncpy(m_next->unit, unit, sizeof m_next->unit);
        m_next->goal = goal;
        m_next->value = m_next->value > 0 ? std::min(m_next->value, value) : value;
        ++m_next;
    }

    /// Until all calls have been answered, and what moves has come to rest.
    void Settle() {
        for (int round = 0; round < 3; ++round) {
            Advance(0.3);
            Expect("the end of the calls", [] { return !BackgroundWork::Any(); });
        }
    }

    void LookAt(const char* page) { LookAt(page, page); }
    void LookAt(const char* entry, const char* page) {
        Settle();
        Begin();
        Tap(entry);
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

    Figure* m_next;
    double m_longest = 0;
    bool m_draws = false;
};

} // namespace
} // namespace Dravelin

int main(int argc, char** argv) {
    using namespace Dravelin;
    const std::pair<const char*, void (Evening::*)()> parts[] = {{"sign-in", &Evening::SignIn},
                                                                 {"pages", &Evening::Pages},
                                                                 {"game", &Evening::Game},
                                                                 {"newer-game", &Evening::NewerGame},
                                                                 {"textures", &Evening::Textures}};
    for (const auto& [name, part] : parts) {
        if (argc > 1 && name != std::string_view(argv[1]))
            continue;
        constexpr size_t most = 32;
        auto* figures = static_cast<Figure*>(
            mmap(nullptr, most * sizeof(Figure), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
        for (int round = 0; round < (argc > 1 ? 1 : Rounds); ++round) {
            // A process of its own, since Qt keeps the fonts that it has loaded.
            if (fork() == 0) {
                const auto application = HeadlessApplication(argc, argv);
                // Draws as on a screen, but nothing comes of it.
                qputenv("QT_QUICK_BACKEND", "rhi");
                QQuickWindow::setGraphicsApi(QSGRendererInterface::Null);
                MainThread::HoldArrivals();
                (Evening(figures).*part)();
                return 0;
            }
            int status = 0;
            wait(&status);
            if (status != 0)
                return EXIT_FAILURE;
        }
        std::printf("%s\n", name);
        for (const Figure* figure = figures; figure->goal > 0; ++figure)
            std::printf("    %-28s %6.1f %-2s (goal %.0f)%s\n", figure->name, figure->value, figure->unit, figure->goal,
                        figure->value > figure->goal ? ", missed" : "");
        std::fflush(stdout);
    }
}
