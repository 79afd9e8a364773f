#include "table/layout/DynamicRoomManager.h"

#include "engine/scene/Tint.h"
#include "media/pictures/RoomBackgroundImageBinding.h"
#include "net/NetworkManager.h"
#include "shell/UIManager.h"
#include "table/chairs/ChairItem.h"
#include "table/chairs/RoomChairCatalog.h"
#include "table/chairs/RoomChairImage.h"
#include "table/layout/TemplatePositions.h"

namespace Dravelin {

QML_COMPONENT(DynamicRoomManager)

void DynamicRoomManager::OnCreated() {
    RoomBackgroundImageBinding::ActiveRoomBackground.AnswerBy(this, [this] { return activeConfigID; });
    connect(UIManager::instance, &UIManager::daylightChanged, this, [this](bool night) {
        isNight = night;
        RedrawLight();
    });
}

void DynamicRoomManager::EnterRoom(int background, int chair) {
    activeConfigID = IsBackground(background) ? background : 0;
    activeChairID = RoomChairCatalog::Known(chair, RoomChairCatalog::LegacyCount) ? chair : 0;
    isNight = false;
}

void DynamicRoomManager::SetDummyPosition() {
    const bool inLobby = DebugMode ? DebugLobbyRoom : NetworkManager::instance->phase == Phase::lobby;
    TemplatePositions* table = inLobby ? lobbyTable : gameTable;
    if (table == m_table)
        return;
    m_table = table;
    m_drawnSpan = -1;
    LastactiveConfigID = -1;
}

void DynamicRoomManager::Refresh() {
    SetDummyPosition();
    if (!m_table)
        return;
    if (!IsBackground(activeConfigID))
        activeConfigID = std::max(0, LastactiveConfigID);

    if (getBiggestIDInRoom() != m_drawnSpan || activeChairID != LastactiveChairID)
        DrawChairs();
    if (getIsNight() == NowDay || activeConfigID != LastactiveConfigID)
        drawBG();
}

void DynamicRoomManager::DrawChairs() {
    const QList<QPointer<ChairItem>> former = std::exchange(PlacedChair, {});
    m_drawnSpan = getBiggestIDInRoom();
    LastactiveChairID = activeChairID;
    if (const auto pattern = getCurentPatern())
        for (const auto row : {SeatRow::Left, SeatRow::Bottom, SeatRow::Right, SeatRow::Top, SeatRow::Outside})
            PlaceRow(*pattern, row);
    for (const QPointer<ChairItem>& chair : former)
        if (chair && !PlacedChair.contains(chair))
            destroy(chair->element());
    RepositionTemplateLocations();
    m_table->callOnEnableMeToAll();
}

/// A chair that stands there already only gets another number.
void DynamicRoomManager::PlaceRow(const ArrangmentPattern& pattern, SeatRow::Id row) {
    QQuickItem* line = m_table->rows.value(row);
    const QList<QQuickItem*> standing = line->childItems();
    const int count = pattern.CountIn(row);
    const bool backwards = row == SeatRow::Right || row == SeatRow::Top;
    for (int place = 0; place < count; ++place) {
        QQuickItem* element =
            place < standing.size() ? standing[place] : instantiate(m_table->templateChair, line, {{"place", place}});
        if (ChairItem* chair = componentOf<ChairItem>(element)) {
            chair->Bind(pattern.FirstSeatOf(row) + (backwards ? count - 1 - place : place), row);
            PlacedChair << chair;
        }
    }
}

void DynamicRoomManager::RepositionTemplateLocations() {
    if (!m_table)
        return;
    for (const ChairItem* chair : std::as_const(PlacedChair))
        if (chair)
            moveCentreTo(m_table->Anchor(chair->Number - 1), centreOf(chair->element()));
}

void DynamicRoomManager::drawBG() {
    if (!IsBackground(activeConfigID))
        return;
    NowDay = !getIsNight();
    for (const bool day : {true, false}) {
        QQuickItem* picture = getActiveBackground(day);
        RoomBackgroundImageBinding::TryBind(picture, activeConfigID);
        setColour(picture, day ? getActiveConfig().colorDay : getActiveConfig().colorNight);
    }
    if (m_table)
        m_table->SetNight(!NowDay);
    RedrawLight();
    LastactiveConfigID = activeConfigID;
}

void DynamicRoomManager::RedrawLight() {
    for (ChairItem* chair : std::as_const(PlacedChair))
        if (chair)
            chair->ReLight();
    // The moderators' cards bring their chairs.
    if (m_table)
        m_table->callOnEnableMeToAll();
}

bool DynamicRoomManager::ApplyLobbyChairSkin(int chairId) {
    if (!RoomChairCatalog::Known(chairId, RoomChairCatalog::LegacyCount))
        return false;
    activeChairID = LastactiveChairID = chairId;
    for (const ChairItem* chair : std::as_const(PlacedChair))
        if (chair)
            RoomChairImage::Bind(chair->imgChair, chairId, true);
    return true;
}

bool DynamicRoomManager::getIsLeftSide(int Number, int& group) const {
    if (Number >= Seats::PlayerCount) {
        group = SeatRow::Outside;
        return false;
    }
    const auto pattern = getCurentPatern();
    group = pattern ? pattern->RowOf(Number) : SeatRow::Left;
    switch (group) {
    case SeatRow::Bottom: return Number != pattern->FirstSeatOf(SeatRow::Bottom);
    case SeatRow::Top: {
        const int place = Number - pattern->FirstSeatOf(SeatRow::Top);
        return place == 0 || place >= pattern->TopCount;
    }
    default: return group == SeatRow::Left;
    }
}

const DynamicRoomConfig& DynamicRoomManager::getActiveConfig() const {
    return roomConfigs[IsBackground(activeConfigID) ? activeConfigID : 0];
}

QQuickItem* DynamicRoomManager::getActiveBackground(bool dayBackground) const {
    if (!m_table)
        return nullptr;
    return dayBackground ? m_table->imgDay : m_table->imgNight;
}

int DynamicRoomManager::getBiggestIDInRoom() const {
    if (DebugMode)
        return std::min(DebugCount, ArrangmentPattern::LargestSpan);

    // A player who has left a running game keeps card and chair.
    int span = m_table ? m_table->PlayerSpan() : 0;
    for (const RoomUser& user : std::as_const(NetworkManager::instance->users))
        if (!Seats::IsViewer(user.IdInRoom))
            span = std::max(span, user.IdInRoom + 1);
    return std::min(span, ArrangmentPattern::LargestSpan);
}

std::optional<ArrangmentPattern> DynamicRoomManager::getCurentPatern() const {
    return ArrangmentPattern::ForSpan(getBiggestIDInRoom());
}

int DynamicRoomManager::getCurentCount() const {
    return DebugMode ? DebugCount : int(NetworkManager::instance->users.size());
}

QColor DynamicRoomManager::ChairLight() const {
    const DynamicRoomConfig& config = getActiveConfig();
    return getIsNight() ? Tinted(config.colorChairAmbient, config.colorNight) : config.colorChairAmbient;
}

} // namespace Dravelin
