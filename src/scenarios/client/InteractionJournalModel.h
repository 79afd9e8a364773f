#pragma once

#include "protocol/interaction/InteractionProjection.h"

namespace Dravelin::NewScenariosClient {

/// The journal of one game as one audience may read it, put together from the newest entries, which come with the
/// states, and older pages, which come on request. It knows where entries are still missing.
class InteractionJournalModel {
public:
    /// Whether anything has changed.
    bool Apply(const InteractionProjection& projection);
    void Clear();

    /// By id, the oldest first.
    const QMap<qint64, InteractionJournalEntry>& Entries() const { return m_entries; }
    bool HasMore() const { return !m_gaps.isEmpty() || m_archiveBefore; }
    /// The page to ask for next is the one before this entry.
    std::optional<qint64> BeforeId() const { return m_gaps.isEmpty() ? m_archiveBefore : m_gaps.last().Cursor; }
    /// Rises with every change.
    qint64 Revision() const { return m_revision; }

private:
    /// Entries that are missing between others.
    struct Gap {
        /// The newest entry that is older than the missing ones.
        qint64 LowerBoundary;
        /// The missing entries are older than this one.
        qint64 Cursor;
    };

    void Reset(const QUuid& game, const QString& audience);
    void ApplyEntries(const InteractionProjection& projection);
    void ApplyEmptyPage(const InteractionProjection& projection);
    void OpenGapBelowAnnounced();

    QUuid m_game;
    QString m_audience;
    QMap<qint64, InteractionJournalEntry> m_entries;
    /// The last is filled first.
    QList<Gap> m_gaps;
    /// Entries older than the oldest held are before this one, if there are any.
    std::optional<qint64> m_archiveBefore;
    /// What a state has announced without bringing an entry.
    qint64 m_latestEmptyBefore = 0;
    qint64 m_revision = 0;
};

} // namespace Dravelin::NewScenariosClient
