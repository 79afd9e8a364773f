#include "game/tools/UserPropertiesManager.h"
#include "game/tools/results/GameResaultItem.h"
#include "localserver/rooms/Room.h"
#include "shell/UIManager.h"
#include "tests/support/board/BoardTest.h"

namespace Dravelin {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Type = MessageGameType;

class Results : public BoardTest {
protected:
    Results() : BoardTest("ResultsPage {}") {}

    void Finish(int winner, const QList<Award>& awards, const QMap<int, QList<WorkDetail>>& works = {}) {
        QStringList seats;
        for (const int seat : works.keys())
            seats << QString(R"("%1":%2)").arg(seat).arg(QString(WriteRecord(works[seat])));
        Receive({"win`" + QString::number(winner), "wks`{" + seats.join(',') + "}", "awd`" + WriteRecord(awards)});
        Advance(0.3);
    }

    static QList<GameResaultItem*> Rows() {
        return componentsInChildren<GameResaultItem>(UIManager::instance->panelResault);
    }
    static GameResaultItem& Row(int seat) { return *qobject_cast<GameResaultItem*>(ZVoip::CardOf(seat)); }

    static QStringList Deeds(int seat) {
        QStringList deeds;
        for (const WorkItem* deed : componentsInChildren<WorkItem>(Row(seat).element()))
            deeds << valueOf(deed->imgAction, "title").toString() + textOf(deed->txtDetail);
        return deeds;
    }

    QStringList Banners() {
        QStringList shown{"شهروندان پیروز شدند", "درازها پیروز شدند", "جک پیروز شد",
                          "قاتل حرفه‌ای پیروز شد", "شرلوک پیروز شد"};
        shown.removeIf([this](const QString& text) { return !FindShown(text); });
        return shown;
    }
};

TEST_F(Results, EveryMemberHasARowWithRoleWinningsAndDeeds) {
    DeliverArt(1);
    Play({.players = 11, .role = 4});
    QList<Award> awards;
    for (const int role : {8, 2, 4, 0, 6, 1, 10, 5, 7, 3, 0}) {
        const bool won = role < 6;
        awards << Award{
            .roomIdNumber = int(awards.size()), .RoleID = role, .countGem = won ? 15 : 0, .countCup = won ? 30 : -12};
    }
    const WorkDetail shot(Type::FireDeraz, 1);
    const WorkDetail inquiry(Type::QueryKaragah, 0);
    Finish(0, awards,
           {{0, {shot, inquiry, shot, shot}},
            {1, {inquiry, inquiry}},
            {2, {{Type::RescuePezeshk, 1}}},
            {4, {shot, {Type::Natoii, 1}, {Type::FireRoozReal, 2}, {Type::Vote, 2}}}});

    EXPECT_FALSE(isShown(UIManager::instance->panelGame));
    ASSERT_EQ(Rows().size(), 11);
    EXPECT_EQ(textOf(Row(2).txtRoomId), "3");
    EXPECT_EQ(textOf(Row(2).txtRole), "پزشک");
    EXPECT_EQ(textOf(Row(2).txtGem), "15");
    EXPECT_EQ(textOf(Row(0).txtCup), "-12");
    EXPECT_THAT(Deeds(0), ElementsAre("شلیک درازX3", "استعلامX1"));
    EXPECT_EQ(Row(0).parentWorks->childItems()[0]->size(), QSizeF(75, 75));
    EXPECT_EQ(Row(1).parentWorks->childItems()[0]->size(), QSizeF(120, 120));
    EXPECT_THAT(Deeds(3), IsEmpty());

    room.Push("mco^1");
    EXPECT_TRUE(isShown(Row(1).imgSpeak));
    Look("results");
}

TEST_F(Results, ARoleHasTheColourOfItsSide) {
    const auto colours = [this](int scenario, const QList<Award>& awards) {
        Play({.players = 11, .scenario = scenario});
        Finish(1, awards);
        QString sides;
        for (const Award& award : awards) {
            const GameResaultItem& row = Row(award.roomIdNumber);
            const QColor colour = valueOf(row.txtRole, "color").value<QColor>();
            sides += colour == row.colorCity    ? 'c'
                     : colour == row.colorDeraz ? 'd'
                     : colour == row.colorOther ? 'o'
                                                : '?';
        }
        Network().LeftRoom();
        return sides;
    };
    const QList<Award> awards{{0, 2}, {1, 8}, {2, 1}, {.roomIdNumber = 3, .RoleID = 1, .FanDeraz = true}};
    EXPECT_EQ(colours(GameMode::PedarKhanande, awards), "cdcd");
    EXPECT_EQ(colours(GameMode::Jack, awards), "cdoo");
}

TEST_F(Results, OnlyTheWinnerOfTheLastGameHasABanner) {
    const std::pair<int, QString> cases[] = {{4, "شرلوک پیروز شد"},
                                             {0, "شهروندان پیروز شدند"},
                                             {1, "درازها پیروز شدند"},
                                             {2, "جک پیروز شد"},
                                             {3, "قاتل حرفه‌ای پیروز شد"},
                                             {-1, "قاتل حرفه‌ای پیروز شد"}};
    for (const auto& [winner, banner] : cases) {
        Play({.players = 4});
        Finish(winner, {});
        EXPECT_THAT(Banners(), ElementsAre(banner));
        EXPECT_EQ(Rows().size(), 4);
        Click("closeResults");
        EXPECT_FALSE(Network().roomConnection);
        EXPECT_FALSE(isShown(UIManager::instance->panelResault));
    }
}

TEST_F(Results, AMissingAwardOrAnUnknownRoleCostsOnlyItsOwnFields) {
    Play({.players = 4});
    Finish(1, {{.roomIdNumber = 0, .RoleID = 900, .countCup = 5}, {99, 2}, {3, 8}});
    EXPECT_EQ(textOf(Row(0).txtRole), "نقش در دسترس نیست");
    EXPECT_EQ(textOf(Row(0).txtCup), "5");
    EXPECT_EQ(textOf(Row(1).txtRole), "نقش در دسترس نیست");
    EXPECT_FALSE(isShown(Row(1).txtCup));
    EXPECT_EQ(textOf(Row(3).txtRole), "رئیس دراز");
    Look("results-gaps");
}

TEST_F(Results, ARowOpensThePanelOfItsMemberWhileTheyAreThere) {
    Play({.players = 4});
    Finish(0, {});
    Click(Row(1).element());
    EXPECT_TRUE(UserPropertiesManager::instnce->IsActive());
    EXPECT_EQ(UserPropertiesManager::instnce->IdUser, 1);

    room.Room().Unseat(Row(1).usr->Username);
    room.Settle();
    Click(Row(1).element());
    EXPECT_FALSE(UserPropertiesManager::instnce->IsActive());
}

} // namespace
} // namespace Dravelin
