#pragma once

#include "competitions/prizes/PublicPrizeDraft.h"
#include "core/Task.h"
#include "core/Throttle.h"
#include "protocol/rooms/LobbyWire.h"
#include "settings/AccountMark.h"

namespace Dravelin::Competitions {

class PublicLobbyBridge;
struct PendingMoney;

enum class RoomKind { Friendly, Public, Official };

/// What the create page makes when it is no ordinary room: its kind and, for a public competition, the prizes and what
/// they cost. The player sets up the prizes, sees their price, and makes exactly that room; whatever is changed in
/// between asks for a new price. Main thread only.
class RoomCreation {
public:
    explicit RoomCreation(PublicLobbyBridge& bridge) : m_bridge(bridge) {}

    RoomKind Kind() const { return m_kind; }
    void Select(RoomKind kind);
    /// Opens the prizes of a public room, or the events of an official one.
    void Configure();

    /// Asks what a room with these prizes costs, and keeps both for the create button. Gives the server's answer. A
    /// price that is `unwanted` before it comes counts for nothing.
    Task<Json> Quote(PublicPrizeDraft draft, CancellationToken unwanted = {});
    /// The create button was pressed. False when an ordinary room is to be made.
    bool Intercept();

    /// Puts the price of the competition in place of the ordinary one.
    void ShowPrice() const;
    /// Drops the price once the page says something else than was asked.
    void CompareWithPage();
    /// Back to an ordinary room.
    void Reset();
    /// The room was made: leaves the create page, and tells the player.
    void Finish(const QString& notice) const;

    /// The room as the create page has it. Throws a code when that is no room for a competition.
    static LobbyDefinition Definition(int playerCount);
    /// How many may play a competition of the chosen scenario, ascending. Empty, and a notice, when it cannot be one
    /// now.
    static QList<int> PlayerCounts(int most);
    /// The one that comes nearest to the usual; of two, the smaller.
    static int UsualCount(const QList<int>& counts);

private:
    /// A price holds for one room, which is asked for once.
    struct PreparedRoom {
        QUuid preparation;
        Json body;
        qint64 gems = 0;
    };

    static Json Body(const PublicPrizeDraft& draft);
    bool MatchesQuote() const;
    void DropQuote();
    Task<> Create();
    void Settle(const PendingMoney& creation, const LobbyReply& reply);
    /// Says why there is no room, or none yet.
    void Tell(const QString& code) const;

    PublicLobbyBridge& m_bridge;
    RoomKind m_kind = RoomKind::Friendly;
    /// The prizes whose price was asked for last, and by whom.
    PublicPrizeDraft m_draft;
    AccountMark m_draftOwner;
    std::optional<PreparedRoom> m_quote;
    Throttle m_nextComparison{0.3};
    /// A price or a room is being asked for.
    bool m_isBusy = false;
};

} // namespace Dravelin::Competitions
