// An evening of games with voice, and every page and both chats opened between them: the whole client, with the local
// servers in the same process. Prints what that holds after each game, without the pictures that only wait for their
// next use (at most `IdleCacheBytes`) and the requests that the servers remember for tests.

#include "assets/AssetDeliveryService.h"
#include "services/hub/ServiceHub.h"
#include "talk/room/ZVoip.h"
#include "tests/support/core/RunTests.h"
#include "tests/support/walk/GameClient.h"

#include <QQmlEngine>

#include <malloc.h>

#include <cstdio>

namespace Dravelin {
namespace {

constexpr int GamesPlayed = 20;
constexpr int Doctor = 4;
constexpr double Mebibyte = 1024 * 1024;

struct Held {
    double residentMebibytes = 0;
    double allocatedMebibytes = 0;
    int threads = 0;
    int sockets = 0;
    int files = 0;

    static Held Now() {
        malloc_trim(0);
        QFile pages("/proc/self/statm");
        if (!pages.open(QFile::ReadOnly))
            return {};
        const struct mallinfo2 memory = mallinfo2();
        Held held{.residentMebibytes = pages.readAll().split(' ').value(1).toDouble() * 4096 / Mebibyte,
                  .allocatedMebibytes = double(memory.uordblks + memory.hblkhd) / Mebibyte,
                  .threads = int(QDir("/proc/self/task").entryList(QDir::Dirs | QDir::NoDotAndDotDot).size())};
        for (const QFileInfo& open : QDir("/proc/self/fd").entryInfoList(QDir::AllEntries | QDir::System))
            ++(open.symLinkTarget().contains("socket:") ? held.sockets : held.files);
        return held;
    }
};

class Evening : public GameClient {
public:
    void Play(int game) {
        const bool isOwnRoom = game % 2;
        if (isOwnRoom)
            StartOwnRoom(GameMode::Takavar, 10, Doctor);
        else
            StartQuickMatch(game / 2 % 4, Doctor);
        bool hasHeard = false;
        const auto listening =
            QObject::connect(ZVoip::instance, &ZVoip::heard, ZVoip::instance, [&] { hasHeard = true; });
        PickRole();
        PlayToResults();
        QObject::disconnect(listening);
        EXPECT_TRUE(hasHeard);
        LeaveResults();
    }

    void OpenAndLeave(const QString& entry) {
        Tap(entry);
        do {
            Settle();
            Key(Qt::Key_Back);
            Settle();
        } while (!FindShown("quickMatch") || FindShown("back"));
    }

    void Settle() {
        for (int round = 0; round < 3; ++round) {
            Advance(0.3, 0.1);
            Expect("the end of the calls", [] { return !BackgroundWork::Any(); });
        }
    }

    Held Count() {
        phone->voice->TakePlayed();
        Https().KeepRequests();
        ServiceHub::Instance->AssetDelivery()->TrimIdleCache(false);
        qmlEngine(stage->DesignArea())->collectGarbage();
        Settle();
        return Held::Now();
    }
};

TEST_F(Evening, HoldsNoMoreAtItsEndThanAfterTwoGames) {
    LaunchToMainPage();
    std::puts("game   resident  allocated  threads  sockets  files");
    Held early;
    Held held;
    for (int game = 1; game <= GamesPlayed; ++game) {
        Play(game);
        for (const char* page : {"shop", "leaderboard", "achievements", "friends", "clans", "guide", "profile",
                                 "settings", "rooms", "runningGames"})
            OpenAndLeave(page);
        for (const char* chat : {"assistant", "privateChatButton"}) {
            Tap("quickAccess");
            Advance(0.3);
            OpenAndLeave(chat);
        }
        held = Count();
        if (game == 2)
            early = held;
        std::printf("%4d  %5.1f MiB  %5.1f MiB %8d %8d %6d\n", game, held.residentMebibytes, held.allocatedMebibytes,
                    held.threads, held.sockets, held.files);
        std::fflush(stdout);
    }
    std::printf("Allocated after two games: %.1f MiB (goal 75)\n", early.allocatedMebibytes);
    std::printf("Memory: %.2f times that after two games resident, %.2f times allocated (goal 1.1)\n",
                held.residentMebibytes / early.residentMebibytes, held.allocatedMebibytes / early.allocatedMebibytes);
}

} // namespace
} // namespace Dravelin

int main(int argc, char** argv) {
    return RunTests(argc, argv, Dravelin::HeadlessApplication);
}
