#pragma once

#include "engine/scene/Component.h"
#include "interaction/bridge/LobbyScenarios.h"
#include "interaction/bridge/ScenarioGame.h"
#include "net/Neighbours.h"
#include "net/RoomConnection.h"
#include "net/ServerConnection.h"
#include "protocol/management/RoomManagement.h"

namespace Dravelin::NewScenariosClient {

/// Joins the newer scenarios to the links and to the classic screens. It agrees with each room on how its game is
/// played, and passes the game's states to the controller and on to the board. The main scene holds the one instance;
/// the static operations do nothing without it. What NetworkManager's neighbours offer is asked for there.
class NewScenarioClientBridge : public Component, public ScenarioNeighbour {
    Q_OBJECT
    SCENE_INSTANCE(NewScenarioClientBridge, Active)

public:
    /// The present room has settings: it plays a newer scenario, or a classic one that can be set.
    static bool ConfigurableRoom() { return Active && Active->IsConfigurable(); }
    static bool CanEditRoomSettings();
    static void ShowRoomSettings();
    /// Takes a whole message. It goes out only while the player may change the settings.
    static void SendRoomSettings(const QString& message);

    /// Rises with every new lobby link: what was drafted on an older catalogue is void.
    static int CreationCatalogGeneration() { return Active ? Active->m_catalogGeneration : 0; }
    /// With `refresh`, also when the details are known already.
    static void RequestCreationDetails(int scenario, bool refresh);
    static bool IsCreationDetailsPending(int scenario);
    /// Asks for the details that are missing.
    static CreationDefinition TryGetCreationDefinition(int scenario);

    static void RequestResultPage(int page);
    /// Tells the player why something was refused.
    static void ShowError(const QString& code);

    // What the links tell.
    bool CanAdvertiseInteractions() const override;
    bool UseZiveRoomProtocol(const RoomConnection& room) const override;
    void BeginBaseConnection(ServerConnection& lobby) override;
    void ReceiveBaseCapabilities(ServerConnection& lobby, const QString& payload) override;
    void BeginRoomConnection(RoomConnection& room) override;
    void RoomDisconnected(RoomConnection& room) override;
    void LeaveRoom(RoomConnection& room) override;
    void ReceiveRoomCapabilities(RoomConnection& room, const QString& payload) override;
    void ReceiveRoomSettings(RoomConnection& room, const QString& payload) override;
    void NotifyRoomSettingsRejected(RoomConnection& room) override;
    void ReceiveGame(RoomConnection& room, MessageGameType type, const QString& payload) override;
    void ReceiveLegacyAuxiliary(RoomConnection& room, MessageGameType type, const QStringList& Params) override;
    void ApplyMicrophonePermission(RoomConnection& room, bool isAllowed) override;
    void GamePanelReady(RoomConnection& room) override;

    // What the classic screens ask (ClassicGestures.cpp).
    bool NewProtocolRoom() const override;
    bool IsNight() const override;
    bool IsPastReveal() const override;
    void SubmitOrdinaryVote() override;
    void SubmitChallengeRequest() override;
    bool ActivateAbility(const QString& ability, std::optional<int> target, bool showError) override;
    void SubmitSkip() override;
    void SubmitControl(const QString& control, std::optional<int> target,
                       const std::optional<QString>& choice) override;
    bool MayDisplaySpeaker(int seat) const override;
    void RequestScenarioDetails(int scenario) override;
    /// Somebody who streams a game is not shown who speaks.
    bool HideZiveIndicatorsForStream(const RoomConnection& room) const;

protected:
    void OnCreated() override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    /// What the present room has said on its present connection.
    struct Agreement {
        bool supportsPilotSettings = false;
        /// Its classic scenario has settings.
        bool pilotSettings = false;
        /// The classic scenario whose settings were asked for last.
        int pilotRequest = Seats::None;
    };

    bool IsRoom(const RoomConnection& room) const { return m_room == &room; }
    /// The bridge's room is the one that the player is in.
    bool IsInRoom() const;
    bool IsConfigurable() const;
    void RebuildCatalog();
    bool AskLobby(std::optional<int> scenario);
    void AskRoom(int scenario);
    void ForgetRoom();
    void ChangeScenario(int scenario);
    void Negotiate(const InteractionCapabilityResponse& answer);
    void TakeOlderSettings(const InteractionCapabilityResponse& answer);
    void TakeOlderRoom(const InteractionCapabilityResponse& answer);
    void TakeNewerRoom(InteractionCapabilityResponse answer);
    void DescribeSettings();
    void ForgetSettings();

    void BeginGame();
    void SendReply(const QString& gameMessage);
    /// Ends the wait for a state.
    void TakeSnapshot(const InteractionProjection& state);
    void Present(const InteractionProjection& state, bool gameChanged);
    void DropLink(const QString& code);

    const InteractionOffer* FindAbility(QStringView ability) const;
    bool MaySkipManaged(const RoomManagement::RoomManagementGameState& managed) const;

    InteractionClientController m_controller;
    ScenarioGame m_game{m_controller};
    LobbyScenarios m_lobbyScenarios;
    ScenarioCatalogState m_roomCatalogue;
    QPointer<ServerConnection> m_lobby;
    /// Whether it plays a newer game is its own `InteractionProtocol`.
    QPointer<RoomConnection> m_room;
    Agreement m_agreement;
    /// Holds from one connection of a room to the next.
    bool m_roomSupportsZive = false;
    /// As the room sent them last.
    QString m_confirmedSettings;
    int m_catalogGeneration = 0;
    /// Of the management's state that the board's buttons follow.
    qint64 m_rulesSequence = 0;
};

} // namespace Dravelin::NewScenariosClient
