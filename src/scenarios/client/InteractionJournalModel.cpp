#include "scenarios/client/InteractionJournalModel.h"

namespace Dravelin::NewScenariosClient {

void InteractionJournalModel::Reset(const QUuid& game, const QString& audience) {
    m_game = game;
    m_audience = audience;
    m_entries.clear();
    m_gaps.clear();
    m_archiveBefore.reset();
    m_latestEmptyBefore = 0;
}

void InteractionJournalModel::Clear() {
    if (!m_game.isNull())
        ++m_revision;
    Reset({}, {});
}

bool InteractionJournalModel::Apply(const InteractionProjection& projection) {
    const auto& page = projection.Journal;
    const bool isOther = projection.GameInstanceId != m_game || (page && page->AudienceKey != m_audience);
    if (isOther)
        Reset(projection.GameInstanceId, page ? page->AudienceKey : QString());

    const auto before = std::tuple(BeforeId(), HasMore(), m_entries.size());
    if (page && page->Entries.isEmpty())
        ApplyEmptyPage(projection);
    else if (page)
        ApplyEntries(projection);
    OpenGapBelowAnnounced();
    const bool hasChanged = isOther || before != std::tuple(BeforeId(), HasMore(), m_entries.size());
    m_revision += hasChanged;
    return hasChanged;
}

void InteractionJournalModel::ApplyEntries(const InteractionProjection& projection) {
    const InteractionJournalPage& page = *projection.Journal;
    const auto [first, last] = std::ranges::minmax(page.Entries, {}, &InteractionJournalEntry::Id);
    const std::optional<qint64> older = page.HasMore ? page.BeforeId : std::nullopt;

    if (m_entries.isEmpty() || first.Id < m_entries.firstKey())
        m_archiveBefore = older;
    if (!projection.JournalPageOnly && !m_entries.isEmpty() && first.Id > m_entries.lastKey() && older) {
        m_gaps += Gap{m_entries.lastKey(), *older};
    } else {
        const auto isAnswered = [&](const Gap& gap) { return gap.Cursor > last.Id; };
        const auto isLeftOver = [&](const Gap& gap) { return older && gap.LowerBoundary < first.Id; };
        m_gaps.removeIf([&](const Gap& gap) { return isAnswered(gap) && !isLeftOver(gap); });
        for (Gap& gap : m_gaps)
            if (isAnswered(gap))
                gap.Cursor = std::min(gap.Cursor, *older);
    }
    for (const InteractionJournalEntry& entry : page.Entries)
        if (!m_entries.contains(entry.Id))
            m_entries.insert(entry.Id, entry);
}

void InteractionJournalModel::ApplyEmptyPage(const InteractionProjection& projection) {
    const InteractionJournalPage& page = *projection.Journal;
    if (!projection.JournalPageOnly && page.HasMore) {
        m_latestEmptyBefore = std::max(m_latestEmptyBefore, *page.BeforeId);
        if (m_entries.isEmpty())
            m_archiveBefore = m_latestEmptyBefore;
    } else if (projection.JournalPageOnly && !page.HasMore) {
        // Nothing is left where the page was asked for.
        m_latestEmptyBefore = 0;
        if (m_gaps.isEmpty())
            m_archiveBefore.reset();
        else
            m_gaps.removeLast();
    }
}

void InteractionJournalModel::OpenGapBelowAnnounced() {
    if (m_latestEmptyBefore == 0 || m_entries.isEmpty())
        return;
    const qint64 newest = m_entries.lastKey();
    if (newest >= m_latestEmptyBefore - 1)
        m_latestEmptyBefore = 0;
    else if (std::ranges::find(m_gaps, m_latestEmptyBefore, &Gap::Cursor) == m_gaps.end())
        m_gaps += Gap{newest, m_latestEmptyBefore};
}

} // namespace Dravelin::NewScenariosClient
