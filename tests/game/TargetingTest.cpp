#include "game/actions/Ability.h"
#include "settings/GameState.h"
#include "tests/support/board/BoardTest.h"
#include "ui/Toast.h"

namespace Dravelin {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using enum MessageGameType;
using enum ActionLimit::LimitType;

class Targeting : public BoardTest {
protected:
    void SetUp() override { Play(); }
    bool IsEnlarged(int seat) { return Card(seat).element()->scale() > 1.1; }
    qsizetype ConfirmRows() { return Board().parentPanelConfirm->childItems().size(); }
};

TEST(Abilities, EachHasANameAndAnEmblemOfItsOwnButABlankShotLooksReal) {
    QSet<QString> titles;
    QSet<QString> emblems;
    for (const Ability& ability : Ability::All()) {
        titles << ability.title;
        emblems << ability.emblem;
    }
    EXPECT_EQ(size_t(titles.size()), Ability::All().size() - 1);
    EXPECT_EQ(size_t(emblems.size()), Ability::All().size() - 1);
    EXPECT_EQ(Ability::Find(FireRoozFake)->Look(), Ability::Find(FireRoozReal)->Look());
}

TEST_F(Targeting, EveryOfferedAbilitySendsItsOwnCommand) {
    const QMap<int, QString> codes{
        {0, "fre"},  {1, "frt"},  {2, "frK"},  {3, "qry"},  {4, "qrk"},  {5, "rsc"},  {6, "hst"},  {7, "ngt"},
        {9, "grd"},  {10, "ggr"}, {11, "ggf"}, {12, "fdr"}, {13, "fdf"}, {54, "rcm"}, {55, "iqb"}, {56, "nvs"},
        {57, "ycg"}, {58, "ymg"}, {63, "nds"}, {69, "jnr"}, {70, "frh"}, {71, "dsm"}, {73, "lcs"}, {74, "sli"},
        {75, "fco"}, {76, "Khs"}, {77, "rlv"}, {81, "mjj"}, {82, "wuo"}, {85, "dsb"}, {87, "frz"},
    };
    for (const auto& [action, code] : codes.asKeyValueRange()) {
        const auto type = MessageGameType(action);
        Offer({{type}});
        Drop(type, 6);
        EXPECT_TRUE(IsEnlarged(6));
        Confirm(type);
        EXPECT_THAT(Sent(), ElementsAre(code + "`6"));
        EXPECT_FALSE(IsEnlarged(6) || Token(type) || ConfirmRows() > 0) << action;
    }
}

TEST_F(Targeting, ATokenMovesOnToAnotherCardOrGoesHome) {
    Offer({{RescuePezeshk}});
    const QPointF home = centreOf(Token(RescuePezeshk));
    Drop(RescuePezeshk, 4);
    Drop(RescuePezeshk, 5);
    EXPECT_FALSE(IsEnlarged(4));
    EXPECT_THAT(Board().Actions.values(), ElementsAre("rsc`5"));

    Drag(centreOf(Token(RescuePezeshk)), centreOf(Board().locationSpeakGame));
    Advance(1.5);
    EXPECT_FALSE(IsEnlarged(5));
    EXPECT_EQ(ConfirmRows(), 0);
    EXPECT_EQ(centreOf(Token(RescuePezeshk)).toPoint(), home.toPoint());

    Drop(RescuePezeshk, 4);
    Click("withdraw نجات");
    EXPECT_THAT(Board().Actions, IsEmpty());
    EXPECT_THAT(Sent(), IsEmpty());
}

TEST_F(Targeting, ATapOnATokenTellsHowItIsUsed) {
    Offer({{RescuePezeshk}});
    Drop(RescuePezeshk, 4);
    const auto isTold = [] { return textOf(Toast::Instance->txt).contains("روی یک بازیکن رها کنید"); };
    EXPECT_FALSE(isTold());
    Click("withdraw نجات");
    Advance(1.5);
    Click(Token(RescuePezeshk));
    EXPECT_TRUE(isTold());
}

TEST_F(Targeting, OnlyTheRevivingTokenTakesTheDead) {
    Receive({"die`4"});
    Offer({{FireDeraz}, {ConstantinLivePlayer}});
    Drop(FireDeraz, 4);
    Drop(ConstantinLivePlayer, 5);
    EXPECT_THAT(Board().Actions, IsEmpty());
    Drop(ConstantinLivePlayer, 4);
    EXPECT_THAT(Board().Actions.values(), ElementsAre("clp`4"));
}

TEST_F(Targeting, LimitsRefuseDrops) {
    Offer({{FireDeraz, {{LimitByRoleID, "-1"}, {LimitByRoleID, "3"}, {LimitByOtherAction, "HostageGerugangir"}}},
           {HostageGerugangir},
           {GuardNegahban, {{LimitByCount, "0"}}},
           {RescuePezeshk, {{LimitByCount, "1"}}}});
    const auto accepts = [&](MessageGameType type, int seat) {
        Drop(type, seat);
        return Board().CountWaiting(MessageGame::NameOf(type)) > 0;
    };
    EXPECT_FALSE(accepts(FireDeraz, 3)) << "a forbidden seat";
    EXPECT_FALSE(accepts(GuardNegahban, 4)) << "no use at all";
    EXPECT_TRUE(accepts(HostageGerugangir, 4));
    EXPECT_FALSE(accepts(FireDeraz, 5)) << "excluded by the other ability";
    EXPECT_FALSE(accepts(RescuePezeshk, 4)) << "the card is taken";
    EXPECT_TRUE(accepts(RescuePezeshk, 6));
    EXPECT_FALSE(accepts(RescuePezeshk, 7)) << "its own waiting use counts";
    EXPECT_TRUE(accepts(RescuePezeshk, 7));
    Click("withdraw گروگان");
    EXPECT_TRUE(accepts(FireDeraz, 5));
}

TEST_F(Targeting, ASecondLimitReplacesTheFirstOfItsKind) {
    Offer({{GrantGunFake, {{LimitByCount, "1"}, {LimitByOtherAction, "Natoii"}, {LimitByRoleID, "1"}}},
           {GrantGunFake, {{LimitByCount, "2"}, {LimitByOtherAction, "FireDeraz"}, {LimitByRoleID, "3"}}},
           {Skip, {{LimitByCount, "4"}}},
           {GrantGunReal}});
    EXPECT_EQ(Board().limitsCount, (QMap<QString, int>{{"GrantGunFake", 2}, {"Skip", 4}}));
    EXPECT_EQ(Board().limitsOtherAction["GrantGunFake"], "FireDeraz");
    EXPECT_THAT(Board().limitsIdInRoom["GrantGunFake"], ElementsAre(1, 3));
    EXPECT_EQ(Board().parentAction->childItems().size(), 3);
}

TEST_F(Targeting, ALimitThatCannotBeReadCostsNoAbility) {
    Offer({{GrantGunFake, {{LimitByCount, ""}, {LimitByRoleID, "x"}, {LimitByRoleID, "3"}}}, {GrantGunReal}});
    EXPECT_TRUE(Token(GrantGunFake) && Token(GrantGunReal));
    EXPECT_TRUE(Board().limitsCount.isEmpty());
    EXPECT_THAT(Board().limitsIdInRoom["GrantGunFake"], ElementsAre(3));
}

TEST_F(Targeting, TheLastCallSendsWhatWaitsOnlyWithAutomaticConfirmation) {
    for (const bool automatic : {true, false}) {
        GameState::instance->AutoConfirmEnable = automatic;
        Offer({{FireDeraz, {{LimitByCount, "1"}}}, {HostageGerugangir}});
        Drop(FireDeraz, 4);
        Drop(HostageGerugangir, 5);
        Receive({"sya"});
        EXPECT_EQ(Sent(), automatic ? QStringList({"fre`4", "hst`5"}) : QStringList());
        EXPECT_TRUE(Board().Actions.isEmpty() && Board().limitsCount.isEmpty());
        EXPECT_FALSE(ConfirmRows() > 0 || IsEnlarged(4));
        Receive({"cap"});
    }
}

TEST_F(Targeting, AFullTrayScrollsSidewaysAndItsTokensStillGoUp) {
    Offer({{FireDeraz},
           {RescuePezeshk},
           {HostageGerugangir},
           {QueryKaragah},
           {GuardNegahban},
           {GrantGunReal},
           {GrantGunFake}});
    const auto placeOf = [&](MessageGameType type) { return centreOf(Token(type)); };
    const QPointF first = placeOf(FireDeraz);
    EXPECT_LT(placeOf(GrantGunFake).x(), 0);
    Picture("game-full-tray");

    Drag(first, first + QPointF(900, 20));
    EXPECT_GT(placeOf(FireDeraz).x(), 1080);
    EXPECT_GT(placeOf(GrantGunFake).x(), 156) << "beside the button";
    EXPECT_THAT(Board().Actions, IsEmpty());
    Picture("game-full-tray-scrolled");

    Drop(GrantGunFake, 4);
    EXPECT_THAT(Board().Actions.values(), ElementsAre("ggf`4"));
    Wheel(centreOf(Board().parentAction), 20);
    EXPECT_EQ(placeOf(FireDeraz).toPoint(), first.toPoint());
}

TEST_F(Targeting, EachTrayIsClearedByItsOwnCommand) {
    const struct {
        MessageGameType ability;
        MessageGameType other;
        QString clear;
        QString clearOther;
    } trays[] = {{FireDeraz, FireRoozReal, "cap", "cad"}, {FireRoozReal, FireDeraz, "cad", "cap"}};
    for (const auto& [ability, other, clear, clearOther] : trays) {
        SCOPED_TRACE(clear.toStdString());
        Offer({{ability, {{LimitByRoleID, "3"}}}, {other, {{LimitByRoleID, "3"}}}});
        Drop(ability, 5);
        Drop(other, 6);
        Receive({clearOther});
        EXPECT_TRUE(Token(ability) && !Token(other));
        EXPECT_EQ(ConfirmRows(), 1) << "what waits in the other tray can still be confirmed";
        EXPECT_THAT(Board().limitsIdInRoom.keys(), ElementsAre(MessageGame::NameOf(ability)));
        Receive({clear});
        EXPECT_FALSE(Token(ability) || ConfirmRows() > 0 || !Board().limitsIdInRoom.isEmpty());
    }
}

TEST_F(Targeting, TheChallengeGoesOnceAndOnlyToWhoAsked) {
    Receive({"sel`2", "dcl`1", "wlg`2`6", "wlg`2`7"});
    Advance(1);
    Drop(Chalenge, 5);
    EXPECT_THAT(Sent(), IsEmpty());
    Click(Card(7).ActChalenge);
    Advance(0.3);
    EXPECT_THAT(Sent(), ElementsAre("clg`2`7"));
    EXPECT_FALSE(Token(Chalenge));

    Click(Card(6).ActChalenge);
    Advance(0.3);
    Receive({"dcl`-1", "dcl`-1"});
    EXPECT_THAT(Sent(), IsEmpty());
    EXPECT_FALSE(Token(Hate) || Logged("abandoned"));
}

TEST_F(Targeting, TalkTokensActAtOnceAgainAndAgain) {
    Receive({"sel`2", "dcl`2"});
    Advance(1);
    EXPECT_FALSE(Token(Chalenge));
    Drop(Hate, 4);
    Drop(Hate, 5);
    Drop(Support, 2);
    Drop(Support, 6);
    EXPECT_THAT(Sent(), ElementsAre("hte`4", "hte`5", "spt`6"));
    EXPECT_EQ(ConfirmRows(), 0);
}

TEST_F(Targeting, ADoubleTapShowsTheButtonsOfTheOtherLivingPlayers) {
    Receive({"die`4", "dcl`2"});
    Click(Token(Hate));
    Advance(0.3);
    Click(Token(Hate));
    EXPECT_FALSE(isShown(Card(5).btnHate));
    Click(Token(Hate));
    EXPECT_TRUE(isShown(Card(5).btnHate));
    EXPECT_FALSE(isShown(Card(4).btnHate) || isShown(Card(2).btnHate));
    Receive({"dcl`-1"});
    EXPECT_FALSE(isShown(Card(5).btnHate));
}

} // namespace
} // namespace Dravelin
