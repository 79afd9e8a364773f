#include "results/ranking/LeaderboardPanel.h"

#include "ui/lists/ScrollEndPaging.h"

namespace Dravelin::Ranking {

QML_COMPONENT(LeaderboardPanel)

namespace {

bool IsExpired(const ApiError& error) {
    return error.Message == LeaderboardClient::SnapshotExpired;
}

QString ErrorText(const ApiError& error) {
    if (error.Kind == ApiErrorKind::Parse)
        return "اطلاعات رتبه‌بندی تغییر کرده یا قابل نمایش نیست؛ بروزرسانی کنید.";
    if (IsExpired(error))
        return "رتبه‌بندی عمومی هنوز منتشر نشده یا نسخهٔ آن منقضی شده است؛ دوباره تلاش کنید.";
    if (error.HttpStatus == 401 || error.Kind == ApiErrorKind::Auth)
        return "اعتبار ورود تأیید نشد؛ دوباره وارد حساب شوید.";
    if (error.HttpStatus == 403)
        return "دسترسی به این رتبه‌بندی مجاز نیست.";
    return "دریافت رتبه‌بندی انجام نشد؛ دوباره تلاش کنید.";
}

QString PublicTitle(const QString& kind) {
    return kind == "organizers"   ? "برگزارکنندگان"
           : kind == "recipients" ? "دریافت‌کنندگان"
                                  : "رضایت بازیکنان";
}

QString PublicPeriodTitle(const QString& period) {
    return period == "7d" ? "۷ روز اخیر" : period == "30d" ? "۳۰ روز اخیر" : "همهٔ زمان‌ها";
}

QString PeriodTitle(int type) {
    static const QStringList titles{"مجموع رویداد", "روزانه", "هفتگی", "ماهانه", "فصلی", "سالانه"};
    return titles.value(type, titles.first());
}

/// What stands on the menus over a board, and over its columns.
struct Headings {
    QString board;
    QString period;
    QString name;
    QString metric;
    QString games;
};

Headings HeadingsOf(const BoardSelection& selection) {
    switch (selection.Kind) {
    case BoardKind::Players: return {"همهٔ زمان‌ها", "دورهٔ کلی", "بازیکن", "امتیاز", "تعداد بازی"};
    case BoardKind::Hosts:
        return {"همهٔ زمان‌ها", "دورهٔ کلی", "گرداننده", "دقیقه گردانندگی", "دفعات گردانندگی"};
    case BoardKind::Official:
        return {"انتخاب رقابت", PeriodTitle(selection.PeriodType), "بازیکن", "امتیاز", "تعداد بازی"};
    case BoardKind::Public: break;
    }
    const bool isRated = selection.ShowsSatisfaction();
    return {PublicTitle(selection.PublicKind), PublicPeriodTitle(selection.PublicPeriod),
            selection.RanksClans() ? "کاربر / کلن" : "بازیکن", isRated ? "میانگین از ۵" : "ارزش الماس",
            isRated ? "تعداد رأی" : "تعداد بازی"};
}

} // namespace

void LeaderboardPanel::OnCreated() {
    connect(&m_pages, &PagedLoad::changed, this, &LeaderboardPanel::UpdateLabels);
    if (!paging)
        return;
    paging->CanRequest = [this] { return m_pages.CanLoadMore() && HasAccount(); };
    paging->Request = [this] { m_pages.LoadMore(); };
}

void LeaderboardPanel::OnShown() {
    m_owner = LeaderboardContext::ReadCurrent();
    if (!m_owner) {
        m_pages.Tell("ابتدا وارد حساب کاربری شوید.");
        return;
    }
    m_sessionEnd.Watch(m_owner->Session, [this] {
        ClearSession();
        m_pages.Tell("نشست حساب پایان یافت.");
    });
    ShowBoard({.Kind = BoardKind::Hosts});
}

void LeaderboardPanel::Switch(int newKind) {
    if (newKind == kind && (m_pages.IsLoading() || count > 0))
        return;
    CloseChoices();
    ShowBoard({.Kind = BoardKind(newKind)});
}

void LeaderboardPanel::Reload() {
    if (m_pages.IsLoading())
        return;
    CloseChoices();
    m_active.reset();
    m_finished.clear();
    m_archive.Clear();
    m_pages.Refresh();
}

void LeaderboardPanel::ShowBoard(BoardSelection selection) {
    m_selection = std::move(selection);
    m_competition.reset();
    Publish(kind, int(m_selection.Kind));
    m_pages.Refresh();
}

Task<> LeaderboardPanel::LoadAsync(PagedLoad::Part part) {
    if (!HasAccount() || !IsActive())
        co_return;
    const auto load = m_pages.Begin(part, m_owner->Ended());
    if (part == PagedLoad::First)
        BeginAgain();
    m_pages.Tell("در حال دریافت رتبه‌بندی…");
    if (m_selection.Kind == BoardKind::Official && !co_await load(FindCompetitionAsync(load)))
        co_return;
    const auto page = co_await load(
        m_owner->Client.ReadAsync(m_selection, m_pages.NextCursor().value_or(BoardCursor()), load.Token()));
    if (page.IsSuccess())
        co_return Show(page.Value());
    if (part == PagedLoad::First || !IsExpired(page.Error()))
        co_return ShowFailure(page.Error());
    m_pages.Refresh();
    m_pages.Tell("رتبه‌بندی تازه منتشر شده؛ دریافت از ابتدا…");
}

Task<bool> LeaderboardPanel::FindCompetitionAsync(Scope load) {
    if (!m_active) {
        const auto running = co_await load(m_owner->Client.CompetitionsAsync(load.Token()));
        if (running.IsFailure()) {
            ShowFailure(running.Error());
            co_return false;
        }
        m_active = running.Value();
        if (m_competition && m_competition->Status != BoardCompetition::Finished) {
            const auto same = std::ranges::find(*m_active, m_competition->Id, &BoardCompetition::Id);
            m_competition = same == m_active->end() ? std::nullopt : std::optional(*same);
            if (m_competition)
                ApplyCompetition(*same);
        }
    }
    if (!m_competition && !m_active->isEmpty())
        ApplyCompetition(m_active->first());
    if (!m_competition) {
        m_pages.Tell("رقابت رسمی فعالی وجود ندارد؛ از «انتخاب رقابت» آرشیو را ببینید.");
        Publish(emptyMessage, "در حال حاضر رقابت رسمی فعالی برای نمایش وجود ندارد.");
    }
    co_return m_competition.has_value();
}

void LeaderboardPanel::Show(const BoardPage& page) {
    for (const BoardEntry& entry : page.Items) {
        if (m_known.contains(entry.Identity()))
            return ShowFailure({ApiErrorKind::Parse, "Leaderboard changed between pages; refresh required."});
    }
    QVariantList places = podium;
    QList<LeaderboardRow> others;
    for (const BoardEntry& entry : page.Items) {
        m_known.insert(entry.Identity());
        const LeaderboardRow row = LeaderboardRow::Of(entry, m_selection);
        if (entry.Rank <= places.size())
            places[entry.Rank - 1] = ToVariant(row);
        else
            others.append(row);
    }
    m_pages.Continue(page.HasMore ? std::optional(page.Next) : std::nullopt);
    Publish(podium, places);
    m_rows.Append(others);
    Publish(count, int(m_known.size()));

    Publish(emptyMessage, count == 0 ? "آیتمی برای نمایش در دسترس نیست." : "");
    QString text;
    if (m_selection.Kind == BoardKind::Official)
        text = m_competition->Title + " · " + PeriodTitle(m_selection.PeriodType) + '\n';
    text += count == 0 ? "هنوز رتبه‌ای ثبت نشده است." : "تعداد: " + QString::number(count);
    if (page.AsOf)
        text += " · آخرین انتشار: " + page.AsOf->toLocalTime().toString("yyyy/MM/dd HH:mm");
    m_pages.Tell(text);
}

void LeaderboardPanel::ShowFailure(const ApiError& error) {
    Log::Warning("Leaderboards", "Read failed: " + error.ToString());
    m_pages.Fail(ErrorText(error));
    if (IsExpired(error))
        Publish(
            emptyMessage,
            "در حال حاضر لیدربرد منتشرشده‌ای برای نمایش در دسترس نیست.");
}

void LeaderboardPanel::ApplyCompetition(const BoardCompetition& competition) {
    const auto same = std::ranges::find(competition.Periods, m_selection.PeriodType, &BoardPeriod::Type);
    const BoardPeriod period = same == competition.Periods.end() ? competition.Periods.first() : *same;
    m_selection.CompetitionId = competition.Id;
    m_selection.PeriodType = period.Type;
    m_selection.PeriodKey = period.Key;
    m_competition = competition;
}

void LeaderboardPanel::BeginAgain() {
    m_known.clear();
    m_rows.Set({});
    Publish(podium, QVariantList(3));
    Publish(count, 0);
    Publish(emptyMessage, {});
}

void LeaderboardPanel::UpdateLabels() {
    const bool isPublic = m_selection.Kind == BoardKind::Public;
    const bool isOfficial = m_selection.Kind == BoardKind::Official;
    Publish(canSelectBoard, !m_pages.IsLoading() && (isPublic || isOfficial));
    Publish(canSelectPeriod, !m_pages.IsLoading() && (isPublic || (isOfficial && m_competition)));
    const Headings headings = HeadingsOf(m_selection);
    Publish(boardLabel, headings.board);
    Publish(periodLabel, headings.period);
    Publish(nameTitle, headings.name);
    Publish(metricTitle, headings.metric);
    Publish(gamesTitle, headings.games);
}

void LeaderboardPanel::ClearSession() {
    m_pages.Clear();
    CloseChoices();
    BeginAgain();
    m_sessionEnd.Stop();
    m_owner.reset();
    m_competition.reset();
    m_active.reset();
    m_finished.clear();
    m_archive.Clear();
}

void LeaderboardPanel::OpenChoices() {
    if (!canSelectBoard)
        return;
    if (m_selection.Kind == BoardKind::Official) {
        BeginChoices("انتخاب رقابت رسمی");
        Publish(choosesCompetition, true);
        ShowActiveChoices();
        return;
    }
    BeginChoices("رقابت عمومی");
    for (const char* board : {"organizers", "recipients", "satisfaction"}) {
        AddChoice(PublicTitle(board), [this, board] { m_selection.PublicKind = board; });
    }
}

void LeaderboardPanel::OpenPeriods() {
    if (!canSelectPeriod)
        return;
    if (m_selection.Kind == BoardKind::Public) {
        BeginChoices("بازهٔ رتبه‌بندی عمومی");
        for (const char* period : {"all", "7d", "30d"})
            AddChoice(PublicPeriodTitle(period), [this, period] { m_selection.PublicPeriod = period; });
        return;
    }
    BeginChoices(m_competition->Title);
    for (const BoardPeriod& period : std::as_const(m_competition->Periods)) {
        AddChoice(PeriodTitle(period.Type), [this, period] {
            m_selection.PeriodType = period.Type;
            m_selection.PeriodKey = period.Key;
        });
    }
}

void LeaderboardPanel::BeginChoices(const QString& title) {
    CloseChoices();
    Publish(choicesTitle, title.isEmpty() ? "انتخاب" : title);
    Publish(choosesCompetition, false);
    Publish(choosing, true);
}

void LeaderboardPanel::AddChoice(const QString& title, Action choose) {
    m_choices.Append({{int(m_choices.Records().size()), title, std::move(choose)}});
}

void LeaderboardPanel::Choose(int index) {
    if (index < 0 || index >= m_choices.Records().size())
        return;
    const Action choose = m_choices.Records()[index].choose;
    choose();
    CloseChoices();
    m_pages.Refresh();
}

void LeaderboardPanel::CloseChoices() {
    m_archive.End();
    Publish(choosing, false);
    m_choices.Set({});
}

void LeaderboardPanel::ShowActiveChoices() {
    Publish(showingFinished, false);
    // Another list begins at its beginning.
    m_choices.Set({});
    ShowCompetitionChoices();
}

void LeaderboardPanel::ShowFinishedChoices() {
    Publish(showingFinished, true);
    m_choices.Set({});
    ShowCompetitionChoices();
    if (m_finished.isEmpty())
        m_archive.Retry();
}

void LeaderboardPanel::ShowCompetitionChoices() {
    const QList<BoardCompetition> shown = showingFinished ? m_finished : m_active.value_or(QList<BoardCompetition>());
    QList<Choice> all;
    for (const BoardCompetition& competition : shown)
        all.append({competition.Id, competition.Title, [this, competition] { ApplyCompetition(competition); }});
    m_choices.Set(all);
}

Task<> LeaderboardPanel::LoadFinishedAsync(PagedLoad::Part part) {
    if (!HasAccount())
        co_return;
    const auto load = m_archive.Begin(part, m_owner->Ended());
    const int lastId = m_archive.NextCursor().value_or(-1);
    const auto page = co_await load(m_owner->Client.FinishedAsync(lastId, load.Token()));
    if (page.IsFailure())
        co_return m_archive.Fail(ErrorText(page.Error()));
    m_finished += page.Value();
    const bool isFull = page.Value().size() == LeaderboardClient::PageSize;
    m_archive.Continue(isFull ? std::optional(m_finished.last().Id) : std::nullopt);
    if (showingFinished)
        ShowCompetitionChoices();
}

} // namespace Dravelin::Ranking
