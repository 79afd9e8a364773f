#pragma once

#include "engine/scene/Component.h"
#include "voice/older/AdminRoomListener.h"

namespace Dravelin {

class RoomConnection;

/// An administrator's listening to a room without a place in it, by two buttons of its lobby. A second press ends it.
/// The newer voice serves it itself; this is for the rooms of the older. The main scene holds the one instance.
class RoomListening : public Component {
    Q_OBJECT
    SCENE_INSTANCE(RoomListening, instance)
    /// On whichever voice the room speaks.
    SHOWN_VALUE(bool, isListening, false)

public:
    /// Listens to what everybody may hear.
    Q_INVOKABLE void ListenToRoom();
    /// Listens to all that is said.
    Q_INVOKABLE void ListenToRoom2() { StartManagedRoomListen(false); }

    void HandleListenToRoom2Reply(RoomConnection& origin, const QStringList& fields);

protected:
    void OnFrame() override;
    void OnDestroyed() override { m_listener.reset(); }

private:
    void StartManagedRoomListen(bool publicOnly);
    bool IsEligible() const;

    /// What the listener listens to.
    QPointer<RoomConnection> m_room;
    bool m_publicOnly = false;
    std::unique_ptr<AdminRoomListener> m_listener;
};

} // namespace Dravelin
