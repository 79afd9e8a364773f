#pragma once

#include "localserver/game/Cast.h"

namespace Dravelin::Local {

/// What the players chose to do in one night, and what comes of it.
class NightDeeds {
public:
    struct Deed {
        Player* actor;
        RoleBook::Power power;
        Player* target;
        int guessedRole = -1;
    };
    struct Outcome {
        Players killed;
        Players revived;
    };

    /// Whether the power may be used on that player at all.
    static bool MayTarget(const Player& actor, const RoleBook::Power& power, const Player& target);

    void Add(const Deed& deed) { m_deeds.append(deed); }
    bool IsBlocked(const Player& player) const { return IsTargetOf(RoleBook::Effect::Block, player); }
    /// Uses up powers and armour, hands out guns and writes the works. Who dies or returns is left to the caller.
    Outcome Settle();

private:
    bool IsTargetOf(RoleBook::Effect effect, const Player& player) const;
    /// Whether the deed took effect.
    bool Apply(const Deed& deed, Outcome& outcome) const;

    QList<Deed> m_deeds;
};

} // namespace Dravelin::Local
