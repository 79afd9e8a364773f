#include "results/votes/GameResultsBridge.h"

#include "game/board/GameSession.h"
#include "net/NetworkManager.h"
#include "results/report/GameResultsPanel.h"
#include "shell/UIManager.h"
#include "ui/Toast.h"

namespace Dravelin::Results {

QML_COMPONENT(GameResultsBridge)

void GameResultsBridge::OnCreated() {
    if (GameSession::instance)
        connect(GameSession::instance, &GameSession::resultsShown, this, &GameResultsBridge::OnResultShown);
}

void GameResultsBridge::OnResultShown() {
    const NetworkManager& network = *NetworkManager::instance;
    const QPointer<RoomConnection> room = network.roomConnection;
    const QUuid game = room ? room->roomDetail.roomIdentity : QUuid();
    if (!network.neighbours.management->IsOnSharedKernel(game))
        return ForgetRoom();

    // The results need no server any more: they stay when the link drops or the room is removed.
    m_isResultShown = [room] {
        return NetworkManager::instance && room && NetworkManager::instance->roomConnection == room &&
               NetworkManager::instance->phase == Phase::Resault && isShown(UIManager::instance->panelResault);
    };
    if (m_game != game) {
        m_game = game;
        m_wasOpened = false;
        resultsPage->Close();
        ratingPage->Close();
    }
    Publish(hasResult, true);
    if (const auto account = Account(); account && !m_wasOpened)
        Forget(ProbeAsync(*account, m_game, m_isResultShown));
}

void GameResultsBridge::ForgetRoom() {
    m_probe.End();
    m_isResultShown = {};
    Publish(hasResult, false);
}

Task<> GameResultsBridge::ProbeAsync(ResultsContext account, QUuid game, Validity valid) {
    const Scope probe = m_probe.Begin(account.Ended());
    // A judge first ends his sheet.
    const auto mayShow = [&] { return valid() && !JudgingNeighbour::Current->HasJudging(game); };
    for (const double delay : {0, 1, 2, 4, 8, 15}) {
        if (delay > 0)
            co_await Delay(delay, probe.Token());
        if (!mayShow())
            co_return;
        if (const auto local = JudgingNeighbour::Current->TryLocal(account, game)) {
            Show(account, local->Board, true);
            co_return;
        }
        const ApiResult<Scoreboard> board = co_await probe(account.Client.Board(game, probe.Token()));
        if (!mayShow())
            co_return;
        if (board.IsSuccess()) {
            Show(account, board.Value(), true);
            co_return;
        }
        if (const qint64 status = board.Error().HttpStatus; status == 401 || status == 403)
            co_return;
    }
}

void GameResultsBridge::NotifyLocalResult(const QUuid& game) {
    if (game != m_game || m_wasOpened || !IsResultShown() || JudgingNeighbour::Current->HasJudging(game))
        return;
    const auto account = Account();
    const auto local = account ? JudgingNeighbour::Current->TryLocal(*account, game) : std::nullopt;
    if (!local)
        return;
    m_probe.End();
    Show(*account, local->Board, true);
}

void GameResultsBridge::OpenResult() {
    if (!IsResultShown())
        return;
    m_probe.End();
    if (const auto account = AccountOrNotice())
        Show(*account, {}, false);
}

void GameResultsBridge::Show(const ResultsContext& account, std::optional<Scoreboard> ready, bool isAutomatic) {
    m_wasOpened = true;
    ratingPage->Close();
    const auto offerVote = [this, valid = m_isResultShown](QUuid game) {
        if (!IsRated(game))
            OpenRating(game, valid);
    };
    Panel().OpenGame(account, m_game, std::move(ready), m_isResultShown,
                     isAutomatic ? std::function<void(QUuid)>(offerVote) : nullptr);
}

void GameResultsBridge::OpenHistory() {
    m_probe.End();
    const auto account = AccountOrNotice();
    if (!account)
        return;
    ratingPage->Close();
    Panel().OpenHistory(*account);
    JudgingNeighbour::Current->DiscoverJudging();
}

void GameResultsBridge::OpenRating(const QUuid& game, const Validity& valid) {
    const auto account = Account();
    if (!account || (valid && !valid()))
        return;
    ratingPage->Make();
    componentOf<GameRatingPanel>(ratingPage->Element())
        ->Open(*account, game, AttemptFor(game), [this, game](int value) { return Remember(game, value); }, valid);
}

GameResultsPanel& GameResultsBridge::Panel() {
    resultsPage->Make();
    GameResultsPanel& panel = *GameResultsPanel::instance;
    panel.RequestRating = [this](QUuid game) { OpenRating(game); };
    return panel;
}

std::optional<ResultsContext> GameResultsBridge::AccountOrNotice() {
    const auto account = Account();
    if (!account)
        Toast::Show("برای دیدن نتیجه‌ها وارد حساب شوید.");
    return account;
}

std::optional<ResultsContext> GameResultsBridge::Account() {
    if (!m_account || !m_account->IsCurrent()) {
        m_attempts.clear();
        m_account = ResultsContext::ReadCurrent();
    }
    return m_account;
}

GameRatingPanel::AttemptPtr GameResultsBridge::AttemptFor(const QUuid& game) const {
    const auto kept = std::ranges::find(m_attempts, game, &KeptAttempt::game);
    return kept == m_attempts.end() ? nullptr : kept->attempt;
}

bool GameResultsBridge::IsRated(const QUuid& game) const {
    const auto attempt = AttemptFor(game);
    return attempt && attempt->Confirmed;
}

/// An attempt whose outcome is not known is never given up, since its vote may only be sent again as it was.
GameRatingPanel::AttemptPtr GameResultsBridge::Remember(const QUuid& game, int value) {
    if (!m_account || !m_account->IsCurrent())
        return nullptr;
    if (const auto attempt = AttemptFor(game))
        return attempt;
    if (m_attempts.size() >= MostAttempts) {
        const auto settled =
            std::ranges::find_if(m_attempts, [](const KeptAttempt& kept) { return kept.attempt->Confirmed; });
        if (settled == m_attempts.end())
            return nullptr;
        m_attempts.erase(settled);
    }
    m_attempts.append({game, std::make_shared<RatingAttempt>(value)});
    return m_attempts.last().attempt;
}

} // namespace Dravelin::Results
