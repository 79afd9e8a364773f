#include "api/GemTurn.h"

namespace Dravelin {

namespace {

std::deque<Completion<GemTurn>> waiting;
bool isTaken = false;
quint64 count = 0;

void GrantNext() {
    if (isTaken || waiting.empty())
        return;
    isTaken = true;
    ++count;
    const Completion<GemTurn> next = std::move(waiting.front());
    waiting.pop_front();
    next.TrySet(GemTurn(&isTaken, [](const void*) {
        isTaken = false;
        GrantNext();
    }));
}

} // namespace

Completion<GemTurn> NextGemTurn() {
    Completion<GemTurn> turn;
    waiting.push_back(turn);
    GrantNext();
    return turn;
}

void WithGemTurn(std::function<void(GemTurn)> use) {
    const Completion<GemTurn> turn = NextGemTurn();
    if (turn.IsDone())
        use(turn.Result());
    else
        turn.Then([turn, use = std::move(use)] { use(turn.Result()); });
}

quint64 GemTurnCount() {
    return count;
}

} // namespace Dravelin
