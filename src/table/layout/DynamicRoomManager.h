#pragma once

#include "engine/scene/Component.h"
#include "table/layout/ArrangmentPattern.h"

Q_MOC_INCLUDE("table/layout/TemplatePositions.h")

namespace Dravelin {

class ChairItem;
class TemplatePositions;

/// The lighting of one room background.
struct DynamicRoomConfig {
    QColor colorDay = Qt::white;
    QColor colorNight = QColor(92, 104, 176);
    QColor colorChairAmbient = QColor(236, 230, 222);
};

/// Lays the room out on the table of the current phase: chairs for the seats in use, the cards' anchors on the chairs,
/// and the background by day and night. Others write what is wanted; the next frame draws what differs. It lives as
/// long as the main scene.
class DynamicRoomManager : public Component {
    Q_OBJECT
    SCENE_INSTANCE(DynamicRoomManager, instance)
    REFERENCE(Dravelin::TemplatePositions, lobbyTable)
    REFERENCE(Dravelin::TemplatePositions, gameTable)

    // A preview of the layout without a room.
    SETTING_AS(bool, debugMode, DebugMode, false)
    SETTING_AS(int, debugCount, DebugCount, 0)
    SETTING_AS(bool, debugLobbyRoom, DebugLobbyRoom, false)
    SETTING(bool, debugNightTime, false)

public:
    static constexpr int BackgroundCount = 60;

    QList<DynamicRoomConfig> roomConfigs = QList<DynamicRoomConfig>(BackgroundCount);
    /// An id outside `roomConfigs` is ignored.
    int activeConfigID = 0;
    int activeChairID = 0;
    bool isNight = false;
    /// In the order of placing.
    QList<QPointer<ChairItem>> PlacedChair;

    /// Takes the look of a room that is being entered; an unknown background or chair becomes the first one.
    void EnterRoom(int background, int chair);

    /// Chooses the table of the current phase.
    void SetDummyPosition();
    /// Draws now whatever has changed, as every frame does.
    void Refresh();
    Q_INVOKABLE void RepositionTemplateLocations();
    void drawBG();
    void RedrawLight();
    /// False for a chair that the catalogue does not know.
    bool ApplyLobbyChairSkin(int chairId);

    /// The side on which a card shows its speaking indicator, and the row of its seat.
    bool getIsLeftSide(int Number, int& group) const;
    const DynamicRoomConfig& getActiveConfig() const;
    QQuickItem* getActiveBackground(bool dayBackground) const;
    bool getIsNight() const { return DebugMode ? debugNightTime : isNight; }
    /// The seat span: one more than the largest seat in use.
    int getBiggestIDInRoom() const;
    std::optional<ArrangmentPattern> getCurentPatern() const;
    int getCurentCount() const;
    QColor ChairLight() const;

protected:
    void OnCreated() override;
    void OnFrame() override { Refresh(); }

private:
    bool IsBackground(int id) const { return id >= 0 && id < roomConfigs.size(); }
    void DrawChairs();
    void PlaceRow(const ArrangmentPattern& pattern, SeatRow::Id row);

    QPointer<TemplatePositions> m_table;
    // What was drawn last.
    int LastactiveConfigID = -1;
    int LastactiveChairID = -1;
    bool NowDay = true;
    int m_drawnSpan = -1;
};

} // namespace Dravelin
