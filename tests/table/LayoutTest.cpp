#include "localserver/rooms/Room.h"
#include "table/chairs/ChairItem.h"
#include "table/chairs/RoomChairCatalog.h"
#include "table/chairs/RoomChairImage.h"
#include "table/layout/TemplatePositions.h"
#include "tests/support/lobby/LobbyTest.h"

namespace Dravelin {
namespace {

using testing::ElementsAre;

class RoomLayout : public LobbyTest {
public:
    RoomLayout() {
        room.OpenRoom({.simulated = 0});
        room.Enter();
    }

    void SeatUpTo(int span) {
        QList<RoomUser> members;
        for (int seat = 0; seat < span; ++seat)
            members << Member(seat);
        ListMembers(members);
    }

    static QList<int> ChairNumbers() {
        QList<int> numbers;
        for (const ChairItem* chair : Layout().PlacedChair)
            numbers << textOf(chair->txtNumber).toInt();
        return numbers;
    }
};

TEST_F(RoomLayout, EveryNumberOfSeatsPutsEachCardOnItsOwnChairClearOfTheOthers) {
    for (int span = 1; span <= 16; ++span) {
        SCOPED_TRACE(span);
        QList<RoomUser> members{Member(16), Member(17)};
        for (int seat = 0; seat < span; ++seat)
            members << Member(seat);
        for (RoomUser& member : members)
            member.GroupName = "کمانداران شب";
        ListMembers(members);

        ASSERT_EQ(Layout().PlacedChair.size(), span);
        for (const ChairItem* chair : Layout().PlacedChair)
            EXPECT_EQ(centreOf(Card(chair->Number - 1).element()), centreOf(chair->element()));
        for (const RoomUser& member : members) {
            const GameItem& card = Card(member.IdInRoom);
            EXPECT_TRUE(boundsOf(stage->DesignArea()).contains(boundsOf(card.element())));
            ASSERT_TRUE(isShown(card.Tag_Img));
            for (const RoomUser& other : members)
                if (other != member)
                    for (const QQuickItem* part :
                         {Card(other.IdInRoom).handleCenterAvatar, Card(other.IdInRoom).Tag_Img})
                        EXPECT_FALSE(boundsOf(card.txtDisplayname).intersects(boundsOf(part)));
        }
    }
}

TEST_F(RoomLayout, SeatsRunAroundTheTable) {
    SeatUpTo(12);
    EXPECT_THAT(ChairNumbers(), ElementsAre(1, 2, 3, 4, 5, 6, 10, 9, 8, 7, 12, 11));

    const std::tuple<int, int, bool> cases[] = {{-1, 0, true},  {3, 0, true},  {4, 1, false},
                                                {5, 1, true},   {6, 2, false}, {10, 3, true},
                                                {11, 3, false}, {13, 3, true}, {16, 4, false}};
    for (const auto& [seat, row, isLeft] : cases) {
        int group = -1;
        EXPECT_EQ(Layout().getIsLeftSide(seat, group), isLeft) << seat;
        EXPECT_EQ(group, row) << seat;
    }
    EXPECT_LT(centreOf(Card(0).element()).x(), centreOf(Card(9).element()).x());

    EXPECT_EQ(Card(5).group, SeatRow::Bottom);
    SeatUpTo(16);
    EXPECT_EQ(Card(5).group, SeatRow::Left);
}

TEST_F(RoomLayout, FurtherSeatsStandBelowTheTableAndTheHintScrollsToThem) {
    ListMembers({Member(0), Member(24)});
    EXPECT_EQ(Layout().PlacedChair.size(), 23);
    const QPointer<ChairItem> first = Layout().PlacedChair.first();
    const QRectF screen = boundsOf(stage->DesignArea());
    EXPECT_FALSE(screen.intersects(boundsOf(Card(24).element())));

    Click("scrollHint");
    Advance(0.5);
    EXPECT_TRUE(screen.contains(boundsOf(Card(24).element())));
    EXPECT_TRUE(first) << "the chairs were drawn again without a change";

    ListMembers({Member(52)});
    EXPECT_EQ(Layout().PlacedChair.size(), 48);
    SeatUpTo(3);
    EXPECT_FALSE(FindShown("scrollHint"));
    EXPECT_TRUE(screen.contains(boundsOf(Card(0).element())));
}

TEST_F(RoomLayout, CardsFollowTheirChairsWhenTheScreenChanges) {
    SeatUpTo(16);
    stage->SetSafeMargins({0, 100, 0, 200});
    Frames(2);
    for (const ChairItem* chair : Layout().PlacedChair)
        EXPECT_EQ(centreOf(Card(chair->Number - 1).element()), centreOf(chair->element()));
}

TEST_F(RoomLayout, AnUnknownBackgroundIsTheFirstOnJoiningAndIgnoredLater) {
    Layout().EnterRoom(7, 0);
    Frames();
    Layout().activeConfigID = 60;
    Frames();
    EXPECT_EQ(Layout().activeConfigID, 7);

    emit Network().roomEvents->roomChosen({.roomLocationIndex = 60, .roomChairIndex = -4});
    EXPECT_EQ(Layout().activeConfigID, 0);
    EXPECT_EQ(Layout().activeChairID, 0);
}

TEST_F(RoomLayout, ChairsTakeTheRoomsSkinAndLight) {
    ListMembers({Member(0), Member(16)});
    const QQuickItem* picture = Layout().PlacedChair.first()->imgChair;
    EXPECT_TRUE(Layout().ApplyLobbyChairSkin(80));
    EXPECT_FALSE(Layout().ApplyLobbyChairSkin(115));
    EXPECT_EQ(valueOf(picture, "key").toString(), "room-chair/80");

    const auto light = [](const QQuickItem* chair) { return valueOf(chair, "color").value<QColor>().lightness(); };
    const int byDay = light(picture);
    room.Push("snt^True");
    Advance(1);
    EXPECT_LT(light(picture), byDay);
    EXPECT_EQ(light(Card(16).imgChair), light(picture)) << "a moderator's chair stands in the same room";
    EXPECT_EQ(Layout().getActiveBackground(false)->opacity(), 1);
}

TEST_F(LobbyTest, APlayerWhoLeavesARunningGameMovesNoChair) {
    room.SitDown();
    room.Room().SeatSimulated(Member(4));
    PlayGame();
    const QPointF place = centreOf(Card(3).element());
    room.Push("sru^member4^4");
    EXPECT_EQ(Layout().PlacedChair.size(), 5);
    EXPECT_EQ(centreOf(Card(3).element()), place);
}

TEST(ChairCatalog, StepsNamesAndPrices) {
    using Catalog = RoomChairCatalog;
    const std::array<int, 3> moves[] = {{75, -1, 75}, {114, 1, 0}, {0, -1, 114}, {74, 1, 74}, {200, 1, 75}};
    for (const auto& [from, delta, to] : moves)
        EXPECT_EQ(Catalog::Move(from, delta, 75), to) << from;
    EXPECT_THAT(Catalog::Order({3, 80, 3, 75, 0}), ElementsAre(75, 80, 0, 3));
    EXPECT_EQ(Catalog::Name(0), "طرح 1");
    EXPECT_EQ(Catalog::Name(84), "A11");
    EXPECT_EQ(Catalog::Name(114), "A47");
    EXPECT_EQ(Catalog::Key(74), std::nullopt);
    EXPECT_EQ(Catalog::Key(75), "room-chair/75");
    EXPECT_THAT((std::array{Catalog::CreationCost(0, 30), Catalog::CreationCost(90, 30), Catalog::CreationCost(5, 30)}),
                ElementsAre(0, 0, 30));
}

} // namespace
} // namespace Dravelin
