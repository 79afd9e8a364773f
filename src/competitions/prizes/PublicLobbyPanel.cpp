#include "competitions/prizes/PublicLobbyPanel.h"

#include "competitions/lobby/PublicLobbyBridge.h"
#include "net/NetworkManager.h"

#include <QGuiApplication>
#include <QInputMethod>

namespace Dravelin::Competitions {

QML_COMPONENT(PublicLobbyPanel)

namespace {

constexpr int CardsPerPage = 24;
constexpr qint64 MostDiamonds = std::numeric_limits<int>::max();
constexpr Binding Answer{.complete = true};
constexpr auto Changed = "پس از تغییر، قیمت نهایی را دوباره محاسبه کنید.";

struct NewRoomQuote {
    qint64 totalRequiredDiamonds = 0;
    RECORD(totalRequiredDiamonds | Within(0, MostDiamonds))

    QString Text() const {
        return QString(
                   "هزینهٔ نهایی جوایز: %1 الماس\nمبلغ هنگام ساخت اتاق رزرو می‌شود.")
            .arg(totalRequiredDiamonds);
    }
};

struct EditQuote {
    Json quoteId;
    qint64 newCommitment = 0;
    qint64 deltaDiamonds = 0;
    RECORD(quoteId, newCommitment | Within(0, MostDiamonds), deltaDiamonds | Within(-MostDiamonds, MostDiamonds))

    QString Text() const {
        const QString difference = deltaDiamonds > 0   ? QString("برداشت اختلاف: %1 الماس").arg(deltaDiamonds)
                                   : deltaDiamonds < 0 ? QString("بازپرداخت اختلاف: %1 الماس").arg(-deltaDiamonds)
                                                       : QString("بدون تغییر هزینه");
        return QString("بودجهٔ جدید: %1 الماس\n").arg(newCommitment) + difference;
    }
};

struct CardPage {
    QList<PublicCard> items;
    RECORD(items | OrDefault() | UpTo(CardsPerPage))
};

struct StartCheck {
    bool startEnabled = false;
    bool compositionReady = false;
    bool fundingReady = false;
    RECORD(startEnabled | OrDefault(), compositionReady | OrDefault(), fundingReady | OrDefault())

    QString Text() const {
        return !startEnabled       ? "شروع بازی عمومی روی این سرور هنوز فعال نیست."
               : !compositionReady ? "تعداد بازیکنان با ترکیب رقابت یکسان نیست."
               : fundingReady
                   ? "پیش‌نیازها تأیید شدند؛ شروع از کنترل معمول اتاق انجام می‌شود."
                   : "بودجهٔ رقابت تأیید نشده است.";
    }
};

struct PrizeVersions {
    std::optional<qint64> prizeVersion;
    std::optional<qint64> contextVersion;
    bool canEditPrizes = false;
    RECORD(prizeVersion, contextVersion, canEditPrizes | OrDefault())

