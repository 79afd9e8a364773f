#pragma once

#include <QPointer>
#include <QString>
#include <functional>
#include <optional>

namespace Dravelin {

/// Rules that several screens share.
class UiAccessRules {
public:
    /// Where the player stands, as the network knows it.
    struct Presence {
        bool inRunningGame = false;
        bool viewer = false;
        /// None, or negative, without a place in a room.
        std::optional<int> idInRoom;
    };

    /// The rules ask `source` for as long as `owner` lives.
    static void SetPresenceSource(QObject* owner, std::function<Presence()> source);

    static bool CanDeleteRoom(int access, const QString& actor, const QString& creator);
    /// A seated player may not chat in private while the game runs.
    static bool PrivateChatBlocked();
    /// Whether private chat may open; if not, tells the player why.
    static bool CheckPrivateChat();

private:
    static inline QPointer<QObject> m_sourceOwner;
    static inline std::function<Presence()> m_source;
};

} // namespace Dravelin
