#pragma once

#include "protocol/interaction/InteractionProjection.h"

#include <QHash>

namespace Dravelin::NewScenariosClient {

/// Tells a vote that has just been cast from counts that are merely seen again, as after a lost link.
class VoteSoundTracker {
public:
    /// Whether the state adds a vote. The first one of a game only tells how matters stand.
    bool Observe(const InteractionProjection& projection);
    void Clear() { *this = {}; }

private:
    static constexpr qsizetype MostCounts = 512;

    QString RoundOf(const InteractionProjection& projection);
    bool CountVote(const InteractionScenarioEvent& event, const QString& round, const QMap<int, int>& votes);

    QUuid game;
    qint64 sequence = 0;
    bool initialized = false;
    /// The last round that had a name.
    QString lastRound;
    /// By round and target.
    QHash<std::pair<QString, int>, int> counts;
};

} // namespace Dravelin::NewScenariosClient
