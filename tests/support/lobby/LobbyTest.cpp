/*
 * Builds the room's scene from QML and drives the client in it. The game page's text is kept in
 * m_gamePage, so that LoadRoomScene can build the same scene again. PlayGame and ListMembers act
 * through the room, which has to be open by then, while Card and Swipe reach for what the scene
 * shows.
 */
#include "tests/support/lobby/LobbyTest.h"

#include "account/CustomizationSessionCoordinator.h"
#include "assets/AssetDeliveryService.h"
#include "game/actions/GamePlaySwipeManager.h"
#include "services/hub/ServiceHub.h"
#include "settings/GameState.h"
#include "shell/UIManager.h"
#include "table/layout/TemplatePositions.h"

namespace Dravelin {

// The page starts hidden and makes itself known as UIManager's panelGame, which is what PlayGame
// shows. A page given to the other constructor has to do the same if the test calls PlayGame.
LobbyTest::LobbyTest()
    : LobbyTest(R"(
        Item {
            id: gamePage
            anchors.fill: parent
            visible: false
            TableView { anchors.fill: parent; game: true; topInset: 260; bottomInset: 280; SwipePad { anchors.centerIn: parent } }
            EmojiSheet { game: true }
            References { target: UIManager.instance; property Item panelGame: gamePage }
        })") {}

LobbyTest::LobbyTest(QString gamePage) : m_gamePage(std::move(gamePage)) {
    LoadRoomScene();
}

void LobbyTest::LoadRoomScene() {
    // QML draws later siblings over earlier ones, so the tools and the confirmation lie above the
    // game page, which takes the place of %1.
    const QString scene = R"(
        ServiceHub {}
        MorvaneService {}
        RoomVoice {}
        NewScenarioClientBridge {}
        RoomLobbyPage {}
        %1
        RoomTools {}
        ConfirmPanel { id: confirmation; visible: false }
        References { target: UIManager.instance; property ConfirmManager confirmManager: confirmation.manager })";
    LoadNetworkScene(scene.arg(m_gamePage), R"(
        import Dravelin.Game
        import Dravelin.Interaction
        import Dravelin.Rooms
        import Dravelin.Services
        import Dravelin.Table
        import Dravelin.Talk)");
}

// The order matters: signing in fills CashUserData, whose ID and token then begin the session.
// Each Await throws when its task fails.
void LobbyTest::DeliverArt(int accessType) {
    room.SignIn(accessType);
    const LoginData& account = *GameState::instance->CashUserData;
    ServiceHub& hub = *ServiceHub::Instance;
    const SessionPtr session = hub.Customization()->BeginSession(hub.CustomizationRealm(), account.ID, account.Token);
    Await(hub.Customization()->EnsureReadyAsync(session));
    Await(hub.AssetDelivery()->EnsureReadyAsync());
}

void LobbyTest::PlayGame() {
    room.StartGame();
    Network().ShowPhaseUI(UIManager::instance->panelGame);
    Layout().gameTable->ShowMembers();
    Frames();
}

void LobbyTest::ListMembers(const QList<RoomUser>& members) {
    room.Push("gau^" + WriteRecord(members));
}

// The pictures vary with the seat, so that members can be told apart. Seat 9 gets avatar 63 % 60 =
// 3 and frame 9; seat 10 gets avatar 10 and frame 0, as 10 is not a multiple of 3.
RoomUser LobbyTest::Member(int seat, const QString& displayName) {
    return {.IdInRoom = seat,
            .Username = "member" + QString::number(seat),
            .DisplayName = displayName,
            .AvatarIndex = seat * 7 % 60,
            .AvatarFrameIndex = seat % 3 == 0 ? seat % 12 : 0};
}

GameItem& LobbyTest::Card(int seat) {
    // The cast gives null for a missing card and for one of another type, so both throw.
    auto* card = qobject_cast<GameItem*>(ZVoip::CardOf(seat));
    if (!card)
        throw std::runtime_error("The seat has no card.");
    return *card;
}

void LobbyTest::Swipe(QPointF by) {
    // A scene can hold several pads. Inactive ones are passed over, and without an active one
    // nothing is dragged.
    for (const GamePlaySwipeManager* pad : componentsInChildren<GamePlaySwipeManager>(stage->Scene()))
        if (pad->IsActive())
            Drag(centreOf(pad->center), centreOf(pad->center) + by);
}

} // namespace Dravelin
