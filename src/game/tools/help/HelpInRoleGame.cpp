#include "game/tools/help/HelpInRoleGame.h"

#include "game/board/GamePlayManager.h"
#include "net/NetworkManager.h"
#include "net/protocol/RoleLists.h"

namespace Dravelin {

namespace {
std::optional<QList<int>> RolesOfComingGame(const NetworkManager& network) {
    constexpr int fewestPlayers = 4;
    const int players = int(network.users.size());
    if (players < fewestPlayers || network.gameMode > GameMode::PedarKhanande)
        return std::nullopt;
    return makeRoleListbyUserCount(players, network.gameMode);
}

std::optional<QList<int>> RolesOfRunningGame() {
    const GamePlayManager* board = GamePlayManager::instance;
    return board && !board->rolesInGame.isEmpty() ? std::optional(board->rolesInGame) : std::nullopt;
}
} // namespace

void HelpInRoleGame::SetRoleViews(const QList<RoleView>& views) {
    decltype(roleViews) next;
    for (const auto& [role, overlay] : views) {
        if (role < 0 || next.contains(role))
            throw std::invalid_argument("Guide role IDs must be nonnegative and unique.");
        next.insert(role, overlay);
    }
    roleViews = std::move(next);
}

void HelpInRoleGame::ApplyMasks(bool lobbyMode) {
    const NetworkManager* network = NetworkManager::instance;
    if (network && network->phase == Phase::Game)
        SetMasks(RolesOfRunningGame());
    else if (!network || !lobbyMode)
        SetMasks(std::nullopt);
    else if (network->phase == Phase::lobby)
        SetMasks(RolesOfComingGame(*network));
}

void HelpInRoleGame::SetMasks(const std::optional<QList<int>>& presentRoleIds) {
    for (const auto [role, overlay] : roleViews.asKeyValueRange())
        setShown(overlay, presentRoleIds && !presentRoleIds->contains(role));
}

} // namespace Dravelin
