#pragma once

#include "protocol/results/GameResults.h"

namespace Dravelin::Results {

/// One vote that the player has decided on. Every try of it sends the same `RequestId` and `Value`, so that it counts
/// once however many answers are lost.
class RatingAttempt {
public:
    /// Throws unless `value` is 1 to 5.
    explicit RatingAttempt(int value) : Value(value) {
        if (value < 1 || value > 5)
            throw std::out_of_range("value");
    }

    const QUuid RequestId = QUuid::createUuid();
    const int Value;
    /// The backend has said that a vote is stored.
    bool Confirmed = false;
    std::optional<int> AcceptedValue;

    void Observe(const RatingStatus& status) {
        if (!status.HasVoted)
            return;
        Confirmed = true;
        AcceptedValue = status.Value;
    }
};

/// Counts down to the last moment of a vote. Only the backend's clock says when that is; the device's can neither
/// lengthen the time nor give any back.
class RatingClock {
public:
    /// `status` must answer a question; `requestStarted` is the Time::Real() at which that was sent.
    RatingClock(const RatingStatus& status, double requestStarted) : m_start(requestStarted) {
        if (!status.ServerNowUtc)
            throw std::invalid_argument("Server clock required.");
        m_seconds = double(status.ServerNowUtc->msecsTo(status.DeadlineUtc)) / 1000;
    }

    /// In seconds; 0 once it is over.
    double Remaining(double now) {
        m_observed = std::max(m_observed, now - m_start);
        return std::max(0., m_seconds - m_observed);
    }

private:
    double m_start;
    double m_seconds;
    double m_observed = 0;
};

} // namespace Dravelin::Results
