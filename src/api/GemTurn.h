#pragma once

#include "core/Task.h"

namespace Dravelin {

/// The right to move the account's gems, which one call of this client holds at a time. The backend takes whole totals,
/// so a purchase or claim that overlapped with one would be undone. Every call that may change the balance takes a
/// turn first, and keeps it until its outcome is known:
///
///     const GemTurn turn = co_await NextGemTurn();
///
/// It passes on when its last copy is gone; a waiter that gives up loses nothing for the others. Main thread only.
using GemTurn = std::shared_ptr<const void>;

Completion<GemTurn> NextGemTurn();

/// Gives the turn to a call with callbacks, which keep it. A free turn is given inside this call.
void WithGemTurn(std::function<void(GemTurn turn)> use);

/// Moves on with every turn: a reading that lets others go ahead finds by it that the gems may have changed meanwhile.
quint64 GemTurnCount();

} // namespace Dravelin
