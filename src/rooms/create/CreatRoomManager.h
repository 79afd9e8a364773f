#pragma once

#include "engine/scene/Component.h"
#include "protocol/records/Games.h"
#include "protocol/rooms/LobbyWire.h"
#include "scenarios/settings/ScenarioCreationTimingDraft.h"
#include "table/chairs/RoomChairCatalog.h"

Q_MOC_INCLUDE("rooms/backgrounds/RoomBackgroundPicker.h")
Q_MOC_INCLUDE("rooms/common/NewScenarioLobbyExtensions.h")

namespace Dravelin {

namespace NewScenariosClient {
class NewScenarioLobbyExtensions;
}
class RoomBackgroundPicker;

/// The controller of the page on which a room is made: its choices, their price, and the request to the lobby server.
class CreatRoomManager : public Component {
    Q_OBJECT
    SCENE_INSTANCE(CreatRoomManager, instance)
    ELEMENT(imgRoom)
    ELEMENT_AS(imgRoomChair, ImgRoomChair)
    ELEMENT(imgChiar)
    ELEMENT(txtPriceRoom)
    ELEMENT(txtPriceChair)
    ELEMENT(txtPriceTotal)
    ELEMENT(tglNight)
    ELEMENT(dropDownRoonNames)
    ELEMENT(dropDownRavi)
    ELEMENT(tglRandomSeat)
    ELEMENT(tglHideMesssage)
    ELEMENT(tglHideView)
    ELEMENT(tglCreatRoomPassword)
    ELEMENT(txtCreatRoomPassword)
    REFERENCE(Dravelin::RoomBackgroundPicker, backgroundPicker)
    REFERENCE(Dravelin::NewScenariosClient::NewScenarioLobbyExtensions, newScenarios)
    SHOWN_VALUE(QString, backgroundName, {})
    SHOWN_VALUE(QString, chairName, {})
    SHOWN_VALUE(int, ownGems, 0)
    SHOWN_VALUE(bool, isLoadingNames, false)
    SHOWN_VALUE(bool, haveNamesFailed, false)

public:
    int CurentRoomIndex = 0;
    int CurentChairIndex = RoomChairCatalog::DefaultId;
    int totalPrice = 0;
    /// The approved names, in the order of the drop-down.
    QList<RoomName> rooms;
    NewScenariosClient::ScenarioCreationTimingDraft CreationTimes;

    /// -1 when none is chosen.
    int getActiveSenarioIndex() const;
    /// None while the account has no approved name.
    const RoomName* ChosenName() const;
    /// The same; without one the player is told, and led there.
    const RoomName* RequiredName() const;
    /// Empty for a room that is open to all. None when what was typed cannot be one: the player is told, and led there.
    std::optional<QString> Password() const;
    /// What was chosen on the page, but for the number of players and the clocks.
    LobbyDefinition Definition(const RoomName& name) const;
    /// The room on the page is being asked for. The page closes once it is made, however late. If the player has closed
    /// it before, it is about the next room.
    void AwaitRoom() { m_awaitsRoom = true; }
    /// Forgets the clocks that were set for the scenarios of an earlier lobby link.
    void EnsureCreationGeneration();
    Q_INVOKABLE void NextRoom() { ChooseBackground(CurentRoomIndex + 1); }
    Q_INVOKABLE void PreviousRoom() { ChooseBackground(CurentRoomIndex - 1); }
    Q_INVOKABLE void NextChair() { MoveChair(+1); }
    Q_INVOKABLE void PreviousChair() { MoveChair(-1); }
    Q_INVOKABLE void OpenBackgroundPicker();
    /// Redraws the previews and the prices.
    Q_INVOKABLE void ChangeOccured();
    /// Reads the reserved names again.
    Q_INVOKABLE void BindDataFromServer();
    Q_INVOKABLE void AddRoom();

protected:
    void OnCreated() override;
    void OnShown() override;
    void OnHidden() override;

private:
    bool ChooseBackground(int id);
    void MoveChair(int step);
    void ListNames(const QList<RoomName>& names);
    void Send(const RoomName& name, const QString& password, const TalkTime& clocks, bool areExact);

    bool m_awaitsRoom = false;
    /// That of the room that was asked for last, until its outcome is known.
    QString m_sentPassword;
    qint64 m_namesRequest = 0;
    int m_creationGeneration = -1;
};

} // namespace Dravelin
