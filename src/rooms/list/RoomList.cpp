#include "rooms/list/RoomList.h"

#include "net/NetworkManager.h"
#include "net/RoomPlayer.h"
#include "rooms/list/RoomItem.h"
#include "scenarios/catalog/ScenarioCatalogState.h"
#include "ui/text/InteractionText.h"

#include <QRandomGenerator>

namespace Dravelin {

using NewScenariosClient::ScenarioCatalogState;

QML_COMPONENT(RoomList)

void RoomList::OnCreated() {
    m_rows.DrawRow = [this](const QQuickItem* row, int index) {
        componentOf<RoomItem>(row)->BindUI(m_listed[index].ToDetails());
    };
    connect(NetworkManager::instance, &NetworkManager::shutDown, this, [this] { hide(element()); });
    const LobbyEvents* lobby = NetworkManager::instance->lobbyEvents;
    connect(lobby, &LobbyEvents::stateChanged, this, &RoomList::ShowLinkState);
    connect(lobby, &LobbyEvents::roomsChanged, this, [this] {
        ShowLinkState();
        DrawRooms();
    });
    connect(&ScenarioCatalogState::Combined(), &ScenarioCatalogState::Changed, this, &RoomList::DrawRooms);
}

void RoomList::OnShown() {
    m_lots = QRandomGenerator::global()->generate64();
    Publish(serverName, NetworkManager::instance->serverModel.ServerName);
    ShowLinkState();
    DrawRooms();
}

void RoomList::ShowLinkState() {
    const NetworkManager& network = *NetworkManager::instance;
    const LinkState state = network.LobbyState();
    Publish(hasFailed, state == LinkState::Ended);
    Publish(isReconnecting, state == LinkState::Reconnecting);
    const bool isAnswered = state == LinkState::Accepted && network.serverConnection->hasListedRooms;
    Publish(isLoading, !hasFailed && !isAnswered);
}

QList<int> RoomList::Arrange(const QList<RoomDefenation>& rooms) const {
    struct Rank {
        bool isOwn;
        int score;
        size_t lot;
        int place;

        auto operator<=>(const Rank&) const = default;
    };

    const NetworkManager& network = *NetworkManager::instance;
    // The player types what the list shows.
    const QString name = InteractionText::Plain(network.filterRoomByNameRoom);
    const auto isMeant = [&](int place) {
        const RoomDefenation& room = rooms[place];
        return network.filterRoomBySenarioIndexs.contains(room.SenarioIndex) &&
               (name.isEmpty() || InteractionText::Plain(room.displayName).contains(name));
    };
    if (std::optional<QList<int>> chosen = network.neighbours.management->Sorted(rooms)) {
        chosen->removeIf([&](int place) { return !isMeant(place); });
        return *chosen;
    }

    std::vector<Rank> ranks;
    for (int place = 0; place < rooms.size(); ++place) {
        if (!isMeant(place))
            continue;
        const RoomDefenation& room = rooms[place];
        ranks.push_back({RoomPlayer::Is(room.CreatorUsername), room.score, qHash(room.id, m_lots), place});
    }
    std::ranges::sort(ranks, std::greater());

    QList<int> order;
    std::ranges::transform(ranks, std::back_inserter(order), &Rank::place);
    return order;
}

void RoomList::DrawRooms() {
    const QList<RoomDefenation>& rooms = NetworkManager::instance->rooms;
    if (rooms.isEmpty() || IsActive())
        Draw(rooms, Arrange(rooms));
}

void RoomList::Draw(const QList<RoomDefenation>& rooms, const QList<int>& order) {
    m_listed.clear();
    for (const int place : order)
        m_listed.append(rooms[place]);
    m_rows.Resize(int(m_listed.size()));
    m_rows.RefreshShown();
    Publish(hasRooms, !rooms.isEmpty());
}

void RoomList::Refresh() {
    m_lots = QRandomGenerator::global()->generate64();
    if (hasFailed)
        NetworkManager::instance->start();
    else
        NetworkManager::instance->RefreshRooms();
}

} // namespace Dravelin
