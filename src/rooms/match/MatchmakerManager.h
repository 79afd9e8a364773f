#pragma once

#include "core/Scope.h"
#include "engine/scene/Component.h"
#include "protocol/rooms/RoomDetails.h"
#include "protocol/rooms/RoomServerRecived.h"

namespace Dravelin {

class MatchMakerConnection;

/// The controller of the quick-match panel: it owns the link to the matchmaker, shows role pictures while the player
/// waits, and joins the room that is offered.
class MatchmakerManager : public Component {
    Q_OBJECT
    SCENE_INSTANCE(MatchmakerManager, instance)
    ELEMENT(imgMatchmaker)
    ELEMENT(txtMatchmaker)
    ELEMENT(txtTitleMatchmaker)
    SETTING_AS(double, fadeInOutDurationInSec, FadeInOutDurationInSec, 0.5)
    SETTING_AS(double, lengthImageInSec, LengthImageInSec, 3)
    /// The matchmaker could not be reached, or refused the player.
    SHOWN_VALUE(bool, hasFailed, false)

public:
    QPointer<MatchMakerConnection> matchMakerConnection;
    /// The last offer, and the room made from it.
    RoomServerRecived roomDetail;
    RoomDetails room;
    int SenarioIndex = 0;
    /// The role whose picture is shown; -1 while nobody waits.
    int CurentImage = -1;
    double TimeImage = 0;

    Q_INVOKABLE void ConnectToMatchmaker(int scenario);
    Q_INVOKABLE void Retry() { ConnectToMatchmaker(SenarioIndex); }
    Q_INVOKABLE void LeftFromMatchmaker();
    /// Ends the link and leaves the panel as it is.
    void DisconnectFromMatchmaker();
    void NowConnectToRoom(const RoomServerRecived& offer);
    void NowJointoRoom();

protected:
    void OnCreated() override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    void OpenLink();
    void ShowImage(int role);
    Task<> JoinAsync();

    LoadScope m_join{this};
};

} // namespace Dravelin
