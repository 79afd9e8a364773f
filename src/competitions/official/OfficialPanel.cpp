#include "competitions/official/OfficialPanel.h"

#include "account/ShopCatalogPolicy.h"
#include "competitions/lobby/PublicLobbyBridge.h"
#include "competitions/prizes/PublicPrizeDraft.h"
#include "core/Contract.h"
#include "results/report/ResultsPresentation.h"

namespace Dravelin::Competitions {

QML_COMPONENT(OfficialPanel)

namespace {

using Results::ResultRow;
using Results::ResultsPresentation::Clean;

constexpr Contract Answers;

struct Option {
    int competitionId = 0;
    QString title;
    QDateTime endAtUtc;
    RECORD(competitionId | AtLeast(1), title | UpTo(200), endAtUtc | UpTo(64))

    ResultRow Row() const {
        return {.id = QString::number(competitionId),
                .title = Clean(title),
                .detail = "پایان: " + endAtUtc.toLocalTime().toString("yyyy/MM/dd HH:mm"),
                .opens = true};
    }
};

struct Options {
    int creatorUserId = 0;
    int serverId = 0;
    QList<Option> options;
    bool hasMore = false;
    RECORD(creatorUserId, serverId, options | UpTo(OfficialApi::PageSize) | Distinct(&Option::competitionId), hasMore)
};

struct GameStatus {
    int competitionId = 0;
    QUuid gameGuid;
    QString archiveState;
    std::optional<bool> competitiveResultAccepted;
    RECORD(competitionId, gameGuid, archiveState | OneOf("Pending", "Archived"), competitiveResultAccepted)

