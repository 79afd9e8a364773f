#pragma once

#include "clans/client/ClanClient.h"
#include "clans/client/ClanOperationJournal.h"

namespace Dravelin::Clans {

/// The only way to give a member gems or VIP from the clan. Each operation is written down before it is sent, and stays
/// `Pending`, also over a restart, until its outcome is certain; meanwhile no other can begin. Only the player repeats
/// one, and then under the same id, by which the server carries it out once, or puts aside one that the server neither
/// accepts nor knows.
///
/// Made with std::make_shared; a running call keeps it alive. Main thread only.
class ClanEconomySession : public std::enable_shared_from_this<ClanEconomySession> {
public:
    static constexpr auto CannotWrite = "CLAN_JOURNAL_UNAVAILABLE";
    /// The status of a receipt that the server does not have.
    static constexpr int NoReceipt = 404;

    /// Throws when the journal cannot be read.
    ClanEconomySession(ClanClient client, ClanOperationJournal journal, int actor);

    const std::optional<ClanOperation>& Pending() const { return m_pending; }
    bool Busy() const { return m_isBusy; }

    /// Gives the receipt. With the values of the pending operation it repeats that one.
    Task<ApiResult<Json>> Confirm(ClanOperationKind kind, int clan, int user, qint64 value, CancellationToken ct = {});
    /// Reads the receipt of the pending operation. `NoReceipt` does not mean that it has failed.
    Task<ApiResult<Json>> Recover(CancellationToken ct = {});

    /// A repeat of the pending operation was refused, and after that there was no receipt of it.
    bool CanPutAside() const { return m_isUnknown && !m_isBusy; }
    /// Forgets that operation. False when it stays pending.
    bool PutAside();

private:
    void Settle(const ClanOperation& operation);

    const ClanClient m_client;
    const ClanOperationJournal m_journal;
    const int m_actor;
    std::optional<ClanOperation> m_pending;
    bool m_isBusy = false;
    /// The last attempt was a repeat, and was refused for certain.
    bool m_isRepeatRefused = false;
    bool m_isUnknown = false;
};

} // namespace Dravelin::Clans
