#pragma once

namespace Dravelin {

/// Counts the main thread's processor time while it lives: what the client does there, without the local servers and
/// the test itself.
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
