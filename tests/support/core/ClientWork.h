#pragma once

namespace Dravelin {

/// Counts the main thread's processor time while it lives: what the client does there, without the test itself and what
/// the local servers answer. The servers' timers run in the client's frames, and count too.
class ClientWork {
public:
    ClientWork();
    ~ClientWork();

    /// All since the last call.
    static double TakeMilliseconds();

private:
    double m_start;
};

} // namespace Dravelin
