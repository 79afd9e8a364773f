#include "tests/support/board/BoardTest.h"

#include "game/actions/Ability.h"
#include "game/board/GameSession.h"
#include "localserver/rooms/Room.h"
#include "protocol/rooms/RoleLists.h"
#include "table/chairs/ChairItem.h"

#include <QLineF>

namespace Dravelin {
namespace {

QString TitleOf(MessageGameType ability) {
    return QString::fromUtf8(Ability::Find(ability)->title);
}

} // namespace

void BoardTest::Start(const Game& game) {
    const bool moderates = Seats::IsModerator(game.ownSeat);
    room.SitDown({.simulated = moderates ? game.players : game.ownSeat, .scenario = game.scenario, .isOwn = moderates});
    if (moderates) {
        const RoomUser self = *Network().MemberAt(Network().MyIdInRoom());
        Network().SendToRoom(Message::CreateMessageSetAsGod(self.Username, WriteRecord(self)));
        room.Settle();
    }
    while (room.Room().PlayerSeats().size() < game.players && room.Room().SeatSimulated() >= 0)
        continue;
    for (const int seat : game.freeSeats)
        room.Room().Unseat(QString(room.Room().MemberAt(seat)->user.Username));

    QList<int> otherRoles = makeScenarioRoleList(game.players, game.scenario);
    otherRoles.removeOne(game.role);
    room.StartGame(game.role, otherRoles);
    room.TakeSent();
}

void BoardTest::Play(const Game& game) {
    Start(game);
    GameSession::instance->RoleViewFinished();
    Frames();
}

void BoardTest::Offer(const QList<ActionList>& abilities) {
    Receive({"tac`" + WriteRecord(abilities)});
}

bool BoardTest::IsAtHome(int seat) {
    return QLineF({}, Card(seat).element()->position()).length() <= 1;
}

bool BoardTest::IsOnSpeakingSpot(int seat) {
    return QLineF(centreOf(Card(seat).element()), centreOf(Board().locationSpeakGame)).length() <= 2;
}

QStringList BoardTest::SeatsBehind(const QQuickItem* panel) {
    QStringList behind;
    for (const ChairItem* chair : Layout().PlacedChair) {
        const GameItem& card = Card(chair->Number - 1);
        const std::pair<const char*, const QQuickItem*> parts[] = {
            {"face", card.handleCenterAvatar}, {"name", card.txtDisplayname}, {"number", chair->txtNumber}};
        for (const auto& [name, part] : parts)
            if (boundsOf(part).intersects(boundsOf(panel)))
                behind += QString("%1 %2").arg(name).arg(chair->Number);
    }
    return behind;
}

QQuickItem* BoardTest::Token(MessageGameType ability) const {
    return FindShown("token " + TitleOf(ability));
}

void BoardTest::Drop(MessageGameType ability, int seat) {
    ScrollIntoView(Token(ability)->parentItem());
    Drag(centreOf(Token(ability)), centreOf(Card(seat).element()));
    Advance(1.2, 0.1);
}

void BoardTest::Confirm(MessageGameType ability) {
    Click("confirm " + TitleOf(ability));
}

} // namespace Dravelin
