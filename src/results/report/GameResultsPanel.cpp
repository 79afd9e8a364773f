/*
 * Fills and drives the window that shows either one finished game or the list of past games.
 * Opening clears the old state and then starts LoadGame or LoadHistory, which leave their answers
 * in m_board and m_mine, or in m_history. Render makes the rows of the chosen tab from the first
 * two, so changing tabs needs no new request. Both kinds of load share the row list, the m_load
 * scope and the busy flag, which holds off tab changes and further loads. OnFrame closes the
 * window when its context lapses and quietly refreshes a public game until its prizes are settled.
 */
#include "results/report/GameResultsPanel.h"

#include "protocol/results/ResultsJson.h"
#include "results/report/ResultsPresentation.h"

#include <QLocale>

namespace Dravelin::Results {

using namespace ResultsPresentation;

QML_COMPONENT(GameResultsPanel)

namespace {

constexpr auto Separator = " · ";

ResultRow RowOf(qint64 id, const QString& title, const QString& detail, const QString& value) {
    return {.id = QString::number(id),
            .title = Short(Clean(title), 48),
            .detail = detail.isEmpty() ? "" : Short(Clean(detail), 96),
            .value = value};
}

// Builds the detail line from the parts that apply. A winner with award rank 2, a card without a
// title, 5 diamonds and a pending grant gets five parts; a player with no award and no known grant
// state gets one.
QString Describe(const ScoreRow& player) {
    QStringList parts{player.Winner ? "برنده" : "بازیکن"};
    if (player.AwardRank)
        parts += "جایگاه جایزه " + Number(*player.AwardRank);
    // A title that is not blank takes the place of the card text, while the diamonds are added
    // beside either.
    if (const auto& award = player.Award) {
        // The mark keeps the gems behind a title in Latin letters.
        if (const QString title = award->Title.value_or(QString()); !title.trimmed().isEmpty())
            parts += Clean(title) + "\u200F";
        else if (award->CardId)
            parts += "کارت جایزه";
        if (award->Diamonds > 0)
            parts += Number(award->Diamonds) + " الماس";
    }
    if (player.GrantState == "Pending")
        parts += "جایزه در انتظار";
    else if (player.GrantState == "Granted")
        parts += "جایزه ثبت شد";
    return parts.join(Separator);
}

/// A number in a sentence; the mark keeps a minus on the left of its digits.
QString SignedNumber(qint64 value) {
    return (value < 0 ? "\u200E" : "") + Number(value);
}

QString Describe(const ScoreLine& line) {
    // This kind of line must carry a Basis with both Peak and Cap, as all three are dereferenced
    // here.
    if (line.Kind == "proportional")
        return Side(line.Side) + Separator + "پیک " + Number(*line.Basis->Peak) + " از سقف " + Number(*line.Basis->Cap);
    return Side(line.Side) + Separator + "تعداد " + Number(line.Count) + Separator + "امتیاز واحد " +
           SignedNumber(line.Unit);
}

ResultRow RowOf(const HistoryEntry& entry) {
    const ResultGame& game = entry.Game;
    const QString role = entry.Role == "god" ? "گرداننده" : "بازیکن";
    // The cursor becomes the row id, by which Select finds the entry again. The C locale keeps the
    // digits Latin, and the line break puts the local date above the time.
    ResultRow row = RowOf(entry.Cursor, Scenario(game.ScenarioId), Kind(game.Kind) + Separator + role,
                          QLocale::c().toString(game.EndedUtc.toLocalTime(), "yyyy/MM/dd\nHH:mm"));
    row.scenario = game.ScenarioId;
    row.opens = true;
    return row;
}

} // namespace

// Neither view nor busy is reset here: Open publishes the view, and the AtEnd handlers of the two
// loads lower busy.
void GameResultsPanel::Reset() {
    m_load.End();
    m_refresh.End();
    m_account.reset();
    m_valid = {};
    m_closed = {};
    m_game = {};
    m_board.reset();
    m_mine.reset();
    m_history.clear();
    m_page.reset();
    m_next.reset();
    m_rows.Set({});
    Publish(status, {});
    Publish(summary, {});
    Publish(subtitle, {});
    Publish(failed, false);
    Publish(isOutsider, false);
    Publish(canRate, false);
    Publish(hasOlder, false);
}

// The context must be taken by value: ShowHistory, Close and Select pass on *m_account, which
// Reset destroys before the new one is stored.
void GameResultsPanel::Open(ResultsContext account, View first) {
    Reset();
    m_account = std::move(account);
    Publish(view, first);
    show(element());
}

void GameResultsPanel::OpenGame(ResultsContext account, QUuid id, std::optional<Scoreboard> ready,
                                std::function<bool()> valid, std::function<void(QUuid)> onClose) {
    Open(std::move(account), Board);
    // These fields are set after Open, whose Reset would clear them, and before IsCurrent, which
    // asks m_valid. A context that has already lapsed closes the window without calling onClose.
    m_game = id;
    m_valid = std::move(valid);
    m_closed = std::move(onClose);
    if (IsCurrent())
        Forget(LoadGame(std::move(ready)));
    else
        CloseSilently();
}

void GameResultsPanel::OpenHistoryPage(ResultsContext account, qint64 cursor) {
    Open(std::move(account), History);
    if (IsCurrent())
        Forget(LoadHistory(cursor));
    else
        CloseSilently();
}

void GameResultsPanel::CloseSilently() {
    Reset();
    hide(element());
}

/// What is to be told must be known before the window forgets it.
void GameResultsPanel::Close() {
    // Outside the history view, m_page is set only for a game chosen from the history, so closing
    // leads back to that same page.
    if (IsCurrent() && view != History && m_page)
        return OpenHistoryPage(*m_account, *m_page);
    // The callback is dropped when the context has lapsed, when no scoreboard has arrived, or when
    // the player is not on it.
    const bool hasPlayed = IsCurrent() && m_board && m_board->Find(m_account->UserId);
    const std::function<void(QUuid)> closed = hasPlayed ? m_closed : nullptr;
    const QUuid game = m_game;
    CloseSilently();
    // Called last, so the callback finds the window already reset and nothing after it can undo
    // what it does.
    if (closed)
        closed(game);
}

void GameResultsPanel::ShowTab(int tab) {
    if (!IsCurrent() || busy || tab == view || view == History)
        return;
    Publish(view, tab);
    m_rows.Set({});
    // Without a scoreboard, as after a failed load, the tab changes but its list stays empty and
    // the status text stands.
    if (m_board)
        Render();
}

void GameResultsPanel::ShowHistory() {
    if (IsCurrent())
        OpenHistory(*m_account);
}

void GameResultsPanel::ShowOlder() {
    // The older page replaces the one shown. The cursor is passed by value, since LoadHistory
    // resets m_next before it sends the request.
    if (IsCurrent() && !busy && m_next)
        Forget(LoadHistory(*m_next));
}

void GameResultsPanel::Refresh() {
    if (!IsCurrent() || busy)
        return;
    // Refreshing the history goes back to its newest page, whichever page was shown. A game is
    // loaded without a ready scoreboard, so that it is requested anew.
    if (view == History)
        Forget(LoadHistory(NewestPage));
    else
        Forget(LoadGame({}));
}

void GameResultsPanel::Rate() {
    // RequestRating may be unset, and calling an empty std::function throws.
    if (IsCurrent() && !busy && canRate && RequestRating)
        RequestRating(m_game);
}

void GameResultsPanel::Select(const QString& row) {
    if (!IsCurrent())
        return;
    // What the id means depends on the view: a cursor in the history, -1 or -2 for the competition
    // rows of a scoreboard. A player's row with id 57 matches no branch, so choosing it does
    // nothing.
    const qint64 id = row.toLongLong();
    JudgingNeighbour& competitions = *JudgingNeighbour::Current;
    if (view == History) {
        const auto entry = std::ranges::find(m_history, id, &HistoryEntry::Cursor);
        if (entry == m_history.end())
            return;
        // OpenGame resets m_page, so the cursor is kept aside and put back for Close to use. The
        // entry lies in m_history, which is emptied too, and must not be used after that call.
        const auto page = m_page;
        OpenGame(*m_account, entry->Game.Id);
        m_page = page;
    } else if (m_board && id == PublicCompetition) {
        competitions.OpenPublicResult(*m_account, m_game, m_board->Game.PublicCompetitionId.value());
    } else if (m_board && id == OfficialCompetition) {
        competitions.OpenOfficialResult(*m_account, m_game, m_board->Game.OfficialCompetitionId.value());
    }
}

void GameResultsPanel::OnFrame() {
    // Pass is asked last, only when a refresh could really start in this frame.
    if (m_account && !IsCurrent())
        CloseSilently();
    else if (MayChange() && !busy && !m_isRefreshing && m_nextRefresh.Pass())
        Forget(RefreshQuietly());
}

/// The prizes of a public competition come after its scores.
bool GameResultsPanel::MayChange() const {
    // A public game without any PublicState also counts as unsettled, because an empty optional
    // differs from every value. Games of other kinds are never refreshed by themselves.
    return m_board && m_board->Game.Kind == "public" &&
           (m_board->Game.LocalOnly || m_board->Game.PublicState != "Settled");
}

void GameResultsPanel::Fail(const QString& reason) {
    Publish(failed, true);
    Publish(status, reason);
}

Scope GameResultsPanel::Begin() {
    // A quiet refresh still under way is ended first, as it writes the same scoreboard and
    // personal result as a load. m_account must be set by now.
    m_refresh.End();
    const Scope load = m_load.Begin(m_account->Ended());
    Publish(busy, true);
    Publish(failed, false);
    Publish(status, "در حال دریافت اطلاعات…");
    m_rows.Set({});
    return load;
}

Task<> GameResultsPanel::LoadGame(std::optional<Scoreboard> ready) {
    const Scope load = Begin();
    // No path out of this method lowers busy itself; the early returns below all rely on this
    // handler.
    const auto reset = load.AtEnd([this] {
        Publish(busy, false);
        m_nextRefresh.Pause();
    });
    m_board.reset();
    m_mine.reset();
    // A copy in the coroutine's frame outlives the waits, during which Reset may clear m_account.
    const ResultsContext account = *m_account;
    if (!ready) {
        const auto answer = co_await load(account.Client.Board(m_game, load.Token()));
        if (answer.IsFailure()) {
            // When the request fails, a result held by the competitions is shown instead, and the
            // error only if there is none.
            if (!TakeLocal())
                Fail(Error(answer.Error(), false));
            co_return;
        }
        ready = answer.Value();
    }
    m_board = std::move(ready);
    // A local-only scoreboard takes its personal part from the same local source. Without a local
    // result the load goes on and asks for the personal part below.
    if (m_board->Game.LocalOnly && TakeLocal())
        co_return;
    // Shows the scoreboard before the personal part is there. The status must follow, since Render
    // publishes its own.
    Render();
    Publish(status, "در حال دریافت جزئیات شخصی…");
    // A failure is stored too, not reported here: Render reads a 403 as an outsider, and
    // PrivateRows tells of the error on the private tabs.
    m_mine = co_await load(account.Client.Mine(m_game, account.UserId, load.Token()));
    if (m_mine->IsSuccess()) {
        try {
            ResultsJson::Match(*m_board, m_mine->Value());
        } catch (const JsonError&) {
            // A personal result that contradicts the scoreboard is dropped while the scoreboard
            // stays. Returning without Render keeps the message below from being overwritten.
            m_mine.reset();
            Publish(status, "نمایش اطلاعات انجام نشد؛ دوباره تلاش کنید.");
            co_return;
        }
    }
    Render();
}

bool GameResultsPanel::TakeLocal() {
    const auto local = JudgingNeighbour::Current->TryLocal(*m_account, m_game);
    if (!local)
        return false;
    m_board = local->Board;
    // A missing personal part is stored as a 403 failure, so that Render treats the player as an
    // outsider, just as after such an answer to a request.
    if (local->Mine)
        m_mine = ApiResult<PersonalResult>::Ok(*local->Mine);
    else
        m_mine = ApiError(ApiErrorKind::Http, "No private player result.", 403);
    Render();
    return true;
}

/// Keeps what is shown unless everything about the game has arrived anew.
Task<> GameResultsPanel::RefreshQuietly() {
    const Scope refresh = m_refresh.Begin(m_account->Ended());
    // Keeps OnFrame from starting a second refresh while this one waits.
    m_isRefreshing = true;
    const auto reset = refresh.AtEnd([this] { m_isRefreshing = false; });
    const ResultsContext account = *m_account;
    const auto board = co_await refresh(account.Client.Board(m_game, refresh.Token()));
    if (board.IsFailure())
        co_return;
    const auto mine = co_await refresh(account.Client.Mine(m_game, account.UserId, refresh.Token()));
    // A 403 is a proper answer for someone who did not play, so it is taken over; other failures
    // leave the old state.
    if (mine.IsFailure() && mine.Error().HttpStatus != 403)
        co_return;
    // If this throws, neither field has been assigned yet, so the old pair stays together.
    if (mine.IsSuccess())
        ResultsJson::Match(board.Value(), mine.Value());
    m_board = board.Value();
    m_mine = mine;
    Render();
}

Task<> GameResultsPanel::LoadHistory(qint64 cursor) {
    const Scope load = Begin();
    const auto reset = load.AtEnd([this] {
        // m_next is reset before the request, so a failed load ends with no older page on offer.
        Publish(hasOlder, m_next.has_value());
        Publish(busy, false);
    });
    m_page = cursor;
    m_next.reset();
    m_history.clear();
    Publish(subtitle, "بازی‌های کامل؛ تازه‌ترین نتیجه‌ها در ابتدا");
    Publish(summary, {});
    const ResultsContext account = *m_account;
    const auto answer = co_await load(account.Client.History(cursor, load.Token()));
    if (answer.IsFailure()) {
        Fail(Error(answer.Error(), false));
        co_return;
    }
    m_next = answer.Value().Next;
    m_history = answer.Value().Items;
    QList<ResultRow> rows;
    for (const HistoryEntry& entry : m_history)
        rows += RowOf(entry);
    m_rows.Set(rows);
    Publish(status, rows.isEmpty() ? "هنوز نتیجه‌ای برای این حساب ثبت نشده است."
                                   : "برای مشاهدهٔ نتیجه، بازی را انتخاب کنید.");
    Publish(summary, "در این صفحه " + Number(rows.size()) + " بازی");
}

void GameResultsPanel::Render() {
    const ResultGame& game = m_board->Game;
    Publish(subtitle, Scenario(game.ScenarioId) + Separator + Kind(game.Kind));
    // The failure flag and the status are published before the rows are made, because PrivateRows
    // may replace both.
    Publish(failed, false);
    Publish(isOutsider, m_mine && m_mine->IsFailure() && m_mine->Error().HttpStatus == 403);
    // A personal result without a Player belongs to the game's host, who cannot rate. Until m_mine
    // arrives, this and isOutsider are both false.
    Publish(canRate, m_mine && m_mine->IsSuccess() && m_mine->Value().Player);
    if (game.LocalOnly)
        Publish(
            status,
            "نتیجه و آمار از گیم‌سرور دریافت شده؛ جوایز در انتظار تأیید وب هستند.");
    else
        Publish(status,
                game.Kind == "public" ? "وضعیت جوایز: " + PublicState(game.PublicState.value_or(QString())) : "");
    if (view != Board) {
        m_rows.Set(PrivateRows());
        return;
    }
    Publish(summary, "جدول امتیاز بازی؛ ترتیب جوایز جداگانه تعیین می‌شود.");
    m_rows.Set(BoardRows());
}

QList<ResultRow> GameResultsPanel::BoardRows() const {
    QList<ResultRow> rows;
    // The negative ids set these rows apart from the players for Select, which opens the matching
    // competition.
    const auto addCompetition = [&](qint64 id, const char* title, const char* detail) {
        ResultRow row = RowOf(id, title, detail, {});
        row.opens = true;
        rows += row;
    };
    const ResultGame& game = m_board->Game;
    if (game.PublicCompetitionId)
        addCompetition(PublicCompetition, "جوایز رقابت و داوری", "مشاهدهٔ جایگاه جوایز و برگهٔ گردانندگان");
    if (game.OfficialCompetitionId)
        addCompetition(OfficialCompetition, "وضعیت رقابت رسمی",
                       "آرشیو، پذیرش امتیاز و رتبه‌بندی رویداد");
    for (const ScoreRow& player : m_board->Players) {
        ResultRow row = RowOf(player.UserId, player.Name, Describe(player), Number(player.Score));
        row.rank = Number(player.Rank);
        row.picture = "avatar/" + Number(player.AvatarId);
        row.isOwn = player.UserId == m_account->UserId;
        rows += row;
    }
    return rows;
}

// Besides returning rows it publishes the summary, and the status where there is something to say.
// A missing or failed personal result gives an empty list and the failure text; a host gets a
// single row with his time present.
QList<ResultRow> GameResultsPanel::PrivateRows() {
    Publish(summary, "این جزئیات فقط برای حساب خودتان نمایش داده می‌شود.");
    if (!m_mine || m_mine->IsFailure()) {
        Fail(m_mine ? Error(m_mine->Error(), true) : "جزئیات شخصی هنوز دریافت نشده است.");
        return {};
    }
    const PersonalResult& mine = m_mine->Value();
    if (!mine.Player) {
        Publish(status,
                "حضور شما در این بازی به‌عنوان گرداننده ثبت شده است.");
        return {RowOf(0, "مدت حضور متصل", "دقیقه:ثانیه", Duration(mine.PresenceSeconds()))};
    }
    if (view == Statistics)
        return StatisticRows(*mine.Player);
    Publish(summary, "امتیاز کل شما: " + SignedNumber(mine.Player->Score) + Separator + "جزئیات خصوصی");
    if (mine.Player->Lines.isEmpty())
        Publish(status, "در این بازی امتیازی برای شما ثبت نشده است.");
    return ScoreRows(*mine.Player);
}

QList<ResultRow> GameResultsPanel::ScoreRows(const PlayerResult& player) const {
    QList<ResultRow> rows;
    for (const ScoreLine& line : player.Lines) {
        const bool isAbility = line.Rule == "ability-success";
        const QString title =
            isAbility ? Ability(m_board->Game.ScenarioId, line.Ability.value_or(QString())) : Rule(line.Rule);
        // The row count so far serves as the id, because one rule may occur in several lines: the
        // third line gets 2.
        rows += RowOf(rows.size(), title, Describe(line), Number(line.Subtotal));
    }
    return rows;
}

QList<ResultRow> GameResultsPanel::StatisticRows(const PlayerResult& player) {
    QList<ResultRow> rows;
    for (const std::string_view key : StatKeys) {
        const qint64 value = player.Statistics[key];
        // The length is passed along because a string_view need not end in a null character.
        const QString name = QString::fromLatin1(key.data(), qsizetype(key.size()));
        // The key's ending decides the format: those ending in Seconds are shown as a duration,
        // the others as a plain number.
        ResultRow row = RowOf(rows.size(), Stat(name), {}, key.ends_with("Seconds") ? Duration(value) : Number(value));
        row.picture = "statistic/" + name;
        rows += row;
    }
    return rows;
}

} // namespace Dravelin::Results
