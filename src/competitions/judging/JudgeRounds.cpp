#include "competitions/judging/JudgeRounds.h"

#include "competitions/judging/CompetitionJson.h"

namespace Dravelin::Competitions {

void JudgeRounds::Tick() {
    for (Kept& kept : m_kept) {
        JudgeSheet& sheet = *kept.sheet;
        const std::optional<JudgeState>& state = sheet.State();
        if (!state || sheet.HasPending() || Stage::IsBeforeResult(state->State))
            sheet.Tick();
        if (state && state->Final && !std::exchange(kept.isFinalTold, true))
            emit finalized(sheet.Competition, state->Game);
    }
}

bool JudgeRounds::MayGo(const JudgeSheet& sheet) {
    if (sheet.HasPending())
        return false;
    const std::optional<JudgeState>& state = sheet.State();
    if (sheet.IsAccessDenied() || !state)
        return !sheet.Busy();
    return state->Final || Stage::IsJudged(state->State) || (state->Deadline && sheet.Remaining() <= 0);
}

JudgeRounds::Kept& JudgeRounds::Keep(QUuid competition) {
    const auto found = std::ranges::find(m_kept, competition, [](const Kept& kept) { return kept.sheet->Competition; });
    if (found != m_kept.end())
        return *found;
    if (m_kept.size() >= MostSheets) {
        const auto old = std::ranges::find_if(m_kept, [](const Kept& kept) { return MayGo(*kept.sheet); });
        if (old == m_kept.end())
            throw std::runtime_error("Too many pending judge rounds.");
        m_kept.erase(old);
    }
    return m_kept.emplace_back(std::make_shared<JudgeSheet>(m_client, competition));
}

Task<JudgeRounds::SheetPtr> JudgeRounds::Open(QUuid competition) {
    const SheetPtr sheet = Keep(competition).sheet;
    co_await sheet->Pump(true);
    co_return sheet;
}

Task<bool> JudgeRounds::Begin(JudgeInvitation round, bool again, CancellationToken unwanted) {
    if (std::exchange(Keep(round.Competition).begun, round.Round) == round.Round && !again)
        co_return true;
    const Scope begin(this, m_client.Ended());
    const SheetPtr sheet = co_await begin(Open(round.Competition));
    const std::optional<JudgeState>& state = sheet->State();
    // The sheet may hear of the round later than the room.
    const bool isEarly = !state || (Stage::IsBeforeResult(state->State) && state->State != Stage::Judging);
    if (unwanted.stop_requested() || (isEarly && !sheet->IsAccessDenied())) {
        Keep(round.Competition).begun = {};
        co_return false;
    }
    if (state && state->Game == round.Game && state->Round == round.Round && sheet->Editable())
        emit opened(sheet);
    co_return true;
}

Task<> JudgeRounds::Discover() {
    constexpr int PagesAtOnce = 4;
    constexpr double Pause = 3;
    const Scope discovery = m_discovery.Begin(m_client.Ended());
    std::optional<QUuid> last;
    for (int page = 1;; ++page) {
        const QString after = last ? "&lastId=" + last->toString(QUuid::WithoutBraces) : QString();
        const auto found = co_await discovery(
            m_client.Get("public-competitions/judging/mine?count=50" + after, CompetitionJson::Mine));
        bool isLate = page % PagesAtOnce == 0;
        if (found.IsFailure()) {
            if (!CompetitionClient::IsUnknown(found.Error()))
                co_return;
            isLate = true;
        } else if (found.Value().Open) {
            if (co_await discovery(Begin(*found.Value().Open, true)))
                co_return;
            isLate = true;
        } else {
            if (!found.Value().Next)
                co_return;
            // A page that leads to itself is asked for again.
            isLate |= found.Value().Next == last;
            last = found.Value().Next;
        }
        if (isLate)
            co_await Delay(Pause, discovery.Token());
    }
}

} // namespace Dravelin::Competitions
