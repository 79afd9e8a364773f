#include "competitions/lobby/PublicLobbyBridge.h"

#include "competitions/prizes/PublicLobbyPanel.h"
#include "net/NetworkManager.h"
#include "services/legacy/MorvaneService.h"
#include "ui/Toast.h"

namespace Dravelin::Competitions {

QML_COMPONENT(PublicLobbyBridge)

namespace {

constexpr double CapabilitiesPause = 30;
constexpr double RecordPause = 5;

struct Capabilities {
    static constexpr int KnownVersion = 1;

    int serverId = 0;
    bool enabled = false;
    bool startEnabled = false;
    int publicEndVersion = 0;
    int maxPlayers = PublicLobbyBridge::MostPlayers;
    /// An integer, or none.
    Json chairCatalogVersion;
    bool officialEnabled = false;
    int officialContractVersion = 0;

    RECORD(serverId | Present() | AtLeast(1), enabled | OrDefault(), startEnabled | OrDefault(),
           publicEndVersion | OrDefault(), maxPlayers | OrDefault(), chairCatalogVersion | OrDefault(),
           officialEnabled | OrDefault(), officialContractVersion | OrDefault())
};

struct RoomRecord {
    QString kind;
    RECORD(kind | OrDefault())
};

} // namespace

void PublicLobbyBridge::OnCreated() {
    NetworkManager& network = *NetworkManager::instance;
    network.neighbours.competitions = std::shared_ptr<CompetitionNeighbour>(std::shared_ptr<void>(), this);
    connect(network.lobbyEvents, &LobbyEvents::stateChanged, this, &PublicLobbyBridge::Reset);
    connect(network.lobbyEvents, &LobbyEvents::roomsChanged, this, &PublicLobbyBridge::FollowOwnRooms);
    connect(network.gameEvents, &GameEvents::gameFinished, this, &PublicLobbyBridge::AwaitGems);
}

void PublicLobbyBridge::OnDestroyed() {
    m_session.Cancel();
    if (NetworkManager::instance)
        NetworkManager::instance->neighbours.competitions = std::make_shared<CompetitionNeighbour>();
}

Scope PublicLobbyBridge::Work() const {
    if (!IsCurrent())
        throw std::runtime_error("NotConnected");
    return {this, m_session.Token()};
}

void PublicLobbyBridge::Reset() {
    m_session.Cancel();
    Client.Cancel();
    m_account.reset();
    ServerId = 0;
    m_hasNewChairs = false;
    m_nextCapabilities = 0;
    for (bool* offer : {&isPublicEnabled, &isStartEnabled, &isOfficialEnabled})
        Publish(*offer, false);
    Money.Release();
    Official.Release();
    Creation.Reset();
    RefreshKind();
    FollowRoom();
}

void PublicLobbyBridge::OnFrame() {
    if (m_account && !m_account->IsCurrent())
        Reset();
    if (NetworkManager::instance->LobbyState() != LinkState::Accepted)
        return;
    if (!m_account) {
        m_account = ResultsContext::ReadCurrent();
        if (!m_account)
            return;
        m_session = CancellationSource::LinkedTo({m_account->Ended()});
    }
    if (ServerId == 0 && Time::Real() >= m_nextCapabilities)
        Forget(ReadCapabilities());
    Creation.CompareWithPage();
    Official.Follow();
    FollowRoom();
}

Task<> PublicLobbyBridge::ReadCapabilities() {
    const Scope work = Work();
    m_nextCapabilities = std::numeric_limits<double>::infinity();
    try {
        const Json answer = co_await work(Client.Ask("capabilities", Json::object()));
        const auto offer = FromJson<Capabilities>(answer, {});
        ServerId = offer.serverId;
        MaximumPlayers = std::min(offer.maxPlayers, MostPlayers);
        m_hasNewChairs = offer.chairCatalogVersion.is_number_integer() && offer.chairCatalogVersion >= 2;
        Publish(isPublicEnabled, offer.enabled);
        Publish(isStartEnabled,
                offer.enabled && offer.startEnabled && offer.publicEndVersion == Capabilities::KnownVersion);
        Publish(isOfficialEnabled,
                offer.officialEnabled && offer.officialContractVersion == Capabilities::KnownVersion);
        Money.Bind(ServerId, m_account->UserId);
        Official.Bind(ServerId, m_account->UserId);
        RefreshKind();
    } catch (const std::exception&) {
        work.ThrowIfOver();
        m_nextCapabilities = Time::Real() + CapabilitiesPause;
    }
}

void PublicLobbyBridge::FollowRoom() {
    const NetworkManager& network = *NetworkManager::instance;
    const bool isInLobby = m_account && network.IsRoomLinkUp() && network.phase == Phase::lobby;
    const QUuid room = isInLobby ? network.roomConnection->roomDetail.roomIdentity : QUuid();
    if (m_room != room) {
        m_room = room;
        m_nextRead = 0;
        ShowRoom({});
    }
    const bool isOffered = isPublicEnabled || isOfficialEnabled;
    if (!isOffered || m_room.isNull() || Client.Count() > 0 || Time::Real() < m_nextRead)
        return;
    m_nextRead = Time::Real() + RecordPause;
    Forget(ReadRoom(m_room));
}

Task<> PublicLobbyBridge::ReadRoom(QUuid room) {
    const Scope work = Work();
    try {
        const Json record = co_await work(Client.Ask("info", Json::object(), room));
        if (m_room != room)
            co_return;
        ShowRoom(record);
        if (auto* panel = componentOf<PublicLobbyPanel>(window->Element()); panel && hasPrizes)
            panel->ObserveVersions(room, record);
    } catch (const std::exception&) {
        // It is read again soon.
    }
}

void PublicLobbyBridge::ShowRoom(const Json& record) {
    const QString kind = FromJson<std::optional<RoomRecord>>(record, {}).value_or(RoomRecord()).kind;
    m_info = record;
    Publish(hasPrizes, kind == "public");
    Publish(hasEvent, kind == "official" && Official.ObserveRoom(m_room, record));
}

void PublicLobbyBridge::OpenLobby() {
    if (hasPrizes && !isOpeningPrizes)
        Forget(OpenLobbyAsync());
}

Task<> PublicLobbyBridge::OpenLobbyAsync() {
    const Scope work = Work();
    Publish(isOpeningPrizes, true);
    const auto end = work.AtEnd([this] { Publish(isOpeningPrizes, false); });
    const QUuid room = m_room;
    const Json info = m_info;
    try {
        const Json prizes = co_await work(Client.Ask("prizes", Json::object(), room));
        if (m_room == room)
            Window().OpenLobby(*this, room, info, prizes);
    } catch (const std::exception& failure) {
        work.ThrowIfOver();
        Notify(PublicPrizeDraft::CodeOf(failure));
    }
}

PublicLobbyPanel& PublicLobbyBridge::Window() const {
    window->Make();
    return *componentOf<PublicLobbyPanel>(window->Element());
}

void PublicLobbyBridge::OpenPending(const QString& news) {
    Window().OpenPending(*this, news);
}

void PublicLobbyBridge::OpenAnyPending() {
    // Nothing can be done about an unreadable record, so it must not hide an operation that can be settled.
    if (Official.Pending() || (Official.HasPending() && !Money.HasPending()))
        Official.CheckPending();
    else
        OpenPending();
}

void PublicLobbyBridge::RefreshKind() {
    Publish(isPublicSelected, Creation.Kind() == RoomKind::Public);
    Publish(isOfficialSelected, Creation.Kind() == RoomKind::Official);
    Publish(isKindLocked, Money.HasPending() || Official.HasPending());
}

void PublicLobbyBridge::RefreshBalance() {
    MorvaneService::instance->RefreshBalance();
}

void PublicLobbyBridge::FollowOwnRooms() {
    const NetworkManager& network = *NetworkManager::instance;
    const QSet<QUuid> before = std::exchange(m_ownRooms, network.OwnRooms());
    if (!m_ownRooms.contains(before) && network.LobbyState() == LinkState::Accepted)
        AwaitGems();
}

void PublicLobbyBridge::AwaitGems() {
    // Whoever came back to his game has no lobby link.
    if (const auto account = ResultsContext::ReadCurrent())
        Forget(ReadBalanceForAWhile(account->Ended()));
}

Task<> PublicLobbyBridge::ReadBalanceForAWhile(CancellationToken signedOut) {
    const Scope reading = m_balance.Begin(std::move(signedOut));
    // The last time is after a judges' round.
    for (const double pause : {0, 5, 30, 60}) {
        co_await Delay(pause, reading.Token());
        RefreshBalance();
    }
}

void PublicLobbyBridge::ToastText(const QString& text) {
    Toast::Show(text, 4);
}

void PublicLobbyBridge::Receive(ServerConnection& link, const QString& packet) {
    Client.Receive(link, packet);
}

void PublicLobbyBridge::Receive(RoomConnection& link, qint64 epoch, const QString& packet) {
    emit roomPacketReceived(link, epoch, packet);
}

} // namespace Dravelin::Competitions
