#include "localserver/game/NightDeeds.h"

namespace Dravelin::Local {

using RoleBook::Effect;

bool NightDeeds::MayTarget(const Player& actor, const RoleBook::Power& power, const Player& target) {
    if (power.effect == Effect::Revive)
        return !target.isAlive;
    if (power.effect == Effect::Rescue)
        return target.isAlive;
    return target.isAlive && &target != &actor && !(actor.IsDeraz() && target.IsDeraz());
}

bool NightDeeds::IsTargetOf(Effect effect, const Player& player) const {
    return std::ranges::any_of(m_deeds, [&](const Deed& deed) {
        return deed.power.effect == effect && deed.target == &player &&
               (effect == Effect::Block || !IsBlocked(*deed.actor));
    });
}

NightDeeds::Outcome NightDeeds::Settle() {
    Outcome outcome;
    for (const Deed& deed : std::as_const(m_deeds)) {
        const bool succeeded = !IsBlocked(*deed.actor) && Apply(deed, outcome);
        deed.actor->works.append({deed.power.action, deed.target->seat, succeeded});
        if (deed.power.onceOnly)
            deed.actor->powers.removeIf([&](const auto& power) { return power.action == deed.power.action; });
    }
    m_deeds.clear();
    return outcome;
}

bool NightDeeds::Apply(const Deed& deed, Outcome& outcome) const {
    Player& target = *deed.target;
    const auto kill = [&](Player& player) {
        if (!outcome.killed.contains(&player))
            outcome.killed.append(&player);
        return &player == &target;
    };
    switch (deed.power.effect) {
    case Effect::Block: return true;
    case Effect::Rescue: return IsTargetOf(Effect::Shoot, target);
    case Effect::Inquire: return target.IsDeraz();
    case Effect::Arm:
        target.dayShot = deed.power.action == MessageGameType::GrantGunReal ? MessageGameType::FireRoozReal
                                                                            : MessageGameType::FireRoozFake;
        return true;
    case Effect::Revive: outcome.revived.append(&target); return true;
    case Effect::Shoot:
        return !IsTargetOf(Effect::Rescue, target) && !std::exchange(target.hasArmour, false) && kill(target);
    case Effect::ShootWithCare: return kill(target.team == RoleBook::Team::City ? *deed.actor : target);
    case Effect::Guess: return deed.guessedRole == target.role && kill(target);
    }
    return false;
}

} // namespace Dravelin::Local
