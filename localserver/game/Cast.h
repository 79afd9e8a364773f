#pragma once

#include "localserver/game/RoleBook.h"
#include "protocol/rooms/GameRecords.h"

#include <QRandomGenerator>

#include <optional>

namespace Dravelin::Local {

struct Player {
    int seat = 0;
    QString name;
    bool isPerson = false;
    int role = RoleBook::PlainCitizen;
    RoleBook::Team team = RoleBook::Team::City;
    /// Those that are not used up.
    QList<RoleBook::Power> powers;
    bool isAlive = true;
    bool hasArmour = false;
    /// The shot of a gun that was handed over in the night.
    std::optional<MessageGameType> dayShot;
    /// How much the table distrusts the player. Accusations raise it, support lowers it, and votes follow it.
    int suspicion = 0;
    QList<WorkDetail> works;

    bool IsDeraz() const { return team == RoleBook::Team::Deraz; }
};

using Players = QList<Player*>;

/// The players of one simulated game, which owns the cast, and the dice by which the simulated ones decide.
class Cast {
public:
    using Filter = std::function<bool(const Player&)>;

    explicit Cast(quint32 seed) : m_random(seed) {}

    /// Adds the players in the order of their seats.
    void Add(const Player& player);
    /// The same, with what the role of a classic scenario brings.
    void Add(int scenario, Player player);
    /// Null when the seat does not play.
    Player* At(int seat);
    Players All(const Filter& filter = {});
    Players Living(const Filter& filter = {});
    QList<int> DeadSeats();
    /// None while the game goes on.
    std::optional<RoleBook::Team> Winner();

    bool Chance(double probability) { return m_random.generateDouble() < probability; }
    /// Of a list that is not empty.
    auto AnyOf(const auto& list) { return list[m_random.bounded(int(std::size(list)))]; }
    void Shuffle(auto& list) { std::ranges::shuffle(list, m_random); }

    /// Whom a simulated player turns against; null when there is nobody. The deraz spare their own, and the others
    /// follow the table's suspicion and a hunch that is right more often than chance.
    Player* SuspectOf(const Player& player);
    /// Whether a simulated player raises a hand against the accused.
    bool WouldVote(const Player& voter, const Player& accused, double eagerness);

    /// While set, simulated players leave people alone, so that nobody's game is over before it has begun.
    bool sparesPeople = true;

private:
    bool Spares(const Player& player, const Player& other) const;

    std::map<int, Player> m_players;
    bool m_hasPowers = false;
    QRandomGenerator m_random;
};

} // namespace Dravelin::Local
