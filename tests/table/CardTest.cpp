#include "localserver/rooms/Room.h"
#include "protocol/records/Clan.h"
#include "settings/GameState.h"
#include "shell/UIManager.h"
#include "table/chat/DynamicChatItem.h"
#include "table/emoji/EmoiPanel.h"
#include "table/layout/TemplatePositions.h"
#include "tests/support/lobby/LobbyTest.h"

namespace Dravelin {
namespace {

using testing::ElementsAre;
using Cards = LobbyTest;

QColor ColourOf(const QQuickItem* element) {
    return valueOf(element, "color").value<QColor>();
}

TEST_F(Cards, TheNameStandsWhereTheSeatWantsIt) {
    room.SitDown();
    ListMembers({Member(15, "الف"), Member(17, "ب"), Member(18, "پ")});
    const auto shownName = [](const GameItem& card) {
        QStringList names;
        for (const QQuickItem* label : {card.txtDisplayname, card.txtPlayerNameCenter, card.txtDisplaynameTop})
            names << (isShown(label) ? textOf(label) : "-");
        return names.join(' ');
    };
    EXPECT_EQ(shownName(Card(15)), "الف - -");
    EXPECT_EQ(shownName(Card(17)), "- ب -");
    EXPECT_EQ(shownName(Card(18)), "- - پ");
    EXPECT_TRUE(isShown(Card(17).imgChair));
    EXPECT_FALSE(isShown(Card(15).imgChair));
}

TEST_F(Cards, TheTagShowsAMembersTitlesInTurn) {
    room.SitDown();
    GameItem& card = Card(0);
    RoomUser member = Member(0);
    member.AccType = 6;
    card.BindUI(0, member);
    EXPECT_FALSE(isShown(card.Tag_Img));

    member.AccType = 3;
    member.GroupName = "<b>شبگردها</b>";
    member.GroupColor = R"({"r":1,"g":0,"b":0,"a":1})";
    card.BindUI(0, member);
    card.usr->ClientProfile = std::make_shared<ClientProfile>(ClientProfile{.HandId = 2, .AdminGiftName = "قهرمان"});
    card.RefreshClientProfileDecorations();
    card.TrySetClientProfileTag();
    EXPECT_EQ(valueOf(card.imgHand, "key").toString(), "hand/2");

    QColor red(Qt::red);
    red.setAlphaF(0.85f);
    const LobbyItem::Title titles[] = {
        {"ناظر ارشد", card.color3}, {"قهرمان", card.color3}, {"شبگردها", red}, {"ناظر ارشد", card.color3}};
    for (const auto& [text, colour] : titles) {
        EXPECT_EQ(textOf(card.txtTagTmp), text);
        EXPECT_EQ(ColourOf(card.Tag_Img).rgba(), colour.rgba());
        Advance(5.1, 0.1);
    }
}

TEST_F(Cards, AHandThatTheCatalogueLacksIsLoggedAndNotTold) {
    DeliverArt();
    room.SitDown();
    GameItem& card = Card(0);
    card.usr->ClientProfile = std::make_shared<ClientProfile>(ClientProfile{.HandId = 999, .MicrophoneId = 999});
    card.RefreshClientProfileDecorations();
    card.Vote();
    card.SetSpeakState(true);
    Frames(3);
    EXPECT_TRUE(Logged("Image unavailable: hand/999") && Logged("Image unavailable: mic/999"));
    EXPECT_FALSE(Shows("خطا در بارگذاری تصویر"));
}

TEST_F(Cards, OneCardServesOneSeatUntilItIsDestroyed) {
    room.SitDown();
    GameItem& card = Card(0);
    card.BindUI(9, Member(9));
    EXPECT_EQ(SeatCards::CardOf(9), &card);
    EXPECT_FALSE(SeatCards::lobbyItems.contains(0));
    destroy(card.element());
    EXPECT_FALSE(SeatCards::lobbyItems.contains(9));
}

TEST_F(Cards, AMarkerGoesTwoSecondsAfterItFirstCameAndNeverOutlivesHiding) {
    room.SitDown();
    GameItem& card = Card(1);
    card.Like();
    Advance(1.9);
    card.Like();
    EXPECT_TRUE(isShown(card.ActLike));
    Advance(0.2);
    EXPECT_FALSE(isShown(card.ActLike));

    card.Hate();
    hide(card.element());
    show(card.element());
    EXPECT_FALSE(isShown(card.ActHate));
}

TEST_F(Cards, VoteCountsAreForPlayersDuringAGame) {
    room.SitDown();
    Card(0).ShowVoteCount(true, false, false, 1);
    EXPECT_FALSE(isShown(Card(0).ActVoteCount));

    PlayGame();
    room.Push("uar^" + WriteRecord(Member(16)));
    Card(16).ShowVoteCount(true, false, false, 1);
    EXPECT_FALSE(isShown(Card(16).ActVoteCount));

    const std::tuple<bool, bool, QColor> cases[] = {{true, false, Card(0).voteOpenColour},
                                                    {true, true, Card(0).voteForDeadColour},
                                                    {false, true, Card(0).voteConfirmedColour}};
    for (const auto& [forDead, confirmed, colour] : cases) {
        Card(0).ShowVoteCount(true, forDead, confirmed, 7);
        EXPECT_TRUE(Shows("7"));
        EXPECT_EQ(ColourOf(Card(0).ActVoteCount), colour);
    }
    Card(0).Vote();
    Advance(0.3);
    const QRectF count = boundsOf(Card(0).ActVoteCount);
    const QRectF hand = boundsOf(Card(0).ActVote);
    EXPECT_GE(QLineF(count.center(), hand.center()).length(), (count.width() + hand.width()) / 2)
        << "the discs overlap";
    Network().phase = Phase::Resault;
    Frames();
    EXPECT_FALSE(isShown(Card(0).ActVoteCount));
}

TEST_F(Cards, OpinionButtonsAreOnlyOnOtherLivingPlayers) {
    const int own = room.SitDown();
    PlayGame();
    Card(1).Dye();
    for (const int seat : {0, 1, own})
        Card(seat).ShowHateButton();
    EXPECT_FALSE(isShown(Card(1).btnHate));
    EXPECT_FALSE(isShown(Card(own).btnHate));

    room.TakeSent();
    Click(Card(0).btnHate);
    Card(0).ShowSupportButton();
    EXPECT_FALSE(isShown(Card(0).btnHate));
    Click(Card(0).btnSupport);
    EXPECT_THAT(room.TakeCommands(), ElementsAre("hte`0", "spt`0"));

    room.Cut();
    Card(0).SendHate();
    EXPECT_TRUE(Shows("ارتباط اینترنتی شما برقرار نیست!"));
}

TEST_F(Cards, ARevealedRoleExpiresAndBelongsToItsMember) {
    DeliverArt();
    room.SitDown();
    PlayGame();
    GameItem& card = Card(0);
    card.ShowRole(true, 2, GameMode::Takavar);
    Advance(22.5, 0.25);
    EXPECT_TRUE(card.IsShowRoleActivated());
    EXPECT_TRUE(card.HasDeliveredRoleAssignment());
    EXPECT_EQ(textOf(card.txtRole), "کارآگاه");
    Advance(0.75, 0.25);
    EXPECT_FALSE(card.IsShowRoleActivated());

    const qint64 lifetime = card.RoleCardLifetime();
    card.BindUI(0, *card.usr);
    EXPECT_EQ(card.RoleCardLifetime(), lifetime);
    card.BindUI(0, Member(0));
    EXPECT_GT(card.RoleCardLifetime(), lifetime);
}

TEST_F(Cards, EveryMarkerOnAFullTable) {
    DeliverArt();
    room.SitDown({.simulated = 15});
    room.Room().SeatSimulated(Member(16, "گردانندهٔ بازی"));
    PlayGame();
    for (const int seat : {0, 7, 9, 14})
        Card(seat).ShowVoteCount(true, seat == 7, seat < 9, seat + 2);
    for (const int seat : {0, 6, 9, 15})
        Card(seat).Vote();
    Card(1).Like();
    Card(1).Chalenge();
    Card(2).Dye();
    Card(3).ShowRole(true, 2, GameMode::Takavar);
    Card(4).SetSpeakState(true);
    Card(4).ShowSupportButton();
    Card(5).InternetState(true);
    Card(8).GetChalenge();
    Card(10).DisLike();
    Card(11).Hate();
    Card(11).ShowHateButton();
    Card(12).Support();
    Card(13).Emoji(3);
    Look("table-markers");
    UIManager::instance->SetBgGame(2);
    Look("table-night");
    EXPECT_TRUE(Layout().gameTable->night);
    EXPECT_TRUE(Card(2).dye);
}

TEST_F(Cards, APanelWithoutAPickerUnlocksTheBoughtEmoji) {
    LoadNetworkScene(R"(
        Item {
            EmoiPanel { locks: [a, b, c] }
            Item { Item { id: a } } Item { Item { id: b } } Item { Item { id: c } }
        })",
                     "import Dravelin.Table");
    room.SignIn();
    GameState::instance->CashUserData->CustomizationModelStr =
        R"([{"idGroup":3,"idItem":2,"isBuy":true},{"idGroup":3,"idItem":1},{"idGroup":0,"idItem":0,"isBuy":true},
            {"idGroup":3,"idItem":9,"isBuy":true}])";
    auto* panel = Find<EmoiPanel>();
    panel->loadEmojies();
    for (int id = 0; id < 3; ++id) {
        EXPECT_EQ(isShown(panel->locks[id]), id != 2);
        EXPECT_EQ(panel->locks[id]->parentItem()->isEnabled(), id == 2);
    }
}

TEST_F(SceneTest, AChatsRowAlsoShowsAClansMessage) {
    Load("import Dravelin.Settings\nimport Dravelin.Table\nItem { width: 600; ChatRow {} GameState {} }");
    GameState::instance->SetAccount({.ID = 5});
    auto* row = Find<DynamicChatItem>();
    const qreal height = row->BindAndSize({.UserID = 5, .Message = "سلام"});
    EXPECT_EQ(ColourOf(row->imgBG), row->colorMe);
    EXPECT_GT(row->BindAndSize({.UserID = 6, .Message = QString("سلام به همه ").repeated(30)}), height);
    EXPECT_EQ(ColourOf(row->imgBG), row->ColorOther);
    EXPECT_FALSE(isShown(row->senderNameText));
    row->SetMessage(-1, "سارا", "سلام", "12:30");
    EXPECT_TRUE(isShown(row->senderNameText)) << "A room's message names its sender, whatever the row showed before.";
}

} // namespace
} // namespace Dravelin
