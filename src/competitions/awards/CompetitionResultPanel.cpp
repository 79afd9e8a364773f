#include "competitions/awards/CompetitionResultPanel.h"

#include "competitions/judging/CompetitionJson.h"
#include "competitions/lobby/PublicLobbyBridge.h"
#include "media/achievements/PublicCardImageMap.h"
#include "results/report/JudgingNeighbour.h"
#include "results/report/ResultsPresentation.h"

namespace Dravelin::Competitions {

using namespace Results::ResultsPresentation;

QML_COMPONENT(CompetitionResultPanel)

namespace {

QString TitleOf(const AwardRow& award) {
    if (const QString title = award.Title.value_or(QString()); !title.trimmed().isEmpty())
        return Clean(title);
    return award.ImageCode ? "کارت دستاورد" : "جایزه";
}

QString StatusOf(const AwardResult& result) {
    if (result.IsSettled() && result.Awards.isEmpty())
        return "نتیجه نهایی شد؛ جایزه‌گیرنده‌ای برای این بازی ثبت نشده است.";
    if (result.IsSettled())
        return "جوایز نهایی شده‌اند.";
    if (result.State == Stage::Judging)
        return "داوری در حال انجام است؛ امتیاز بازی تغییر نمی‌کند.";
    if (result.State == Stage::AwaitingJudging)
        return "نتیجه ثبت شده؛ شروع داوری در انتظار است.";
    return "جوایز در انتظار نهایی‌سازی هستند؛ دریافت جایزه هنوز تأیید نشده است.";
}

} // namespace

CompetitionAwardRow::CompetitionAwardRow(const AwardRow& award, const QString& recipient)
    : rank(award.Rank), name(Clean(recipient)), title(TitleOf(award)), diamonds(award.Diamonds),
      picture(award.ImageCode ? PublicCardImageMap::Own().Find(*award.ImageCode) : QString()),
      isGranted(award.IsGranted()) {}

void CompetitionResultPanel::Open(const CompetitionContext& account, QUuid game, QUuid competition,
                                  std::function<void()> openJudging) {
    Reset();
    m_account = account;
    m_game = game;
    m_competition = competition;
    m_openJudging = std::move(openJudging);
    show(element());
    Forget(Load());
}

void CompetitionResultPanel::Reset() {
    m_load.End();
    m_account.reset();
    m_openJudging = {};
    m_hasNames = m_isBalanceRead = false;
    m_rows.Set({});
    Publish(status, {});
    Publish(failed, false);
    Publish(isSettled, false);
    Publish(mayJudge, false);
}

void CompetitionResultPanel::OnFrame() {
    if (!(isSettled && m_hasNames) && m_nextLoad.Pass())
        Refresh();
}

void CompetitionResultPanel::Refresh() {
    if (m_account && !busy)
        Forget(Load());
}

void CompetitionResultPanel::Judge() const {
    if (m_openJudging)
        m_openJudging();
}

Task<> CompetitionResultPanel::Load() {
    const CompetitionContext account = *m_account;
    const Scope load = m_load.Begin(account.Ended());
    Publish(busy, true);
    const auto end = load.AtEnd([this] {
        Publish(busy, false);
        m_nextLoad.Pause();
    });
    const QString path = "public-competitions/" + m_competition.toString(QUuid::WithoutBraces) + "/result";
    const auto read = [id = m_competition](const Json& data) { return CompetitionJson::Result(data, id); };
    const auto result = co_await load(account.Competitions.Get(path, read, load.Token()));
    if (result.IsFailure() || result.Value().Game != m_game) {
        Publish(failed, true);
        Publish(
            status,
            "دریافت وضعیت جوایز انجام نشد؛ در انتظار نهایی‌سازی می‌ماند.");
        co_return;
    }
    const auto answer = co_await load(account.Client.Board(m_game, load.Token()));
    std::optional<Results::Scoreboard> board;
    if (answer.IsSuccess())
        board = answer.Value();
    else if (const auto local = Results::JudgingNeighbour::Current->TryLocal(account, m_game))
        board = local->Board;
    ShowResult(result.Value(), board);
}

void CompetitionResultPanel::ShowResult(const AwardResult& result, const std::optional<Results::Scoreboard>& board) {
    QList<CompetitionAwardRow> rows;
    for (const AwardRow& award : result.Awards) {
        const Results::ScoreRow* player = board ? board->Find(award.UserId) : nullptr;
        rows.append({award, player ? player->Name : "دریافت‌کنندهٔ جایزه"});
    }
    m_rows.Set(rows);
    m_hasNames = board.has_value();
    Publish(failed, false);
    Publish(status, StatusOf(result));
    Publish(isSettled, result.IsSettled());
    Publish(mayJudge, !board || !board->Find(m_account->UserId));
    if (isSettled && !std::exchange(m_isBalanceRead, true))
        PublicLobbyBridge::Active->RefreshBalance();
}

} // namespace Dravelin::Competitions
