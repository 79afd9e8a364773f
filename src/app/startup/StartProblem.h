#pragma once

#include <QString>

namespace Dravelin {

/// Whether there is anywhere to open a window.
bool HasDisplay();

/// Thrown by what runs before the game's window opens.
struct StartProblem {
    enum Kind { Usage, Settings, DataFolder, Running };

    /// One line for a terminal.
    QString reason;
    Kind kind = Usage;
};

/// Prints the reason. Whoever started the client by its icon sees no terminal, and reads in a small window what to do.
void Tell(const StartProblem& problem, int argc, char** argv);

} // namespace Dravelin
