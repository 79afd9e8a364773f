#include "rooms/create/CreatRoomManager.h"

#include "engine/input/ListFocus.h"
#include "engine/scene/Tint.h"
#include "media/pictures/RoomBackgroundImageBinding.h"
#include "net/NetworkManager.h"
#include "net/Notices.h"
#include "net/RoomPlayer.h"
#include "rooms/backgrounds/RoomBackgroundPicker.h"
#include "rooms/common/NewScenarioLobbyExtensions.h"
#include "rooms/common/RoomRules.h"
#include "rooms/create/RoomCreationBackgroundGuard.h"
#include "rooms/create/ScenarioCreationTimingUi.h"
#include "scenarios/catalog/ScenarioCatalogState.h"
#include "services/legacy/MorvaneService.h"
#include "settings/GameState.h"
#include "shell/UIManager.h"
#include "table/chairs/RoomChairImage.h"
#include "table/layout/DynamicRoomManager.h"
#include "ui/Toast.h"

namespace Dravelin {

using namespace NewScenariosClient;

namespace {

const QList<DynamicRoomConfig>& Backgrounds() {
    return DynamicRoomManager::instance->roomConfigs;
}

QString BackgroundName(int id) {
    return QString("پس‌زمینه %1").arg(id + 1);
}

/// Without its link nobody knows which chairs the server takes.
bool IsRefusedChair(int id) {
    const NetworkManager& network = *NetworkManager::instance;
    return RoomChairCatalog::IsNew(id) && network.LobbyState() == LinkState::Accepted &&
           !network.neighbours.competitions->SupportsNewChairs();
}

int ChosenIndex(const QQuickItem* dropDown) {
    return valueOf(dropDown, "currentIndex").toInt();
}

} // namespace

QML_COMPONENT(CreatRoomManager)

void CreatRoomManager::OnCreated() {
    const LobbyEvents* lobby = NetworkManager::instance->lobbyEvents;
    connect(lobby, &LobbyEvents::roomCreated, this, [this] {
        if (m_awaitsRoom)
            hide(element());
    });
    connect(lobby, &LobbyEvents::roomRefused, this, [this] {
        if (textOf(txtCreatRoomPassword).isEmpty())
            setText(txtCreatRoomPassword, m_sentPassword);
        m_sentPassword.clear();
    });
    connect(GameState::instance, &GameState::accountChanged, this, [this] {
        if (IsActive())
            ChangeOccured();
    });
    connect(newScenarios, &NewScenarioLobbyExtensions::changed, this,
            [](int id) { NewScenarioClientBridge::RequestCreationDetails(id, true); });
    connect(&ScenarioCatalogState::Combined(), &ScenarioCatalogState::Changed, this, [this] {
        if (IsActive())
            NewScenarioClientBridge::RequestCreationDetails(getActiveSenarioIndex(), false);
    });
}

void CreatRoomManager::OnShown() {
    setShown(tglHideMesssage, RoomPlayer::IsStaff());
    setShown(tglHideView, RoomPlayer::IsStaff());
    NewScenarioClientBridge::RequestCreationDetails(getActiveSenarioIndex(), true);
    ChangeOccured();
    BindDataFromServer();
}

void CreatRoomManager::OnHidden() {
    m_awaitsRoom = false;
    // The next room is open to all, unless the player says otherwise.
    m_sentPassword.clear();
    setText(txtCreatRoomPassword, {});
    setChecked(tglCreatRoomPassword, false);
}

int CreatRoomManager::getActiveSenarioIndex() const {
    return newScenarios->selection;
}

void CreatRoomManager::EnsureCreationGeneration() {
    const int generation = NewScenarioClientBridge::CreationCatalogGeneration();
    if (std::exchange(m_creationGeneration, generation) != generation)
        CreationTimes.Clear();
}

bool CreatRoomManager::ChooseBackground(int id) {
    if (id < 0 || id >= Backgrounds().size())
        return false;
    CurentRoomIndex = id;
    ChangeOccured();
    return true;
}

void CreatRoomManager::MoveChair(int step) {
    CurentChairIndex = RoomChairCatalog::Move(CurentChairIndex, step, RoomChairCatalog::LegacyCount);
    ChangeOccured();
}

void CreatRoomManager::OpenBackgroundPicker() {
    QList<RoomBackgroundPicker::Background> backgrounds;
    for (int id = 0; id < Backgrounds().size(); ++id)
        backgrounds.append({id, BackgroundName(id), {}});
    const auto level = [] {
        return RoomCreationBackgroundGuard::Enabled() ? RoomPlayer::Access() : RoomBackgroundPicker::ManagerLevel;
    };
    backgroundPicker->Open(
        backgrounds, CurentRoomIndex, [this] { return IsActive(); }, level,
        [this](int id) { return ChooseBackground(id); }, true);
}

void CreatRoomManager::ChangeOccured() {
    const DynamicRoomConfig& config = Backgrounds()[CurentRoomIndex];
    const bool isNight = isChecked(tglNight);
    for (QQuickItem* preview : {imgRoom, ImgRoomChair}) {
        RoomBackgroundImageBinding::TryBind(preview, CurentRoomIndex);
        setColour(preview, isNight ? config.colorNight : config.colorDay);
    }
    RoomChairImage::Bind(imgChiar, CurentChairIndex, false);
    setColour(imgChiar, Tinted(config.colorChairAmbient, isNight ? config.colorNight : Qt::white));
    Publish(backgroundName, BackgroundName(CurentRoomIndex));
    Publish(chairName, RoomChairCatalog::Name(CurentChairIndex));

    const BaseInfo& prices = GameState::instance->baseINFO;
    const int chairPrice = RoomChairCatalog::CreationCost(CurentChairIndex, prices.GemChair);
    const int backgroundPrice = CurentRoomIndex == 0 ? 0 : prices.GemRoom;
    totalPrice = chairPrice + backgroundPrice + prices.GemCreateRoom;
    setText(txtPriceTotal, QString::number(totalPrice));
    setText(txtPriceChair, QString::number(chairPrice));
    setText(txtPriceRoom, QString::number(backgroundPrice));
    Publish(ownGems, GameState::instance->CashUserData->Gem);

    RoomCreationBackgroundGuard::Ensure(this)->Refresh();
    NetworkManager::instance->neighbours.competitions->BaseCostChanged();
}

void CreatRoomManager::BindDataFromServer() {
    ListNames({});
    Publish(isLoadingNames, true);
    MorvaneService::instance->GetRoomNames([self = QPointer(this), request = ++m_namesRequest](const auto& names) {
        if (!self || request != self->m_namesRequest)
            return;
        self->ListNames(names.value_or(QList<RoomName>()));
        self->Publish(self->isLoadingNames, false);
        self->Publish(self->haveNamesFailed, !names);
    });
}

void CreatRoomManager::ListNames(const QList<RoomName>& names) {
    rooms.clear();
    QStringList options;
    for (const RoomName& name : names) {
        const QString shown = UIManager::RemoveTag(name.name);
        if (name.state == RoomRules::NameApproved && !options.contains(shown)) {
            rooms.append(name);
            options.append(shown);
        }
    }
    setValue(dropDownRoonNames, "model", options);
    setValue(dropDownRoonNames, "currentIndex", 0);
}

void CreatRoomManager::AddRoom() {
    const NetworkManager& network = *NetworkManager::instance;
    if (!RoomRules::CheckPlayTime())
        return;
    const RoomName* name = RequiredName();
    if (!name)
        return;
    if (IsRefusedChair(CurentChairIndex))
        return Toast::Show(
            "این سرور هنوز صندلی‌های جدید را پشتیبانی نمی‌کند؛ یک صندلی قدیمی انتخاب کنید.",
            4);
    if (network.neighbours.competitions->InterceptCreate())
        return;
    if (!RoomCreationBackgroundGuard::CanCreate(this))
        return Toast::Show(
            "این پس‌زمینه هنوز خریداری نشده یا اطلاعات خرید آن آماده نیست.",
            4);
    if (GameState::instance->CashUserData->Gem < totalPrice)
        return Toast::Show("الماس کافی ندارید!");
    if (network.LobbyState() != LinkState::Accepted)
        return Toast::Show(Notices::NotConnected, 2);
    CreationDefinition definition = ScenarioCreationTimingUi::TryContext();
    const std::optional<TalkTime> clocks = ScenarioCreationTimingUi::TryBuildTimes(definition);
    if (!clocks)
        return Toast::Show(definition.error, 4);
    if (const std::optional<QString> password = Password())
        Send(*name, *password, *clocks, definition.configured);
}

const RoomName* CreatRoomManager::ChosenName() const {
    const int chosen = ChosenIndex(dropDownRoonNames);
    return chosen >= 0 && chosen < rooms.size() ? &rooms[chosen] : nullptr;
}

const RoomName* CreatRoomManager::RequiredName() const {
    const RoomName* name = ChosenName();
    if (!name) {
        leadTo(dropDownRoonNames);
        Toast::Show("باید یک نام انتخاب گردد!");
    }
    return name;
}

std::optional<QString> CreatRoomManager::Password() const {
    if (!isChecked(tglCreatRoomPassword))
        return QString();
    const QString password = textOf(txtCreatRoomPassword);
    if (!password.isEmpty() && Message::CanCarry(password))
        return password;
    if (password.isEmpty())
        Toast::Show("برای اتاق خصوصی یک رمز وارد کنید.");
    else
        Toast::Show(Notices::InvalidInput, 4);
    leadTo(txtCreatRoomPassword);
    return std::nullopt;
}

LobbyDefinition CreatRoomManager::Definition(const RoomName& name) const {
    return {.RoomName = name.name,
            .RoomId = name.id,
            .IsClan = name.IsClan,
            .ScenarioId = getActiveSenarioIndex(),
            .Background = CurentRoomIndex,
            .Chair = CurentChairIndex,
            .Narrator = ChosenIndex(dropDownRavi),
            .RandomSeats = isChecked(tglRandomSeat),
            .HideMessages = RoomPlayer::IsStaff() && isChecked(tglHideMesssage),
            .HideViewing = RoomPlayer::IsStaff() && isChecked(tglHideView),
            .IsPublic = !isChecked(tglCreatRoomPassword)};
}

void CreatRoomManager::Send(const RoomName& name, const QString& password, const TalkTime& clocks, bool areExact) {
    if (!Message::CanCarry(name.name))
        return Toast::Show(Notices::InvalidInput, 4);

    const LoginData& account = *GameState::instance->CashUserData;
    const LobbyDefinition room = Definition(name);
    const QString message = Message::CreateMessageCreateRoom(
        room.RoomName, account.Username, room.ScenarioId, room.IsPublic, password, account.DisplayName,
        GameType::CustomRoom, room.Background, room.Chair, room.Narrator, clocks.timeMoarefe / 1000,
        clocks.timeChalenge / 1000, clocks.timeTurnNormal / 1000, clocks.timeDefaiie / 1000,
        clocks.timeKalamAkhar / 1000, clocks.timeChaous / 1000, clocks.timeNightDeraz / 1000,
        clocks.timeNightCity / 1000, room.HideViewing ? account.AccType : 0, room.HideMessages, room.RandomSeats,
        room.RoomId, room.IsClan);
    AwaitRoom();
    // First, since it may be refused at once.
    m_sentPassword = password;
    setText(txtCreatRoomPassword, {});
    NetworkManager::instance->SendCreateRoom(areExact ? ScenarioCreationTimingDraft::ApplyWireTimes(message, clocks)
                                                      : message);
}

} // namespace Dravelin
