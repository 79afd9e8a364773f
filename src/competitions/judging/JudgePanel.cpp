#include "competitions/judging/JudgePanel.h"

#include "results/report/JudgingNeighbour.h"
#include "results/report/ResultsPresentation.h"

namespace Dravelin::Competitions {

QML_COMPONENT(JudgePanel)

void JudgePanel::Open(CompetitionContext account, const std::shared_ptr<JudgeSheet>& sheet, QUuid game,
                      std::function<void()> onClose) {
    Reset();
    m_account = std::move(account);
    m_sheet = sheet;
    m_game = game;
    m_closed = std::move(onClose);
    m_isReview = Stage::IsJudged(sheet->State()->State);
    connect(sheet.get(), &JudgeSheet::Changed, this, &JudgePanel::ShowRatings);
    show(element());
    ShowCandidates();
    ShowRatings();
}

void JudgePanel::Close() {
    const std::function<void()> closed = m_closed;
    hide(element());
    if (closed)
        closed();
}

void JudgePanel::Reset() {
    m_names.End();
    if (m_sheet)
        m_sheet->disconnect(this);
    m_sheet.reset();
    m_account.reset();
    m_game = {};
    m_closed = {};
    m_candidates.clear();
    m_hasNames = false;
    m_rows.Set({});
}

void JudgePanel::OnFrame() {
    if (m_sheet)
        ShowSheet();
}

void JudgePanel::ShowSheet() {
    Publish(remaining, int(std::ceil(m_sheet->Remaining())));
    Publish(
        status,
        m_hasNames
            ? m_sheet->Status()
            : "برای داوری، نام بازیکنان باید دریافت شود؛ اگر نمایش داده نشد تازه‌سازی کنید.");
    Publish(canRate, m_sheet->Editable());
    Publish(canFinalize, m_hasNames && canRate && !m_candidates.isEmpty());
    Publish(isFinal, m_sheet->State()->Final);
    Publish(busy, m_sheet->Busy());
}

void JudgePanel::ShowCandidates() {
    m_candidates = m_sheet->State()->Candidates;
    QList<JudgeRow> rows;
    for (auto candidate = m_candidates.begin(); candidate != m_candidates.end(); ++candidate)
        rows.append({.userId = candidate.key(), .gameScore = candidate.value()});
    std::ranges::sort(rows, {}, [](const JudgeRow& row) { return std::pair(-qint64(row.gameScore), row.userId); });
    m_rows.Set(rows);
    m_hasNames = false;
    Forget(LoadNamesAsync());
}

void JudgePanel::ShowRatings() {
    // The round may have begun while the window was open, and named its candidates only then.
    if (m_candidates != m_sheet->State()->Candidates)
        ShowCandidates();
    QList<JudgeRow> rows = m_rows.Records();
    for (JudgeRow& row : rows)
        row.rating = m_sheet->Choices().value(row.userId);
    m_rows.Set(rows);
    ShowSheet();
}

void JudgePanel::Rate(int user, int value) {
    const int index = m_rows.IndexOf(user);
    if (!m_sheet || index < 0)
        return;
    const JudgeRow& row = m_rows.Records()[index];
    if (!row.name.isEmpty() && row.rating != value)
        m_sheet->Select(user, value);
}

void JudgePanel::Clear(int user) {
    if (m_sheet)
        m_sheet->Clear(user);
}

void JudgePanel::Finalize() {
    if (!m_sheet || !canFinalize)
        return;
    m_sheet->RequestFinal();
    m_sheet->Tick();
}

void JudgePanel::Refresh() {
    if (m_sheet && !m_sheet->Busy())
        Forget(RefreshAsync());
}

Task<> JudgePanel::RefreshAsync() {
    const Scope refresh = m_names.Begin(m_account->Ended());
    co_await refresh(m_sheet->Pump(true));
    if (!m_hasNames)
        co_await LoadNamesAsync();
}

Task<> JudgePanel::LoadNamesAsync() {
    constexpr double Pause = 3;
    const CompetitionContext account = *m_account;
    const Scope load = m_names.Begin(account.Ended());
    // A round is too short to wait for the judge to ask again, and may still be to come.
    for (;; co_await Delay(Pause, load.Token())) {
        const auto board = co_await load(account.Client.Board(m_game, load.Token()));
        if (board.IsSuccess())
            ShowNames(board.Value());
        else if (const auto local = Results::JudgingNeighbour::Current->TryLocal(account, m_game))
            ShowNames(local->Board);
        if (m_hasNames || !Stage::IsBeforeResult(m_sheet->State()->State))
            co_return;
    }
}

void JudgePanel::ShowNames(const Results::Scoreboard& board) {
    QList<JudgeRow> rows = m_rows.Records();
    m_hasNames = true;
    for (JudgeRow& row : rows) {
        const Results::ScoreRow* player = board.Find(row.userId);
        m_hasNames = player && player->Score == row.gameScore;
        if (!m_hasNames)
            break;
        row.name = Results::ResultsPresentation::Clean(player->Name);
        row.picture = QString("avatar/%1").arg(player->AvatarId);
    }
    m_rows.Set(rows);
    ShowSheet();
}

} // namespace Dravelin::Competitions
