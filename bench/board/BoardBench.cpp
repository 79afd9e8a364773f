// The whole client at a table of 16. A frame in which the timer runs, a card moves and reactions arrive may cost at
// most 1.3 times drawing the same board standing still; a command shows in the frame after its arrival; and after 20
// games the client holds at most 5 % more memory than after 2, without the pictures that only wait for their next use
// (at most `IdleCacheBytes`). In a game of a newer scenario with 8 offers, a frame in which a state arrives may cost at
// most 1.5 times drawing the whole board without one. A frame with the room's clock may cost at most 1.3 times one
// without.

#include "assets/AssetDeliveryService.h"
#include "bench/Frames.h"
#include "localserver/game/SimulatedGames.h"
#include "localserver/rooms/Room.h"
#include "protocol/interaction/InteractionCodec.h"
#include "protocol/management/RoomManagement.h"
#include "services/hub/ServiceHub.h"
#include "table/cards/GameItem.h"
#include "tests/protocol/InteractionSamples.h"
#include "tests/support/walk/GameClient.h"

#include <QQmlEngine>
#include <QQuickWindow>
#include <benchmark/benchmark.h>
#include <malloc.h>

namespace Dravelin {
namespace {

constexpr int Boss = 8;

class Client : public GameClient {
public:
    Client() { LaunchToMainPage(); }

    /// Sits down to a game whose every command comes from here.
    void OpenScriptedBoard() {
        driver.SitDown({.simulated = Seats::PlayerCount - 1});
        driver.StartGame(Boss);
        PickRole();
        driver.PushCommands({"nmd`2", "stt`1", "era`True", "die`5", "die`9"});
        Look("bench-board");
    }

