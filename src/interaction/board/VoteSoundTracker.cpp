#include "interaction/board/VoteSoundTracker.h"

namespace Dravelin::NewScenariosClient {

bool VoteSoundTracker::Observe(const InteractionProjection& projection) {
    if (projection.JournalPageOnly)
        return false;
    if (game != projection.GameInstanceId) {
        Clear();
        game = projection.GameInstanceId;
    }
    if (projection.Sequence <= sequence)
        return false;
    sequence = projection.Sequence;

    const QString round = RoundOf(projection);
    const auto& ui = projection.PublicState.Ui;
    const QMap<int, int>& votes = ui ? ui->Votes : projection.PublicState.Votes;
    const bool isNew = initialized && projection.Event && CountVote(*projection.Event, round, votes);
    if (counts.size() + votes.size() > MostCounts)
        counts.clear();
    for (const auto& [target, count] : votes.asKeyValueRange())
        counts[{round, target}] = count;
    initialized = true;
    return isNew;
}

QString VoteSoundTracker::RoundOf(const InteractionProjection& projection) {
    if (const auto& ui = projection.PublicState.Ui)
        if (const QString& round = ui->BallotId.isEmpty() ? ui->DangRoundId : ui->BallotId; !round.isEmpty())
            lastRound = round;
    if (!lastRound.isEmpty())
        return lastRound;
    return QString("%1:%2").arg(projection.PublicState.Day).arg(projection.Event ? projection.Event->Phase : QString());
}

bool VoteSoundTracker::CountVote(const InteractionScenarioEvent& event, const QString& round,
                                 const QMap<int, int>& votes) {
    const bool isVote = event.Kind == u"VoteCast" || event.Kind == u"VoteCount" || event.Kind == u"InquestVoteCast";
    if (!isVote || !event.Target)
        return false;
    const int count = event.Value.value_or(votes.value(*event.Target));
    return std::exchange(counts[{round, *event.Target}], count) < count && count > 0;
}

} // namespace Dravelin::NewScenariosClient
