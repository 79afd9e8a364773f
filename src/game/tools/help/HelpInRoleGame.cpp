#include "game/tools/help/HelpInRoleGame.h"

#include "game/board/GamePlayManager.h"
#include "net/NetworkManager.h"
#include "protocol/rooms/RoleLists.h"

namespace Dravelin {

namespace {
/// There is no deal for too few or too many members, and that must not grey out every role.
std::optional<QList<int>> IfKnown(const QList<int>& roles) {
    return roles.isEmpty() ? std::nullopt : std::optional(roles);
}

std::optional<QList<int>> RolesOfComingGame(const NetworkManager& network) {
    return network.gameMode <= GameMode::PedarKhanande
               ? IfKnown(makeRoleListbyUserCount(int(network.users.size()), network.gameMode))
               : std::nullopt;
}

std::optional<QList<int>> RolesOfRunningGame() {
    const GamePlayManager* board = GamePlayManager::instance;
    return board ? IfKnown(board->rolesInGame) : std::nullopt;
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
    const NetworkManager& network = *NetworkManager::instance;
    if (network.phase == Phase::Game)
        SetMasks(RolesOfRunningGame());
    else if (!lobbyMode)
        SetMasks(std::nullopt);
    else if (network.phase == Phase::lobby)
        SetMasks(RolesOfComingGame(network));
}

void HelpInRoleGame::SetMasks(const std::optional<QList<int>>& presentRoleIds) {
    for (const auto [role, overlay] : roleViews.asKeyValueRange())
        setShown(overlay, presentRoleIds && !presentRoleIds->contains(role));
}

} // namespace Dravelin
