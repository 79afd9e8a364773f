#pragma once

#include "core/Record.h"

namespace Dravelin::Clans {

enum class ClanOperationKind { Transfer, Vip };

/// A reward that a clan's creator gives to a member. The server carries out each id once, however often it is sent.
struct ClanOperation {
    QUuid OperationId;
    ClanOperationKind Kind = ClanOperationKind::Transfer;
    /// Who gives it.
    int ActorId = 0;
    int ClanId = 0;
    /// Who gets it.
    int UserId = 0;
    /// The gems from the treasury, or the id of the VIP quota.
    qint64 Value = 0;
    /// Its outcome is not known.
    bool Uncertain = true;

    RECORD(OperationId | Filled(), Kind | Within(0, 1), ActorId | AtLeast(1), ClanId | AtLeast(1), UserId | AtLeast(1),
           Value | AtLeast(1), Uncertain)

    std::string_view Contradiction() const {
        return Kind == ClanOperationKind::Transfer && !std::in_range<int>(Value) ? "gives more than a wallet holds"
                                                                                 : "";
    }
    /// Throws for one that `actor` could not have begun.
    void Validate(int actor) const;

    bool operator==(const ClanOperation&) const = default;
};

} // namespace Dravelin::Clans
