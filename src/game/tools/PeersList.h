#pragma once

#include "engine/scene/Component.h"

namespace Dravelin {

struct RoomUser;

/// Everybody who is connected to the room, seated or not, asked for anew each time the list is shown. The main scene
/// holds the one instance.
class PeersList : public Component {
    Q_OBJECT
    SCENE_INSTANCE(PeersList, instance)
    ELEMENT(rootPeersItem)
    TEMPLATE(templatePeersItem)

public:
    Q_INVOKABLE void ShowPeersConnectedPanel();
    void Bind(const QList<RoomUser>& peers);

signals:
    void requested();
    void answered();

protected:
    void OnCreated() override;
    void OnShown() override { ShowPeersConnectedPanel(); }
};

/// One row of the list of peers.
class PeersItem : public Component {
    Q_OBJECT
    ELEMENT(txtId)
    ELEMENT(txtUsername)
    /// Nobody bans themself.
    SHOWN_VALUE(bool, isOwn, false)

public:
    void Bind(const QString& id, const QString& username);
    /// Bans the peer from the room and removes the row.
    Q_INVOKABLE void Kick();
};

} // namespace Dravelin
