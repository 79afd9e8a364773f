#include "rooms/match/MatchmakerManager.h"

#include "account/CustomizationSessionCoordinator.h"
#include "core/Setting.h"
#include "net/MatchMakerConnection.h"
#include "net/NetworkManager.h"
#include "protocol/rooms/MatchmakerSettings.h"
#include "rooms/common/RoomRules.h"
#include "services/hub/ServiceHub.h"
#include "settings/Dal.h"
#include "settings/GameState.h"
#include "shell/UIManager.h"
#include "shell/audio/MusicPlayer.h"
#include "ui/Toast.h"
#include "ui/text/TextValueBinder.h"

#include <QRandomGenerator>

namespace Dravelin {
namespace {

/// Every classic scenario has at least these roles.
constexpr int RoleCount = 10;

QString TitleOf(int scenario) {
    static const QList<int> gameStrings{0, 1, 6, 7};
    if (scenario < 0 || scenario >= gameStrings.size())
        return RoomRules::ScenarioName(scenario);
    return TextValueBinder::GetTextValue(TopicLanguage::GameStrings, gameStrings[scenario]);
}

ServerModel ServerOf(const RoomServerRecived& offer) {
    ServerModel server;
    server.ServerAddress = offer.IP;
    server.ServerPort = offer.Port;
    server.VoipBitrate = offer.VoipBitrate;
    server.VoipFrameCount = offer.VoipFrameCount;
    server.VoipGainProcess = offer.VoipGainProcess;
    server.VoipAutoGain = offer.VoipAutoGain;
    server.VoipBuferprecent = qRound(offer.VoipBuferprecent);
    server.VoipBuferLength = offer.VoipBuferLength;
    return server;
}

} // namespace

QML_COMPONENT(MatchmakerManager)

void MatchmakerManager::OnCreated() {
    const NetworkManager* network = NetworkManager::instance;
    connect(network, &NetworkManager::shutDown, this, &MatchmakerManager::DisconnectFromMatchmaker);
    connect(network->roomEvents, &RoomEvents::matchRoomAuthenticated, this, &MatchmakerManager::NowJointoRoom);
}

void MatchmakerManager::OnDestroyed() {
    // The component itself is freed later, and until then its link would go on answering for a scene that is gone.
    delete matchMakerConnection;
}

void MatchmakerManager::ConnectToMatchmaker(int scenario) {
    // Nobody gets a seat by a match without delivered art.
    if (Setting<MatchmakerSettings>().server.isEmpty() || !ServiceHub::Instance->IsAssetDeliveryEnabled())
        return Toast::Show("بازی سریع در دسترس نیست.");
    if (GameState::instance->CashUserData->Key < GameState::instance->baseINFO.KeyMatchmaker)
        return Toast::Show("کلید کافی ندارید!");
    DisconnectFromMatchmaker();
    SenarioIndex = scenario;

    NetworkManager& network = *NetworkManager::instance;
    network.gameMode = scenario;
    network.gameType = GameType::MatchMaker;
    network.SetBaseUI(UIManager::instance->panelGame);
    network.start();

    Publish(hasFailed, false);
    setText(txtTitleMatchmaker, TitleOf(scenario));
    setText(txtMatchmaker, "شروع اتصال به سرور...");
    setValue(imgMatchmaker, "scenario", scenario);
    ShowImage(QRandomGenerator::global()->bounded(RoleCount));
    show(element());
    OpenLink();
}

void MatchmakerManager::OpenLink() {
    const auto& settings = Setting<MatchmakerSettings>();
    auto* link = new MatchMakerConnection(settings.server, settings.port, this);
    connect(link, &MatchMakerConnection::statusChanged, this,
            [this](const QString& text) { setText(txtMatchmaker, text); });
    connect(link, &MatchMakerConnection::OnServerSayJoinToRoom, this, &MatchmakerManager::NowConnectToRoom);
    connect(link, &MatchMakerConnection::failed, this, [this](const QString& notice) {
        Toast::Show(notice);
        DisconnectFromMatchmaker();
        Publish(hasFailed, true);
    });
    matchMakerConnection = link;
    link->Start();
}

void MatchmakerManager::LeftFromMatchmaker() {
    DisconnectFromMatchmaker();
    MusicPlayer::instance->SetState(MusicPlayer::Home);
    NetworkManager::instance->end();
    setText(txtMatchmaker, "خروج...");
    hide(element());
}

void MatchmakerManager::DisconnectFromMatchmaker() {
    CurentImage = -1;
    setOpacity(imgMatchmaker, 1);
    if (matchMakerConnection)
        matchMakerConnection->End();
    delete matchMakerConnection;
}

void MatchmakerManager::NowConnectToRoom(const RoomServerRecived& offer) {
    roomDetail = offer;
    DisconnectFromMatchmaker();

    room = {};
    room.CreatorUsername = room.CreatorDisplayname = "Server";
    room.id = roomDetail.ID;
    room.name = roomDetail.name;
    room.IP = roomDetail.IP;
    room.Port = roomDetail.Port;
    room.UdpSenderPort = roomDetail.UdpSenderPort;
    room.UdpReciverPort = roomDetail.UdpReciverPort;
    room.SenarioIndex = SenarioIndex;
    NetworkManager::instance->serverModel = ServerOf(roomDetail);
    Dal::SetServerModel(NetworkManager::instance->serverModel);
    NetworkManager::instance->ConnectToRoom(GameType::MatchMaker, room);
}

void MatchmakerManager::NowJointoRoom() {
    NetworkManager::instance->PasswordRoom = roomDetail.Password;
    Forget(JoinAsync());
}

/// A change of the owned items has them read anew, and without them nobody knows how the player looks. The time limit
/// of entering the room holds for this wait, too.
Task<> MatchmakerManager::JoinAsync() {
    const Scope join = m_join.Begin({});
    CustomizationSessionCoordinator& items = *ServiceHub::Instance->Customization();
    co_await join(items.EnsureReadyAsync(items.Session()));
    NetworkManager::instance->JoinRoom(roomDetail.ID, roomDetail.Password);
}

void MatchmakerManager::ShowImage(int role) {
    CurentImage = role;
    TimeImage = 0;
    setValue(imgMatchmaker, "role", role);
    setOpacity(imgMatchmaker, 0);
}

void MatchmakerManager::OnFrame() {
    if (CurentImage < 0)
        return;
    const double cycle = 2 * FadeInOutDurationInSec + LengthImageInSec;
    TimeImage += Time::Delta();
    if (TimeImage >= cycle)
        ShowImage((CurentImage + 1) % RoleCount);
    else if (TimeImage <= FadeInOutDurationInSec)
        setOpacity(imgMatchmaker, TimeImage / FadeInOutDurationInSec);
    else if (TimeImage > FadeInOutDurationInSec + LengthImageInSec)
        setOpacity(imgMatchmaker, 1 - TimeImage / cycle);
}

} // namespace Dravelin
