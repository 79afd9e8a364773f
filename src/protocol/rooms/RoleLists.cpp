#include "protocol/rooms/RoleLists.h"

#include "protocol/rooms/GameKinds.h"

#include <array>

namespace Dravelin {
namespace {

constexpr int FewestPlayers = 4;
constexpr int PlainCitizen = 0;
constexpr int FactDeraz = 6;

/// The roles other than plain citizens, who take the remaining seats.
struct Deal {
    QList<int> standard;
    QList<int> mozakere;
    QList<int> pedarKhanande;
};

/// From four players upwards.
const std::array<Deal, Seats::PlayerCount - FewestPlayers + 1> deals{{
    {{2, 4, 8}, {2, 4, 8}, {2, 4, 8}},
    {{2, 4, 8}, {2, 4, 8}, {2, 4, 8}},
    {{2, 4, 5, 6, 8}, {2, 4, 5, 6, 8}, {2, 4, 5, 6, 8}},
    {{2, 3, 4, 6, 8}, {2, 3, 4, 6, 8}, {2, 3, 4, 6, 8}},
    {{1, 2, 3, 4, 5, 7, 8}, {1, 2, 3, 4, 5, 7, 8}, {2, 3, 4, 5, 7, 8}},
    {{1, 2, 3, 4, 5, 6, 7, 8}, {1, 2, 3, 4, 5, 6, 7, 8}, {1, 2, 3, 4, 5, 7, 8}},
    {{1, 2, 3, 4, 5, 6, 7, 8}, {1, 2, 3, 4, 5, 6, 7, 8}, {2, 3, 4, 5, 6, 7, 8}},
    {{1, 2, 3, 4, 5, 6, 7, 8, 10}, {1, 2, 3, 4, 5, 6, 7, 8, 10}, {1, 2, 3, 4, 5, 6, 7, 8}},
    {{1, 2, 3, 4, 5, 6, 7, 8, 9}, {1, 2, 3, 4, 5, 6, 7, 8, 6}, {1, 2, 3, 4, 5, 6, 7, 8}},
    {{1, 2, 3, 4, 5, 6, 7, 8, 9, 10}, {1, 2, 3, 4, 5, 6, 7, 8, 6, 10}, {1, 2, 3, 4, 5, 6, 7, 8, 9}},
    {{1, 2, 3, 4, 5, 6, 7, 8, 9, 11}, {1, 2, 3, 4, 5, 6, 7, 8, 6, 9}, {1, 2, 3, 4, 5, 6, 7, 8, 9}},
    {{1, 2, 3, 4, 5, 6, 7, 8, 9, 9, 11}, {1, 2, 3, 4, 5, 6, 7, 8, 6, 6, 9}, {1, 2, 3, 4, 5, 6, 7, 8, 9, 9}},
    {{1, 2, 3, 4, 5, 6, 7, 8, 9, 9, 11}, {1, 2, 3, 4, 5, 6, 7, 8, 6, 6, 9}, {1, 2, 3, 4, 5, 6, 7, 8, 9, 9}},
}};

QList<int> WithCitizens(int userCount, const QList<int>& others) {
    return QList<int>(userCount - others.size(), PlainCitizen) + others;
}

} // namespace

QList<int> makeRoleListbyUserCount(int userCount, int SenarioIndex) {
    if (userCount < FewestPlayers || userCount > Seats::PlayerCount)
        return {};
    const Deal& deal = deals[userCount - FewestPlayers];
    if (SenarioIndex == GameMode::Mozakere)
        return WithCitizens(userCount, deal.mozakere);
    return WithCitizens(userCount, SenarioIndex == GameMode::PedarKhanande ? deal.pedarKhanande : deal.standard);
}

QList<int> makeScenarioRoleList(int userCount, int SenarioIndex) {
    const auto onlyFor = [userCount](int players, const QList<int>& others) {
        return userCount == players ? WithCitizens(players, others) : QList<int>();
    };
    switch (SenarioIndex) {
    case GameMode::Jack: return onlyFor(11, {2, 3, 4, 5, 6, 7, 8, 10});
    case GameMode::Zudiac: return onlyFor(12, {1, 2, 3, 4, 5, 6, 7, 8, 9, 10});
    case GameMode::Sherlook: return onlyFor(16, {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14});
    case GameMode::Fact:
        if (userCount < FewestPlayers)
            return {};
        return WithCitizens(userCount, QList<int>(userCount / 3, FactDeraz));
    default: return makeRoleListbyUserCount(userCount, SenarioIndex);
    }
}

} // namespace Dravelin
