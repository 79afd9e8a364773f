#pragma once

#include "competitions/judging/JudgeSheet.h"

namespace Dravelin::Competitions {

/// The sheets of one account, and the rounds that it can judge.
class JudgeRounds : public QObject, public ScopeOwner {
    Q_OBJECT

public:
    static constexpr qsizetype MostSheets = 32;

    using SheetPtr = std::shared_ptr<JudgeSheet>;

    explicit JudgeRounds(CompetitionClient client) : m_client(std::move(client)) {}
    ~JudgeRounds() override { EndScopes(); }

    /// Called each frame; keeps the sheets going.
    void Tick();
    /// Reads the sheet of a competition, whatever comes of it. Throws when too many others are at work.
    Task<SheetPtr> Open(QUuid competition);
    /// Opens a round by itself: once, unless `again`, and not when `unwanted` is cancelled meanwhile. False when its
    /// sheet could not be read or has not heard of it, and it is still to be opened.
    Task<bool> Begin(JudgeInvitation round, bool again, CancellationToken unwanted = {});
    /// Looks for a round that the account can judge.
    Task<> Discover();

signals:
    /// The sheet can be filled in now.
    void opened(const std::shared_ptr<JudgeSheet>& sheet);
    /// Comes once for each sheet.
    void finalized(QUuid competition, QUuid game);

private:
    struct Kept {
        SheetPtr sheet;
        /// The round that was opened by itself.
        QUuid begun;
        bool isFinalTold = false;
    };

    Kept& Keep(QUuid competition);
    static bool MayGo(const JudgeSheet& sheet);

    CompetitionClient m_client;
    /// Oldest first.
    std::list<Kept> m_kept;
    LoadScope m_discovery;
};

} // namespace Dravelin::Competitions
