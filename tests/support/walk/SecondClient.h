#pragma once

#include "tests/support/walk/ClientWalk.h"

#include <QProcess>

namespace Dravelin {

/// A client in a process of its own, which dies there. It lives on the servers and the device of the test that starts
/// it, so that test shows no client of its own meanwhile; what it does stands in a disabled test of the same program.
class SecondClient {
public:
    SecondClient(ClientWalk& walk, const QString& test, const Json& errand);

    /// Kills the client once the condition holds, unless it dies before. Throws when it ended in another way.
    void AwaitDeath(const std::function<bool()>& isTime);

    /// That disabled test calls this first, and gets its errand.
    static Json TakeOver(ClientWalk& walk);

private:
    ClientWalk& m_walk;
    QProcess m_process;
};

} // namespace Dravelin