    /// As the room link hands it over, without the socket's share.
    static void Receive(MessageGameType type, int seat) {
        emit Network().gameEvents->gameCommand(type, {QString::number(seat)});
    }

private:
    void TestBody() override {}
};

/// One card or another is on its way in every frame, and six reactions arrive a second.
void Liven(int frame) {
    constexpr int framesAMove = 30;
    constexpr int framesAReaction = 8;
    if (frame % framesAMove == 0) {
        const int move = frame / framesAMove;
        Client::Receive(move % 2 == 0 ? MessageGameType::SelectPlayer : MessageGameType::UnSelectPlayer, move / 2 % 5);
        Client::Board().StartTimer();
    }
    if (frame % framesAReaction == 0) {
        const int reaction = frame / framesAReaction;
        Client::Receive(reaction % 3 == 0 ? MessageGameType::DisLike : MessageGameType::Like,
                        reaction % Seats::PlayerCount);
    }
}

/// Still and lively frames take turns in long stretches, so that a busy machine slows both alike. A graphics card
/// draws the whole board for any change. The software renderer used here draws only what changed, which for a still
/// board is nothing, unless a shift by one pixel makes it draw all.
void Frames(benchmark::State& state, bool drawsAll) {
    constexpr int framesAStretch = 120;
    constexpr double calmingSeconds = 4;
    Client client;
    client.OpenScriptedBoard();
    const auto stretch = [&](bool isLively) {
        const std::clock_t start = std::clock();
        for (int frame = 0; frame < framesAStretch; ++frame) {
            if (isLively)
                Liven(frame);
            client.Frames();
            if (drawsAll)
                client.stage->Window()->contentItem()->setX(frame % 2);
            benchmark::DoNotOptimize(client.stage->Window()->grabWindow());
        }
        const double milliseconds = 1000.0 * double(std::clock() - start) / CLOCKS_PER_SEC / framesAStretch;
        Client::Board().ResetTimerAndStop();
        client.Advance(calmingSeconds);
        return milliseconds / double(state.max_iterations);
    };

    double still = 0;
    double lively = 0;
    for (auto _ : state) {
        still += stretch(false);
        lively += stretch(true);
    }
    state.counters = {{"still_ms", still}, {"lively_ms", lively}, {"ratio", lively / still}};
}

/// Counts the frames from a command's arrival over the room link to the first picture that differs.
void CommandToScreen(benchmark::State& state) {
    Client client;
    client.OpenScriptedBoard();
    const RoomConnection& link = *Client::Network().roomConnection;
    int mostFrames = 0;
    for (auto _ : state) {
        for (const char* command : {"die`3", "slp`3", "lik`7", "sel`2", "usl`2", "sbv", "cap", "stt`2", "stt`1"}) {
            Client::Board().ResetTimerAndStop();
            client.Advance(4, 0.1);
            client.Look("bench-board");
            const QImage before = client.stage->Window()->grabWindow().copy();
            const qint64 handled = link.FrameCounts().handled;
            client.driver.Room().TellAll(command);
            while (link.FrameCounts().handled == handled)
                QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
            int frames = 0;
            do {
                client.Frames();
            } while (++frames < 100 && client.stage->Window()->grabWindow() == before);
            mostFrames = std::max(mostFrames, frames);
        }
    }
    state.counters["most_frames"] = mostFrames;
}

/// The states of a vote: in each another seat's count, hand and clock have changed.
QStringList NewerStates(int count) {
    using namespace NewScenariosClient;
    InteractionProjection state = SampleState(GameMode::FirstNewer + 2);
    state.PublicState.Turn = Seats::None;
    state.PublicState.Ui = InteractionDayUi{.BallotId = "first"};
    state.Private->Domain.Offers.clear();
    for (int number = 0; number < 8; ++number) {
        InteractionOffer offer = SampleOffer(QString("offer %1").arg(number), OfferMode::Player);
        offer.Trigger = OfferTrigger::Drop;
        state.Private->Domain.Offers += offer;
    }
    QStringList states;
    for (; state.Sequence <= count; ++state.Sequence, ++state.Revision) {
        const int seat = int(state.Sequence % Seats::PlayerCount);
        ++state.PublicState.Ui->Votes[seat];
        state.PublicState.Ui->CurrentVoters = {seat};
        state.PublicState.RemainingMs = 60'000 - int(state.Sequence);
        states += Encoded(state);
    }
    return states;
}

/// Every frame draws the whole board. Those with and without a state take turns in stretches, as above.
void StateFrames(benchmark::State& state) {
    constexpr int framesAStretch = 60;
    Client client;
    client.driver.SitDown({.simulated = Seats::PlayerCount - 1, .scenario = GameMode::FirstNewer + 2});
    client.driver.StartGame();
    client.PickRole();
    QStringList states = NewerStates(framesAStretch * int(state.max_iterations) + 1);
    const auto receive = [&] {
        Client::Network().neighbours.scenarios->ReceiveGame(*Client::Network().roomConnection,
                                                            MessageGameType::InteractionState, states.takeFirst());
    };
    receive();
    client.Advance(2);
    client.Look("bench-newer-board");
    const auto stretch = [&](bool hasStates) {
        const auto happen = [&] {
            if (hasStates)
                receive();
        };
        return DrawnFrameMilliseconds(client, framesAStretch, happen) / double(state.max_iterations);
    };

    double still = 0;
    double withStates = 0;
    for (auto _ : state) {
        still += stretch(false);
        withStates += stretch(true);
    }
    state.counters = {{"still_ms", still}, {"state_ms", withStates}, {"ratio", withStates / still}};
}

/// As StateFrames, with the room's clock on the board or without it.
void ClockFrames(benchmark::State& state) {
    constexpr int framesAStretch = 120;
    Client client;
    client.OpenScriptedBoard();
    RoomManagement::RoomManagementState room = *Client::Network().neighbours.management->Current();
    room.SharedKernel = true;
    room.Phase = "game";
    const auto stretch = [&](bool hasClock) {
        ++room.Sequence;
        room.Game.reset();
        if (hasClock)
            room.Game = {.GameId = room.RoomId, .WindowId = 1, .TotalMs = 30'000, .RemainingMs = 30'000};
        client.driver.Room().Broadcast(
            Message::Create(MessageType::RoomManagementState,
                            NewScenariosClient::InteractionCodec::Encode(room, RoomManagement::MaximumStateBytes)));
        client.driver.Settle();
        return DrawnFrameMilliseconds(client, framesAStretch) / double(state.max_iterations);
    };

    double without = 0;
    double with = 0;
    for (auto _ : state) {
        without += stretch(false);
        with += stretch(true);
    }
    client.Look("bench-clock");
    state.counters = {{"without_ms", without}, {"with_ms", with}, {"ratio", with / without}};
}

double AllocatedMegabytes(const Client& client) {
    // The phone keeps all the sound that it played.
    client.phone->voice->TakePlayed();
    ServiceHub::Instance->AssetDelivery()->TrimIdleCache(false);
    qmlEngine(client.stage->DesignArea())->collectGarbage();
    const struct mallinfo2 memory = mallinfo2();
    return double(memory.uordblks + memory.hblkhd) / (1 << 20);
}

/// Whole simulated games by pointer, from the main page and back. The local servers' memory counts too.
void TwentyGames(benchmark::State& state) {
    for (auto _ : state) {
        Client client;
        std::map<int, double> after;
        for (int game = 1; game <= 20; ++game) {
            client.servers->Get<Local::SimulatedGames>().seed = game;
            client.StartOwnRoom(GameMode::Takavar, Seats::PlayerCount, Boss);
            client.PickRole();
            client.stage->Window()->grabWindow();
            client.PlayToResults();
            client.stage->Window()->grabWindow();
            client.Click("closeResults");
            client.ReachMainPage();
            client.Look("bench-after-game");
            if (game == 2 || game == 20)
                after[game] = AllocatedMegabytes(client);
        }
        state.counters = {{"after_2_MB", after[2]}, {"after_20_MB", after[20]}, {"ratio", after[20] / after[2]}};
    }
}

BENCHMARK(TwentyGames)->Iterations(1)->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(Frames, whole_board, true)->Iterations(4)->Unit(benchmark::kSecond);
BENCHMARK_CAPTURE(Frames, changes_only, false)->Iterations(4)->Unit(benchmark::kSecond);
BENCHMARK(StateFrames)->Iterations(6)->Unit(benchmark::kSecond);
BENCHMARK(ClockFrames)->Iterations(4)->Unit(benchmark::kSecond);
BENCHMARK(CommandToScreen)->Iterations(3)->Unit(benchmark::kSecond);

} // namespace
} // namespace Dravelin
