#include "interaction/details/InteractionDetailsView.h"

#include "game/board/GamePlayManager.h"
#include "scenarios/catalog/ScenarioCatalogState.h"
#include "ui/text/InteractionText.h"

namespace Dravelin::NewScenariosClient {
namespace {

const QString JournalHeading = QStringLiteral("journal");
const QString PageFailed = QStringLiteral("دریافت سابقه ممکن نشد؛ دوباره تلاش کنید.");

QString CategoryOf(const QString& label) {
    return label.contains(u"استعلام") ? "inquiry" : label.startsWith(u"انتخاب ثبت") ? "action" : "information";
}

QString DayOf(const InteractionJournalEntry& entry) {
    const bool isNight = entry.Phase == u"Night" || entry.Phase == u"Deraz" || entry.Phase == u"City";
    return (isNight ? "شب " : "روز ") + QString::number(entry.Day);
}

} // namespace

QML_COMPONENT(InteractionDetailsView)

void InteractionDetailsView::Initialize(InteractionClientController& state) {
    Clear();
    m_state = &state;
    connect(&state, &InteractionClientController::StateChanged, this, &InteractionDetailsView::OnState);
    connect(&state, &InteractionClientController::JournalPageReceived, this, &InteractionDetailsView::OnJournalPage);
    connect(&state, &InteractionClientController::ReceiptReceived, this, &InteractionDetailsView::OnReceipt);
    connect(&state, &InteractionClientController::PendingChanged, this, &InteractionDetailsView::Refresh);
    if (state.Current())
        m_journal.Apply(*state.Current());
    Refresh();
}

void InteractionDetailsView::Clear() {
    if (m_state)
        disconnect(m_state, nullptr, this, nullptr);
    m_state.clear();
    destroy(m_launcher);
    Close();
    ForgetRequest();
    m_journal.Clear();
}

void InteractionDetailsView::OnState(const InteractionProjection& state, bool gameChanged) {
    if (gameChanged) {
        Close();
        ForgetRequest();
    }
    m_journal.Apply(state);
    Refresh();
}

void InteractionDetailsView::OnJournalPage(const InteractionProjection& page) {
    m_journal.Apply(page);
    const auto& entries = m_journal.Entries();
    const std::optional<qint64> endId = m_pendingEndId;
    ForgetRequest();
    if (endId && entries.size() > VisibleHistoryEntries && entries.firstKey() <= *endId)
        TurnTo(*endId);
    else
        Refresh();
}

void InteractionDetailsView::OnReceipt(const InteractionReceipt& receipt) {
    if (receipt.Accepted || m_pageRequest.isNull() || receipt.CommandId != m_pageRequest)
        return;
    ForgetRequest(PageFailed);
    Refresh();
}

void InteractionDetailsView::ForgetRequest(const QString& status) {
    m_pageRequest = {};
    m_pendingEndId.reset();
    m_pageStatus = status;
}

void InteractionDetailsView::Open() {
    if (!m_state || !m_state->CanInteract())
        return;
    m_endId = Newest;
    m_pendingEndId.reset();
    show(panel);
    Refresh();
}

void InteractionDetailsView::Close() {
    hide(panel);
    m_rows.Set({});
}

/// The board may clear its trays at any time.
void InteractionDetailsView::ShowLauncher(bool shown) {
    if (shown && !m_launcher) {
        m_launcher = instantiate(templateLauncher, GamePlayManager::instance->parentActionDay);
        onClick(m_launcher, this, [this] { Open(); });
    }
    setShown(m_launcher, shown);
}

void InteractionDetailsView::Refresh() {
    const bool isReady = m_state && m_state->CanInteract();
    ShowLauncher(isReady);
    if (!isReady) {
        // A page that the server had sent already is lost with the link.
        ForgetRequest();
        return Close();
    }
    if (!isShownItself(panel))
        return;
    const auto details = InteractionDetailsFormatter::Format(*m_state->Current(), ScenarioCatalogState::Combined());
    QList<Row> rows;
    AddSection(rows, "وضعیت جاری بازی", details.Public, false);
    AddSection(rows, "اطلاعات دریافت شده من", details.Private, true);
    AddJournal(rows);
    m_rows.Set(rows);
}

void InteractionDetailsView::AddSection(QList<Row>& rows, const QString& title,
                                        const QList<InteractionDetailRow>& details, bool isPrivate) {
    if (details.isEmpty())
        return;
    const QString section = isPrivate ? "private" : "public";
    rows += {.Key = section, .Category = "day", .Header = title};
    for (const auto& [label, text, layers] : details)
        rows += {.Key = section + QString::number(rows.size()),
                 .Category = CategoryOf(label),
                 .Header = label,
                 .Body = InteractionText::Plain(text),
                 .Private = isPrivate,
                 .ImageLayers = layers};
}

void InteractionDetailsView::AddJournal(QList<Row>& rows) {
    const auto& entries = m_journal.Entries();
    auto entry = entries.upperBound(m_endId);
    rows += {.Key = JournalHeading,
             .Category = "day",
             .Header = "رویدادهای بازی",
             .Body = entry == entries.begin() ? "هنوز رویدادی ثبت نشده است." : ""};
    m_firstVisible = 0;
    QString day;
    for (qsizetype shown = 0; shown < VisibleHistoryEntries && entry != entries.begin(); ++shown) {
        --entry;
        m_firstVisible = entry->Id;
        const QString id = QString::number(entry->Id);
        if (const QString previous = std::exchange(day, DayOf(*entry)); previous != day)
            rows += {.Key = "day" + id, .Category = "day", .Header = day};
        if (entry->Category != u"day")
            rows += {.Key = "entry" + id,
                     .Category = entry->Category,
                     .Header = InteractionText::PlainFromRight(entry->Header),
                     .Body = InteractionText::PlainFromRight(entry->Body),
                     .Private = entry->Private};
    }
    if (!m_pageStatus.isEmpty())
        rows += {.Key = "status", .Category = "information", .Header = "سابقه", .Body = m_pageStatus};
    Publish(hasEarlier, entry != entries.begin() || m_journal.HasMore());
    Publish(isAtLatest, m_endId == Newest);
}

void InteractionDetailsView::TurnTo(qint64 endId) {
    m_endId = endId;
    Refresh();
    emit journalTurned(m_rows.IndexOf(JournalHeading));
}

void InteractionDetailsView::ShowEarlier() {
    const auto& entries = m_journal.Entries();
    if (m_firstVisible > 0 && entries.firstKey() < m_firstVisible)
        TurnTo(m_firstVisible - 1);
    else
        RequestEarlier();
}

void InteractionDetailsView::RequestEarlier() {
    const std::optional<qint64> before = m_journal.BeforeId();
    QString error;
    if (m_state && m_state->RequestJournalPage(before, error)) {
        const auto& pending = m_state->PendingCommands();
        const auto isPage = [](const InteractionPendingCommand& command) {
            return command.Reply.OfferId == InteractionClientController::JournalPage;
        };
        const auto request = std::ranges::find_if(pending, isPage);
        m_pageRequest = request == pending.end() ? QUuid() : request->Reply.CommandId;
        m_pendingEndId = m_firstVisible > 0 && before && *before <= m_firstVisible ? std::optional(m_firstVisible - 1)
                                                                                   : std::nullopt;
        m_pageStatus = "در حال دریافت رویدادهای قبلی…";
    } else {
        m_pageStatus = error == u"PendingReply" ? "دریافت سابقه در حال انجام است." : PageFailed;
    }
    Refresh();
}

} // namespace Dravelin::NewScenariosClient
