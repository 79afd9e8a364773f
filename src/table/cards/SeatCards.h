#pragma once

#include <QPointer>

#include <map>

namespace Dravelin {

class LobbyItem;

/// The table from seat id to the card that stands for that seat on the screen in use. Cards enter it when they are
/// bound and leave it when they are destroyed. Main thread only.
class SeatCards {
public:
    static inline std::map<int, QPointer<LobbyItem>> lobbyItems;

    static LobbyItem* CardOf(int IdInRoom);
    /// Replaces the seat's card; one card serves one seat.
    static void RegisterSoundReciverLobby(int IdInroom, LobbyItem* lb);
    static void UnRegisterSoundReciverLobby(int IdInroom) { lobbyItems.erase(IdInroom); }
    /// Takes the card from every seat but this one.
    static void CleanReciver(const LobbyItem* card, int IdInRoom);
    static void SetMicState(int IdInRoom, bool state);
};

} // namespace Dravelin
