#include "interaction/bridge/NewScenarioClientBridge.h"

#include "game/board/GamePlayManager.h"
#include "game/board/GameSession.h"
#include "interaction/board/InteractionGameView.h"
#include "interaction/settings/NewScenarioRoomSettingsPanel.h"
#include "media/roles/SelfRoleUi.h"
#include "media/scenarios/ScenarioAssetCatalog.h"
#include "net/NetworkManager.h"
#include "net/RoomPlayer.h"
#include "protocol/interaction/InteractionCodec.h"
#include "protocol/interaction/InteractionRoomSettingsSnapshot.h"
#include "talk/room/RoomMicrophoneStateSync.h"
#include "ui/Toast.h"

namespace Dravelin::NewScenariosClient {

QML_COMPONENT(NewScenarioClientBridge)

namespace {

NetworkManager& Network() {
    return *NetworkManager::instance;
}

bool PlaysNewer() {
    return GameMode::MayBeNewer(Network().gameMode);
}

} // namespace

void NewScenarioClientBridge::OnCreated() {
    m_lobbyScenarios.Ask = [this](std::optional<int> scenario) { return AskLobby(scenario); };
    // The views connect to the controller later, and so hear everything after the bridge.
    connect(&m_controller, &InteractionClientController::StateChanged, this, &NewScenarioClientBridge::Present);
    connect(&m_controller, &InteractionClientController::stateConfirmed, this,
            [this](const InteractionProjection& state) {
                TakeSnapshot(state);
                m_game.GoOn(state);
            });
    connect(&m_controller, &InteractionClientController::PendingChanged, this, [this] { m_game.RefreshControls(); });
    connect(&m_controller, &InteractionClientController::ProtocolError, this, &NewScenarioClientBridge::DropLink);
    m_controller.SendRequested = [this](const QString& message) { SendReply(message); };

    Network().neighbours.scenarios = std::shared_ptr<ScenarioNeighbour>(std::shared_ptr<void>(), this);
    connect(Network().roomEvents, &RoomEvents::scenarioChanged, this, &NewScenarioClientBridge::ChangeScenario);
    connect(Network().gameEvents, &GameEvents::gameStarted, this, &NewScenarioClientBridge::BeginGame);
    connect(Network().gameEvents, &GameEvents::gameResumed, this, [this] { m_game.BeginBoard(); });
}

void NewScenarioClientBridge::OnDestroyed() {
    // The views may have gone before.
    m_controller.disconnect();
    ForgetRoom();
    if (NetworkManager::instance)
        Network().neighbours.scenarios = std::make_shared<ScenarioNeighbour>();
    ScenarioCatalogState::Combined().Reset();
}

void NewScenarioClientBridge::OnFrame() {
    if (!NewProtocolRoom())
        return;
    // What the room's management allows may come after the state of the game that it belongs to.
    const RoomManagement::RoomManagementState* rules = Network().neighbours.management->Current();
    if (const qint64 sequence = rules ? rules->Sequence : 0; std::exchange(m_rulesSequence, sequence) != sequence)
        m_game.RefreshControls();
    m_game.Advance();
}

// The lobby.

void NewScenarioClientBridge::BeginBaseConnection(ServerConnection& lobby) {
    m_lobby = &lobby;
    ++m_catalogGeneration;
    m_lobbyScenarios.BeginConnection();
    RebuildCatalog();
}

void NewScenarioClientBridge::ReceiveBaseCapabilities(ServerConnection& lobby, const QString& payload) {
    if (m_lobby != &lobby)
        return;
    try {
        if (!m_lobbyScenarios.Receive(InteractionCodec::DecodeCapabilities(payload)))
            return;
    } catch (const JsonError&) {
        return Log::Warning("NewScenario", "New scenario catalog response is invalid.");
    }
    // What is new shows in the room list, until the player filters it out.
    for (const int scenario : m_lobbyScenarios.TakeDiscovered())
        if (!Network().filterRoomBySenarioIndexs.contains(scenario))
            Network().filterRoomBySenarioIndexs += scenario;
    RebuildCatalog();
    emit Network().lobbyEvents->roomsChanged();
}

void NewScenarioClientBridge::RebuildCatalog() {
    ScenarioCatalogState::Combined().Combine(m_lobbyScenarios.Catalogue(), m_lobbyScenarios.Unavailable(),
                                             IsInRoom() ? &m_roomCatalogue : nullptr);
}

bool NewScenarioClientBridge::AskLobby(std::optional<int> scenario) {
    if (!CanAdvertiseInteractions() || !m_lobby || !m_lobby->IsConnected())
        return false;
    m_lobby->SendOnceAccepted(Message::CreateMessageInteractionCapabilities(scenario, m_lobbyScenarios.SupportsZive()));
    return true;
}

void NewScenarioClientBridge::RequestCreationDetails(int scenario, bool refresh) {
    if (Active)
        Active->m_lobbyScenarios.RequestCreationDetails(scenario, refresh);
}

bool NewScenarioClientBridge::IsCreationDetailsPending(int scenario) {
    return Active && Active->m_lobbyScenarios.IsCreationDetailsPending(scenario);
}

CreationDefinition NewScenarioClientBridge::TryGetCreationDefinition(int scenario) {
    return Active ? Active->m_lobbyScenarios.TryGetCreationDefinition(scenario)
                  : LobbyScenarios().TryGetCreationDefinition(scenario);
}

void NewScenarioClientBridge::RequestScenarioDetails(int scenario) {
    if (!IsInRoom() || !m_room->IsConnected() || scenario != Network().gameMode)
        m_lobbyScenarios.RequestCreationDetails(scenario, true);
    else if (GameMode::MayBeNewer(scenario) || m_agreement.supportsPilotSettings)
        AskRoom(scenario);
}

// The agreement with the room.

bool NewScenarioClientBridge::CanAdvertiseInteractions() const {
    return ScenarioAssetCatalog::Instance();
}

bool NewScenarioClientBridge::IsInRoom() const {
    return m_room && NetworkManager::instance && Network().roomConnection == m_room;
}

bool NewScenarioClientBridge::NewProtocolRoom() const {
    return IsInRoom() && m_room->InteractionProtocol && PlaysNewer();
}

bool NewScenarioClientBridge::IsConfigurable() const {
    return NewProtocolRoom() || (IsInRoom() && m_agreement.pilotSettings && GameMode::IsOlder(Network().gameMode));
}

bool NewScenarioClientBridge::UseZiveRoomProtocol(const RoomConnection& room) const {
    return Network().roomConnection == &room &&
           (Network().gameMode == GameMode::Zive || m_lobbyScenarios.SupportsZive() ||
            (IsRoom(room) && m_roomSupportsZive));
}

void NewScenarioClientBridge::AskRoom(int scenario) {
    if (!CanAdvertiseInteractions())
        return;
    m_room->SendOnceAccepted(Message::CreateMessageInteractionCapabilities(scenario, UseZiveRoomProtocol(*m_room)));
}

void NewScenarioClientBridge::BeginRoomConnection(RoomConnection& room) {
    if (Network().roomConnection != &room)
        return;
    if (!IsRoom(room))
        ForgetRoom();
    SelfRoleUi::ClearAll();
    m_room = &room;
    m_room->InteractionProtocol = false;
    m_agreement = {};
    m_controller.Disconnect();
    m_game.Disconnected();
}

void NewScenarioClientBridge::RoomDisconnected(RoomConnection& room) {
    if (!IsRoom(room))
        return;
    SelfRoleUi::ClearAll();
    m_agreement = {};
    m_controller.Disconnect();
    m_game.Disconnected();
    if (NewScenarioRoomSettingsPanel::instance)
        NewScenarioRoomSettingsPanel::instance->Hide();
}

void NewScenarioClientBridge::LeaveRoom(RoomConnection& room) {
    if (IsRoom(room))
        ForgetRoom();
}

void NewScenarioClientBridge::ForgetRoom() {
    SelfRoleUi::ClearAll();
    if (m_room)
        m_room->InteractionProtocol = false;
    m_room = nullptr;
    m_roomSupportsZive = false;
    m_agreement = {};
    m_roomCatalogue.Reset();
    RebuildCatalog();
    m_controller.Reset();
    m_game.Leave();
    ForgetSettings();
}

void NewScenarioClientBridge::ChangeScenario(int scenario) {
    if (!IsInRoom())
        return;
    RoomConnection* const room = m_room;
    const bool supportsPilotSettings = m_agreement.supportsPilotSettings;
    const bool supportsZive = m_roomSupportsZive;
    ForgetRoom();
    m_room = room;
    m_agreement.supportsPilotSettings = supportsPilotSettings;
    m_roomSupportsZive = supportsZive;
    if (GameMode::MayBeNewer(scenario) || (GameMode::IsOlder(scenario) && supportsPilotSettings))
        AskRoom(scenario);
}

void NewScenarioClientBridge::ReceiveRoomCapabilities(RoomConnection& room, const QString& payload) {
    if (!IsRoom(room) || !IsInRoom())
        return;
    try {
        Negotiate(InteractionCodec::DecodeCapabilities(payload));
    } catch (const JsonError&) {
        m_room->InteractionProtocol = false;
        Log::Warning("NewScenario", "New scenario room negotiation failed.");
    }
}

void NewScenarioClientBridge::Negotiate(const InteractionCapabilityResponse& answer) {
    if (!answer.Accepted)
        return;
    m_roomSupportsZive |= answer.Supports(Feature::Zive);
    if (answer.SettingsOnly)
        return TakeOlderSettings(answer);
    m_agreement.supportsPilotSettings = answer.Supports(Feature::PilotSettings);
    if (PlaysNewer())
        TakeNewerRoom(answer);
    else
        TakeOlderRoom(answer);
}

void NewScenarioClientBridge::TakeOlderSettings(const InteractionCapabilityResponse& answer) {
    if (answer.RequestedScenarioId != Network().gameMode)
        return;
    m_roomCatalogue.Apply(answer);
    RebuildCatalog();
    m_agreement.supportsPilotSettings = true;
    m_agreement.pilotSettings = m_roomCatalogue.IsConfigurable(Network().gameMode);
    if (m_agreement.pilotSettings)
        DescribeSettings();
    else
        ForgetSettings();
}

void NewScenarioClientBridge::TakeOlderRoom(const InteractionCapabilityResponse& answer) {
    m_room->InteractionProtocol = false;
    m_roomCatalogue.Apply(answer);
    RebuildCatalog();
    if (!m_agreement.supportsPilotSettings) {
        m_agreement.pilotSettings = false;
        ForgetSettings();
    } else if (GameMode::IsOlder(Network().gameMode) && m_agreement.pilotRequest != Network().gameMode) {
        m_agreement.pilotRequest = Network().gameMode;
        AskRoom(m_agreement.pilotRequest);
    }
}

void NewScenarioClientBridge::TakeNewerRoom(InteractionCapabilityResponse answer) {
    const int scenario = Network().gameMode;
    answer.Scenarios.removeIf([=](const auto& entry) { return entry.ScenarioId != scenario; });
    if (answer.Scenarios.isEmpty())
        return;
    m_roomCatalogue.Apply(answer);
    RebuildCatalog();
    const bool isAgreed = m_roomCatalogue.IsNewScenario(scenario);
    if (std::exchange(m_room->InteractionProtocol, isAgreed) != isAgreed) {
        if (isAgreed)
            m_controller.BeginConnection(scenario);
        else
            m_controller.Disconnect();
    }
    if (isAgreed)
        DescribeSettings();
}

// The room's settings.

void NewScenarioClientBridge::DescribeSettings() {
    const InteractionScenarioCatalogEntry* entry = ScenarioCatalogState::Combined().TryGetScenario(Network().gameMode);
    if (NewScenarioRoomSettingsPanel::instance && entry)
        NewScenarioRoomSettingsPanel::instance->SetDescriptor(*entry);
}

void NewScenarioClientBridge::ForgetSettings() {
    m_confirmedSettings.clear();
    if (NewScenarioRoomSettingsPanel::instance)
        NewScenarioRoomSettingsPanel::instance->Clear();
}

bool NewScenarioClientBridge::CanEditRoomSettings() {
    if (!ConfigurableRoom() || Network().phase != Phase::lobby || !Network().IsRoomLinkUp())
        return false;
    return Network().neighbours.management->CanLobby().value_or(RoomPlayer::IsCreator());
}

void NewScenarioClientBridge::ShowRoomSettings() {
    NewScenarioRoomSettingsPanel* panel = NewScenarioRoomSettingsPanel::instance;
    if (!panel || !ConfigurableRoom() || Network().phase != Phase::lobby)
        return;
    Active->DescribeSettings();
    if (!Active->m_confirmedSettings.isEmpty())
        panel->ApplySnapshot(Active->m_confirmedSettings);
    panel->Show();
    Active->RequestScenarioDetails(Network().gameMode);
}

void NewScenarioClientBridge::SendRoomSettings(const QString& message) {
    if (CanEditRoomSettings())
        Network().roomConnection->SendAsyncFrame(message);
}

void NewScenarioClientBridge::ReceiveRoomSettings(RoomConnection& room, const QString& payload) {
    if (!IsRoom(room) || !IsConfigurable())
        return;
    try {
        if (InteractionRoomSettingsSnapshot::Decode(payload).ScenarioId != Network().gameMode)
            return;
    } catch (const JsonError&) {
        return Log::Warning("NewScenario", "New scenario room settings snapshot is invalid.");
    }
    m_confirmedSettings = payload;
    if (NewScenarioRoomSettingsPanel::instance)
        NewScenarioRoomSettingsPanel::instance->ApplySnapshot(payload);
}

void NewScenarioClientBridge::NotifyRoomSettingsRejected(RoomConnection&) {
    NewScenarioRoomSettingsPanel* panel = NewScenarioRoomSettingsPanel::instance;
    if (panel && panel->Pending())
        panel->NotifyRejected();
}

// The game.

void NewScenarioClientBridge::BeginGame() {
    // The room's last game has left its end on the board.
    if (const auto last = m_controller.Current(); last && last->PublicState.Finished) {
        m_controller.ForgetGame();
        m_game.Leave();
    }
    m_game.BeginBoard();
}

void NewScenarioClientBridge::ReceiveGame(RoomConnection& room, MessageGameType type, const QString& payload) {
    if (!IsRoom(room))
        return;
    if (!NewProtocolRoom()) {
        // The room takes this for a newer game, but the client could not agree to one. The game itself goes on.
        room.TakeSnapshot(false);
        if (GameSession::instance && Network().phase == Phase::Game)
            GameSession::instance->AwaitState();
    } else if (type == MessageGameType::InteractionState) {
        m_controller.HandleState(payload);
    } else if (type == MessageGameType::InteractionReceipt) {
        m_controller.HandleReceipt(payload);
    }
}

void NewScenarioClientBridge::SendReply(const QString& gameMessage) {
    if (NewProtocolRoom() && m_room->isAuthenticated)
        m_room->SendAsyncFrameGameMessage(gameMessage);
    else
        m_controller.Disconnect();
}

void NewScenarioClientBridge::DropLink(const QString& code) {
    Log::Warning("NewScenario", "New scenario: invalid protocol data (" + code + ").");
    m_controller.Disconnect();
    if (m_room)
        m_room->Disconnect();
}

void NewScenarioClientBridge::TakeSnapshot(const InteractionProjection& state) {
    m_room->TakeSnapshot(state.PublicState.Finished);
    GameSession* session = GameSession::instance;
    if (!session)
        return;
    if (!state.PublicState.Finished)
        session->EndExitOffer();
    else if (!state.Result)
        session->OfferExit();
}

void NewScenarioClientBridge::Present(const InteractionProjection& state, bool gameChanged) {
    TakeSnapshot(state);
    if (state.MicrophoneIndicators)
        ClientVoice::RoomMicrophoneStateSync::ApplyPlayerIndicators(
            *m_room, HideZiveIndicatorsForStream(*m_room) ? 0 : state.MicrophoneIndicators->OpenMask);
    const bool isHeld = m_game.Apply(state, gameChanged);
    if (Network().phase == Phase::lobby) {
        if (gameChanged)
            m_room->AwaitStart();
    } else if (!isHeld) {
        DropLink("DeferredOverflow");
    } else if (GameSession::instance) {
        GameSession::instance->EndLateReveal();
    }
}

void NewScenarioClientBridge::GamePanelReady(RoomConnection& room) {
    if (!IsRoom(room) || !NewProtocolRoom())
        return;
    if (NewScenarioRoomSettingsPanel::instance)
        NewScenarioRoomSettingsPanel::instance->Hide();
    m_game.ShowScene();
}

void NewScenarioClientBridge::ReceiveLegacyAuxiliary(RoomConnection& room, MessageGameType type,
                                                     const QStringList& Params) {
    if (!IsRoom(room) || !NewProtocolRoom() || Network().phase == Phase::lobby || !GamePlayManager::instance)
        return;
    switch (type) {
        using enum MessageGameType;
    case Like:
    case DisLike:
    case Emoji:
    case Support:
    case Hate: GamePlayManager::instance->Do(type, Params); break;
    case Award:
        if (const auto awards = ParseRecord<QList<Dravelin::Award>>(Params.value(0)))
            m_game.SetAwards(*awards);
        else
            Log::Warning("NewScenario", "New scenario: the awards are invalid.");
        break;
    case ShowRole: {
        bool hasSeat = false;
        bool hasRole = false;
        const int seat = Params.value(1).toInt(&hasSeat);
        const int role = Params.value(2).toInt(&hasRole);
        if (hasSeat && hasRole)
            m_game.ShowRole(seat, role, Params[0] == u"True" || Params[0] == u"true");
        break;
    }
    default: break;
    }
}

void NewScenarioClientBridge::ApplyMicrophonePermission(RoomConnection&, bool isAllowed) {
    if (NewProtocolRoom())
        InteractionGameView::SetMicrophonePermission(isAllowed);
}

void NewScenarioClientBridge::RequestResultPage(int page) {
    QString error;
    if (Active)
        Active->m_controller.RequestResultPage(page, error);
}

void NewScenarioClientBridge::ShowError(const QString& code) {
    if (code == u"PendingReply")
        return;
    if (code == u"AwaitingSnapshot")
        Toast::Show("در حال دریافت وضعیت بازی؛ کمی صبر کنید.");
    else if (code == u"StaleOffer" || code == u"StaleControl")
        Toast::Show("این فرصت پایان یافته است.");
    else
        Toast::Show("این انتخاب پذیرفته نشد؛ وضعیت فعلی ابزار را بررسی کنید.");
}

} // namespace Dravelin::NewScenariosClient
