#include "localserver/game/Cast.h"

namespace Dravelin::Local {

using RoleBook::Team;

void Cast::Add(int scenario, Player player) {
    player.team = RoleBook::TeamOf(scenario, player.role);
    player.powers = RoleBook::PowersOf(scenario, player.role);
    player.hasArmour = RoleBook::IsArmoured(scenario, player.role);
    Add(player);
}

void Cast::Add(const Player& player) {
    m_players[player.seat] = player;
    m_hasPowers = m_hasPowers || !player.powers.isEmpty();
}

Player* Cast::At(int seat) {
    const auto found = m_players.find(seat);
    return found != m_players.end() ? &found->second : nullptr;
}

Players Cast::All(const Filter& filter) {
    Players players;
    for (auto& [seat, player] : m_players) {
        if (!filter || filter(player))
            players.append(&player);
    }
    return players;
}

Players Cast::Living(const Filter& filter) {
    return All([&](const Player& player) { return player.isAlive && (!filter || filter(player)); });
}

QList<int> Cast::DeadSeats() {
    QList<int> seats;
    for (const Player* dead : All(std::not_fn(&Player::isAlive)))
        seats.append(dead->seat);
    return seats;
}

std::optional<Team> Cast::Winner() {
    const qsizetype living = Living().size();
    const qsizetype deraz = Living(&Player::IsDeraz).size();
    if (!Living([](const Player& player) { return player.team == Team::Alone; }).isEmpty())
        return living <= 2 ? std::optional(Team::Alone) : std::nullopt;
    if (deraz == 0)
        return Team::City;
    return 2 * deraz >= living ? std::optional(Team::Deraz) : std::nullopt;
}

bool Cast::Spares(const Player& player, const Player& other) const {
    return &other == &player || (player.IsDeraz() && other.IsDeraz()) || (sparesPeople && other.isPerson);
}

Player* Cast::SuspectOf(const Player& player) {
    // In a scenario without abilities the city has only its wits.
    const int hunch = m_hasPowers ? 5 : 16;
    Players lots;
    for (Player* other : Living([&](const Player& other) { return !Spares(player, other); })) {
        const int weight = 2 + std::clamp(other->suspicion, -1, 6) + (other->IsDeraz() ? hunch : 0);
        lots.append(Players(weight, other));
    }
    return lots.isEmpty() ? nullptr : AnyOf(lots);
}

bool Cast::WouldVote(const Player& voter, const Player& accused, double eagerness) {
    const double hunch = accused.IsDeraz() ? 0.3 : voter.IsDeraz() ? 0.2 : -0.05;
    return !Spares(voter, accused) && Chance(eagerness + hunch + 0.06 * accused.suspicion);
}

} // namespace Dravelin::Local