    bool IsBehind(const PrizeVersions& latest) const {
        const auto isOlder = [](auto shown, auto now) { return shown && now && *shown < *now; };
        return isOlder(prizeVersion, latest.prizeVersion) || isOlder(contextVersion, latest.contextVersion);
    }
};

std::optional<QUuid> RequestOf(const MoneyOperations& money) {
    return money.Pending() ? std::optional(money.Pending()->RequestId) : std::nullopt;
}

} // namespace

void PublicLobbyPanel::OpenCreation(PublicLobbyBridge& owner, const PublicPrizeDraft& value,
                                    const QList<int>& allowed) {
    Open(owner, Creation);
    m_draft = value;
    m_counts = allowed;
    if (m_draft.Prizes.isEmpty())
        m_draft.Prizes.append(PublicPrize());
    Publish(editable, true);
    Render();
}

void PublicLobbyPanel::OpenLobby(PublicLobbyBridge& owner, const QUuid& room, const Json& identity, const Json& data) {
    const auto info = FromJson<Room>(identity, Answer);
    const auto stored = PublicPrizeDraft::FromPrizes(data, info.playerCount);
    Open(owner, Lobby);
    m_roomId = room;
    m_room = info;
    ShowStored(stored, data);
}

void PublicLobbyPanel::OpenPending(PublicLobbyBridge& owner, const QString& news) {
    Open(owner, Pending);
    Render();
    if (!news.isEmpty())
        Publish(status, news);
}

void PublicLobbyPanel::Open(PublicLobbyBridge& owner, View next) {
    Reset();
    m_host = &owner;
    Publish(view, next);
    Publish(status, {});
    show(element());
}

void PublicLobbyPanel::Close() {
    m_typing.reset();
    hide(element());
}

void PublicLobbyPanel::Back() {
    if (!choosing)
        return Close();
    m_work.End();
    Render();
}

void PublicLobbyPanel::Reset() {
    m_work.End();
    m_host.clear();
    m_typing.reset();
    m_prizes.Set({});
    m_cards.Set({});
    for (bool* flag : {&working, &editable, &hasQuote, &confirmsCancel, &choosing})
        Publish(*flag, false);
}

void PublicLobbyPanel::OnFrame() {
    if (!m_host)
        return;
    // A cancellation closes the room before it is answered.
    const bool isCancelling = working && confirmsCancel;
    const bool hasLeft = view == Lobby && !isCancelling && m_host->ActiveRoomId() != m_roomId;
    if (!m_host->IsCurrent() || hasLeft)
        Close();
}

void PublicLobbyPanel::ShowStored(const PublicPrizeDraft& stored, const Json& data) {
    m_draft = stored;
    m_snapshot = m_announced = data;
    // What is paid for an unknown preparation could not be followed.
    Publish(editable,
            m_room.canEdit && !m_room.preparationId.isNull() && FromJson<PrizeVersions>(data, Answer).canEditPrizes);
    Publish(hasQuote, false);
    Render();
}

void PublicLobbyPanel::Render() {
    Publish(choosing, false);
    if (view == Pending) {
        const auto& operation = m_host->Money.Pending();
        Publish(hasOperation, operation.has_value());
        Publish(isCreation, operation && operation->Operation == PendingMoney::Create);
        Publish(isUnreadable, m_host->Money.HasUnreadablePending());
        Publish(status,
                hasOperation
                    ? "درخواست محفوظ است؛ بستن این پنجره آن را لغو نمی‌کند."
                : isUnreadable ? "اطلاعات پیگیری محلی قابل خواندن نیست."
                               : "درخواست بلاتکلیفی باقی نمانده است.");
        return;
    }
    QList<PublicPrizeRow> rows;
    for (const PublicPrize& prize : std::as_const(m_draft.Prizes))
        rows.append(PublicPrizeRow::Of(prize, int(rows.size()) + 1, int(m_draft.Prizes.size())));
    m_prizes.Set(rows);
    Publish(players, m_draft.Players);
    Publish(awardsWinners, m_draft.AwardMode == AwardMode::Winners);
    Publish(judgesTies, m_draft.TieBreakMode == TieBreakMode::Judging);
    Publish(canAdd, editable && rows.size() < m_draft.Players);
    emit rendered();
}

void PublicLobbyPanel::ObserveVersions(const QUuid& room, const Json& latest) {
    if (!m_host || view != Lobby || m_roomId != room || working)
        return;
    const auto now = FromJson<PrizeVersions>(latest, Answer);
    if (!FromJson<PrizeVersions>(m_snapshot, Answer).IsBehind(now))
        return;
    if (!editable)
        return Forget(Run([this](Scope work) { return Reload(work); }));
    Publish(hasQuote, false);
    if (!FromJson<PrizeVersions>(m_announced, Answer).IsBehind(now))
        return;
    m_announced = latest;
    Publish(
        status,
        "تنظیمات لابی یا جوایز تغییر کرده‌اند؛ پیش از ثبت، تازه‌سازی کنید.");
}

void PublicLobbyPanel::DropQuote() {
    Publish(confirmsCancel, false);
    Publish(hasQuote, false);
    Publish(status, Changed);
}

void PublicLobbyPanel::Type(const Typing& typing) {
    if (!editable || working || typing.rank > m_draft.Prizes.size())
        return;
    m_typing = typing;
    DropQuote();
}

bool PublicLobbyPanel::EndTyping() {
    QGuiApplication::inputMethod()->commit();
    const auto typing = std::exchange(m_typing, std::nullopt);
    if (!typing)
        return true;
    PublicPrize& prize = PrizeOf(typing->rank);
    try {
        if (typing->isTitle)
            prize.Title = typing->text;
        else
            prize.Diamonds = PublicPrizeDraft::Number(typing->text);
        Render();
        return true;
    } catch (const std::exception& failure) {
        Render();
        PublicLobbyBridge::Notify(PublicPrizeDraft::CodeOf(failure));
        return false;
    }
}

void PublicLobbyPanel::Edit(const Action& change) {
    if (!m_host || !editable || working || !EndTyping())
        return;
    change();
    DropQuote();
    Render();
}

void PublicLobbyPanel::NextPlayers() {
    Edit([this] {
        const qsizetype next = m_counts.indexOf(m_draft.Players) + 1;
        m_draft.Players = m_counts[next % m_counts.size()];
    });
}

void PublicLobbyPanel::NextAward() {
    Edit([this] { m_draft.AwardMode = awardsWinners ? AwardMode::AllPlayers : AwardMode::Winners; });
}

void PublicLobbyPanel::NextTieBreak() {
    Edit([this] { m_draft.TieBreakMode = judgesTies ? TieBreakMode::Lot : TieBreakMode::Judging; });
}

void PublicLobbyPanel::Add() {
    if (canAdd)
        Edit([this] { m_draft.Prizes.append(PublicPrize()); });
}

void PublicLobbyPanel::NextType(int rank) {
    Edit([&] {
        PublicPrize& prize = PrizeOf(rank);
        prize.Type = PrizeType((int(prize.Type) + 1) % 3);
        if (!prize.HasDiamonds())
            prize.Diamonds = 0;
    });
}

void PublicLobbyPanel::Move(int rank, int offset) {
    Edit([&] { m_draft.Prizes.swapItemsAt(rank - 1, rank - 1 + offset); });
}

void PublicLobbyPanel::PickCard(int rank) {
    m_choosingRank = rank;
    if (EndTyping())
        ShowCards(1);
}

void PublicLobbyPanel::ShowCards(int requested) {
    Forget(Run([this, requested](Scope work) { return LoadCards(work, requested); }));
}

Task<> PublicLobbyPanel::LoadCards(Scope work, int requested) {
    const Json answer = co_await work(m_host->Client.Ask("cards", {{"page", requested}}));
    m_offered = FromJson<CardPage>(answer, Answer).items;
    QList<PublicCardRow> rows;
    for (const PublicCard& card : std::as_const(m_offered))
        rows.append(PublicCardRow::Of(card));
    // Another page begins at its top.
    m_cards.Set({});
    m_cards.Set(rows);
    Publish(page, requested);
    Publish(hasNextPage, m_offered.size() == CardsPerPage);
    Publish(choosing, true);
    Publish(status, QString("صفحهٔ %1").arg(requested));
}

void PublicLobbyPanel::ChooseCard(int id) {
    const auto card = std::ranges::find(m_offered, id, &PublicCard::cardId);
    if (!choosing || card == m_offered.end())
        return;
    Edit([&] {
        PublicPrize& prize = PrizeOf(m_choosingRank);
        prize.CardId = card->cardId;
        prize.CardName = card->name;
        prize.ImageCode = card->imageCode;
    });
}

void PublicLobbyPanel::PrimaryAction() {
    if (working || !m_host || !EndTyping())
        return;
    if (choosing)
        return Render();
    const auto action = view == Pending    ? &PublicLobbyPanel::CheckPending
                        : !editable        ? &PublicLobbyPanel::Preflight
                        : !hasQuote        ? &PublicLobbyPanel::Quote
                        : view == Creation ? nullptr
                                           : &PublicLobbyPanel::Commit;
    if (!action)
        return Close();
    Forget(Run([this, action](Scope work) { return (this->*action)(work); }));
}

void PublicLobbyPanel::SecondaryAction() {
    m_typing.reset();
    Forget(Run([this](Scope work) { return view == Pending ? RetryPending(work) : Reload(work); }));
}

void PublicLobbyPanel::CancelAction() {
    if (working || !m_host)
        return;
    if (!confirmsCancel)
        return Publish(confirmsCancel, true);
    Forget(Run([this](Scope work) { return Cancel(work); }));
}

Task<> PublicLobbyPanel::Run(std::function<Task<>(Scope)> action) {
    if (working || !m_host)
        co_return;
    const Scope work = m_work.Begin({});
    const std::optional<QUuid> request = RequestOf(m_host->Money);
    Publish(working, true);
    const auto end = work.AtEnd([this] { Publish(working, false); });
    try {
        co_await action(work);
    } catch (const std::exception& failure) {
        work.ThrowIfOver();
        Fail(failure, request);
    }
}

void PublicLobbyPanel::Fail(const std::exception& failure, const std::optional<QUuid>& requestBefore) {
    if (!m_host->IsCurrent())
        return;
    const QString code = PublicPrizeDraft::CodeOf(failure);
    Publish(status, PublicPrizeDraft::Error(code));
    // A new operation has an open outcome, or an older one is in the way.
    const bool isAboutPending = RequestOf(m_host->Money) != requestBefore || code == "Busy";
    if (view != Pending && m_host->Money.HasPending() && isAboutPending)
        OpenPending(*m_host, PublicPrizeDraft::Error("Pending"));
}

Task<> PublicLobbyPanel::Quote(Scope work) {
    m_draft.Validate();
    QString price;
    if (view == Lobby) {
        const Json answer = co_await work(m_host->Money.EditQuote(m_roomId, m_snapshot, m_draft));
        const auto quote = FromJson<EditQuote>(answer, Answer);
        m_quoteId = quote.quoteId;
        price = quote.Text();
    } else {
        const Json answer = co_await work(m_host->Creation.Quote(m_draft, work.Token()));
        price = FromJson<NewRoomQuote>(answer.at("quote"), Answer).Text();
    }
    Publish(hasQuote, true);
    Publish(status, price);
}

Task<> PublicLobbyPanel::Commit(Scope work) {
    co_await work(m_host->Money.CommitEdit(m_roomId, m_room.preparationId, m_snapshot, m_quoteId));
    // Paid once: whatever the reload brings, the next press must quote anew.
    Publish(hasQuote, false);
    co_await Reload(work);
}

Task<> PublicLobbyPanel::Reload(Scope work) {
    const Json answer = co_await work(m_host->Client.Ask("prizes", Json::object(), m_roomId));
    ShowStored(PublicPrizeDraft::FromPrizes(answer, m_draft.Players), answer);
    Publish(status, "جوایز به‌روز شدند.");
}

Task<> PublicLobbyPanel::Preflight(Scope work) {
    const Json answer = co_await work(m_host->Client.Ask("preflight", Json::object(), m_roomId));
    Publish(status, FromJson<StartCheck>(answer, Answer).Text());
}

Task<> PublicLobbyPanel::CheckPending(Scope work) {
    const Json answer = co_await work(m_host->Money.CheckPending());
    Render();
    Publish(status, answer.value("done", false) ? "وضعیت درخواست مشخص شد."
                                                : "در انتظار تأیید نهایی؛ دوباره وضعیت را بررسی کنید.");
}

Task<> PublicLobbyPanel::RetryPending(Scope work) {
    co_await work(m_host->Money.RetryPending());
    Render();
    Publish(status, "وضعیت درخواست دوباره بررسی شد.");
}

Task<> PublicLobbyPanel::Cancel(Scope work) {
    const bool closesRoom = view == Lobby;
    // The room may go before the answer comes.
    if (RoomConnection* room = NetworkManager::instance->roomConnection; room && closesRoom)
        room->removalNotice =
            "رقابت لغو شد؛ الماس‌های جوایز به شما برمی‌گردد.";
    co_await work(closesRoom ? m_host->Money.CancelLobby(m_room.preparationId) : m_host->Money.CancelPendingCreation());
    const bool isSettled = !m_host->Money.HasPending();
    if (closesRoom && isSettled)
        Close();
    else
        OpenPending(*m_host, isSettled
                                 ? "ساخت رقابت لغو شد؛ الماس‌های جوایز پیش شماست."
                                 : "");
}

} // namespace Dravelin::Competitions