    std::string_view Contradiction() const {
        return archiveState == "Archived" && !competitiveResultAccepted ? "does not say what became of the result" : "";
    }
};

QString StatusText(const GameStatus& status) {
    if (status.archiveState == "Pending")
        return "گزارش این بازی در انتظار ثبت نهایی است.";
    return *status.competitiveResultAccepted
               ? "آرشیو و پذیرش امتیاز رسمی این بازی تأیید شده؛ به‌روزرسانی رتبه‌ها ممکن است زمان ببرد."
               : "بازی آرشیو شد، اما امتیاز آن برای رویداد رسمی پذیرفته نشده است.";
}

ResultRow RowOf(const OfficialRank& rank, bool isWinner, int viewer) {
    QString detail = QString("تعداد بازی: %1").arg(rank.Games);
    if (isWinner && !rank.Prize.value_or(QString()).isEmpty())
        detail += " · جایزهٔ رویداد ثبت شده";
    return {.id = QString::number(rank.UserId),
            .title = Clean(rank.Name),
            .detail = detail,
            .value = QString::number(rank.Score),
            .rank = QString::number(rank.Rank),
            .picture = ShopCatalogPolicy::Key(CustomizationGroup::Avatar, rank.Avatar),
            .isOwn = rank.UserId == viewer};
}

} // namespace

void OfficialPanel::OpenChoices(const ResultsContext& account, PublicLobbyBridge& bridge, Choose selected) {
    Open(account, bridge);
    m_choose = std::move(selected);
    Publish(selecting, true);
    Publish(title, "انتخاب رقابت رسمی");
    Publish(subtitle, "فقط رویدادهای مجاز همین حساب و گیم‌سرور");
    m_pages.Refresh();
}

void OfficialPanel::OpenResult(const ResultsContext& account, PublicLobbyBridge& bridge, const QUuid& game,
                               int competition, const QString& name) {
    Open(account, bridge);
    m_game = game;
    m_competition = competition;
    Publish(title, name.isEmpty() ? QString("رقابت رسمی %1").arg(competition) : Clean(name));
    Publish(subtitle, "رتبهٔ تجمعی رویداد؛ مستقل از امتیاز یک بازی");
    m_pages.Refresh();
}

void OfficialPanel::Open(const ResultsContext& account, PublicLobbyBridge& bridge) {
    Clear();
    m_owner = account;
    m_host = &bridge;
    show(element());
}

void OfficialPanel::Clear() {
    m_pages.Clear();
    m_gameLoad.End();
    m_owner.reset();
    m_host.clear();
    m_choose = {};
    m_game = {};
    m_rows.Set({});
    Publish(selecting, false);
    Publish(winners, false);
    Publish(summary, {});
}

void OfficialPanel::OnFrame() {
    if (selecting && !(m_host->IsCurrent() && m_host->isOfficialSelected))
        Close();
}

void OfficialPanel::Switch(bool toWinners) {
    if (m_pages.IsLoading() || selecting)
        return;
    Publish(winners, toWinners);
    m_pages.Refresh();
}

void OfficialPanel::Select(const QString& id) {
    const int row = m_rows.IndexOf(id);
    if (!selecting || row < 0)
        return;
    const auto choose = m_choose;
    const QString name = m_rows.Records()[row].title;
    Close();
    choose(id.toInt(), name);
}

Task<> OfficialPanel::Load(PagedLoad::Part part) {
    if (!m_owner || !m_owner->IsCurrent())
        co_return;
    const auto load = m_pages.Begin(part, m_owner->Ended());
    if (part == PagedLoad::First) {
        m_rows.Set({});
        m_allWinners.reset();
    }
    m_pages.Tell("در حال دریافت…");
    try {
        co_await (selecting ? LoadChoices(load) : LoadRanks(load));
    } catch (const std::exception& failure) {
        load.ThrowIfOver();
        m_pages.Fail(OfficialCompetitionClient::Error(PublicPrizeDraft::CodeOf(failure)));
    }
}

Task<> OfficialPanel::LoadChoices(Scope load) {
    const int number = m_pages.NextCursor().value_or(0) + 1;
    const Json answer = co_await load(m_host->Client.Ask("official-scopes", {{"page", number}}, {}, {}, load.Token()));
    const auto page = Answers.ReadPart<Options>(answer);
    Require(page.creatorUserId == m_owner->UserId && page.serverId == m_host->ServerId,
            "The choices are for somebody else.");
    QList<ResultRow> rows;
    for (const Option& option : page.options) {
        rows.append(option.Row());
        Require(m_rows.IndexOf(rows.last().id) < 0, "A competition came twice.");
    }
    m_rows.Append(rows);
    m_pages.Continue(page.hasMore ? std::optional(number) : std::nullopt);
    m_pages.Tell(m_rows.Records().isEmpty() ? "رویداد رسمی فعالی که مجوز ساخت آن را داشته باشید یافت نشد."
                                            : "رویداد موردنظر را انتخاب کنید.");
    Publish(
        summary,
        "شرایط ورود بازیکنان و شروع، دوباره در سرور بررسی می‌شوند.");
}

Task<QList<OfficialRank>> OfficialPanel::NextRanks(Scope load) {
    if (!m_allWinners) {
        const OfficialApi api(m_owner->Backend());
        const int last = m_pages.NextCursor().value_or(-1);
        const auto ranks = co_await load(api.Rankings(m_competition, last, winners, load.Token()));
        if (ranks.IsFailure())
            throw ServiceFailure(ranks.Error());
        if (!winners)
            co_return ranks.Value();
        m_allWinners = ranks.Value();
    }
    co_return m_allWinners->mid(m_rows.Records().size(), OfficialApi::PageSize);
}

Task<> OfficialPanel::LoadRanks(Scope load) {
    const QList<OfficialRank> page = co_await load(NextRanks(load));
    QList<ResultRow> rows;
    for (const OfficialRank& rank : page)
        rows.append(RowOf(rank, winners, m_owner->UserId));
    m_rows.Append(rows);
    const bool hasMore =
        winners ? m_rows.Records().size() < m_allWinners->size() : page.size() == OfficialApi::PageSize;
    m_pages.Continue(hasMore ? std::optional(page.last().Rank) : std::nullopt);
    m_pages.Tell(
        m_rows.Records().isEmpty() ? "هنوز ردیفی برای نمایش ثبت نشده است."
        : winners
            ? "فهرست برندگان، رسید پرداخت یا اعطای خودکار جایزه نیست."
            : "رتبه‌بندی رسمی فقط از نتایج پذیرفته‌شدهٔ همین رویداد ساخته می‌شود.");
    Publish(summary, winners ? "ثبت برنده و پرداخت جایزه دو موضوع جدا هستند."
                             : "پذیرش نتیجه باید پیش از مهلت رویداد در دیتابیس انجام شود.");
    if (!m_game.isNull())
        Forget(LoadGame());
}

Task<> OfficialPanel::LoadGame() {
    const Scope load = m_gameLoad.Begin(m_owner->Ended());
    try {
        const Json answer = co_await load(m_host->Client.Ask(
            "official-status", {{"gameGuid", m_game.toString(QUuid::WithoutBraces)}}, {}, {}, load.Token()));
        const auto game = Answers.ReadPart<GameStatus>(answer);
        Require(game.competitionId == m_competition && game.gameGuid == m_game, "The status is of another game.");
        Publish(summary, StatusText(game));
    } catch (const std::exception&) {
        load.ThrowIfOver();
        Publish(
            summary,
            "وضعیت دقیق این بازی از سرور برگزارکننده دریافت نشد؛ رتبه‌بندی رویداد جدا نمایش داده می‌شود.");
    }
}

} // namespace Dravelin::Competitions
