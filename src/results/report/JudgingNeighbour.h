#pragma once

#include "services/hub/ResultsClient.h"

namespace Dravelin::Results {

/// A result that the device has put together before the backend had its report.
struct LocalResult {
    Scoreboard Board;
    /// None when the user did not play.
    std::optional<PersonalResult> Mine;
};

/// What the results ask of public competitions and their judges. This class behaves as if there were none; their
/// feature derives from it and puts itself into `Current`.
class JudgingNeighbour {
public:
    virtual ~JudgingNeighbour() = default;

    /// The game's complete local result, if there is one for this account.
    virtual std::optional<LocalResult> TryLocal(const ResultsContext&, QUuid /*game*/) const { return std::nullopt; }
    /// The player is judging the game.
    virtual bool HasJudging(QUuid /*game*/) const { return false; }
    /// Looks for games that the player may judge.
    virtual void DiscoverJudging() {}

    virtual void OpenPublicResult(const ResultsContext&, QUuid /*game*/, QUuid /*competition*/) {}
    virtual void OpenOfficialResult(const ResultsContext&, QUuid /*game*/, int /*competition*/) {}

    /// Never null.
    static inline std::shared_ptr<JudgingNeighbour> Current = std::make_shared<JudgingNeighbour>();
};

} // namespace Dravelin::Results
