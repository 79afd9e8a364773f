#include "competitions/prizes/PublicPrizeDraft.h"
#include "core/Cancellation.h"

namespace Dravelin::Competitions {
namespace {

PublicPrize Diamonds(qint64 amount) {
    return {.Diamonds = amount};
}

PublicPrize Card(std::optional<int> id, qint64 diamonds = 0) {
    return {.Type = diamonds ? PrizeType::CardAndDiamonds : PrizeType::Card, .CardId = id, .Diamonds = diamonds};
}

PublicPrize Titled(const QString& title) {
    PublicPrize prize = Card(3);
    prize.Title = title;
    return prize;
}

PublicPrize Identified(const QUuid& id) {
    PublicPrize prize = Card(3);
    prize.ItemId = id;
    return prize;
}

QString Refusal(auto call) {
    try {
        call();
        return {};
    } catch (const std::exception& failure) {
        return PublicPrizeDraft::CodeOf(failure);
    }
}

TEST(PublicPrizeDraft, OnlyAListThatKeepsTheRulesLeaves) {
    const QString emoji = "😀";
    const QUuid id = QUuid::createUuid();
    PublicPrize cardWithDiamonds = Card(3);
    cardWithDiamonds.Diamonds = 1;
    PublicPrize diamondsWithBadCard = Diamonds(1500);
    diamondsWithBadCard.CardId = 0;
    const std::vector<std::pair<PublicPrizeDraft, QString>> cases{
        {{}, "InvalidPrizeCount"},
        {{.Prizes = {4, Diamonds(1500)}, .Players = 4}, ""},
        {{.Prizes = {5, Diamonds(1500)}, .Players = 4}, "InvalidPrizeCount"},
        {{.Prizes = {Diamonds(1500)}, .Players = 3}, "InvalidPrizeCount"},
        {{.Prizes = {Diamonds(1500)}, .Players = 17}, "InvalidPrizeCount"},
        {{.Prizes = {Diamonds(1500)}, .AwardMode = AwardMode(2)}, "InvalidPrizeCount"},
        {{.Prizes = {Diamonds(1499)}}, "DiamondPrizeBelowMinimum"},
        {{.Prizes = {Diamonds(-1)}}, "InvalidPrize"},
        {{.Prizes = {Diamonds(2147483647)}}, ""},
        {{.Prizes = {Diamonds(2147483648)}}, "InvalidPrize"},
        {{.Prizes = {cardWithDiamonds}}, "InvalidPrize"},
        {{.Prizes = {diamondsWithBadCard}}, "InvalidPrize"},
        {{.Prizes = {Card({}, 1)}}, "InvalidPrize"},
        {{.Prizes = {Card(3, 1)}}, ""},
        {{.Prizes = {Titled(emoji.repeated(40))}}, ""},
        {{.Prizes = {Titled(emoji.repeated(41))}}, "InvalidTitle"},
        {{.Prizes = {Titled("الف\nب")}}, "InvalidTitle"},
        {{.Prizes = {Identified(id), Identified(id)}}, "InvalidPrizeIdentity"},
        {{.Prizes = {Identified({})}}, "InvalidPrizeIdentity"},
    };
    for (size_t index = 0; index < cases.size(); ++index)
        EXPECT_EQ(Refusal([&] { cases[index].first.Body(false); }), cases[index].second) << index;
    EXPECT_EQ(Refusal([&] { PublicPrizeDraft{.Prizes = {Diamonds(1499)}}.Validate(false); }), "");
}

TEST(PublicPrizeDraft, GoesToTheServerAndBack) {
    const QUuid id = QUuid::createUuid();
    PublicPrize card = Identified(id);
    card.Title = " قهرمان ";
    PublicPrize diamonds = Diamonds(1500);
    diamonds.CardId = 7;
    diamonds.Title = "پنهان";
    const PublicPrizeDraft draft{
        .Prizes = {card, diamonds}, .AwardMode = AwardMode::Winners, .TieBreakMode = TieBreakMode::Judging};

    const Json body = draft.Body(true);
    EXPECT_EQ(QString::fromUtf8(WriteJson(draft.Body(false))),
              R"([{"rank":1,"prizeType":0,"cardId":3,"diamonds":0,"title":"قهرمان"},)"
              R"({"rank":2,"prizeType":1,"cardId":null,"diamonds":1500,"title":null}])");
    EXPECT_EQ(body[0]["prizeItemId"], ToJson(id));
    EXPECT_TRUE(body[1]["prizeItemId"].is_null());

    Json answer{{"awardMode", 1}, {"tieBreakMode", 1}, {"prizes", body}};
    answer["prizes"][1]["diamonds"] = 20;
    const PublicPrizeDraft read = PublicPrizeDraft::FromPrizes(answer, 10);
    EXPECT_EQ(read.Prizes[0].ItemId, id);
    EXPECT_EQ(read.Prizes[0].Title, "قهرمان");
    EXPECT_EQ(read.Prizes[1].Diamonds, 20);
    EXPECT_EQ(read.TieBreakMode, TieBreakMode::Judging);

    for (const auto& [member, value] :
         {std::pair<const char*, Json>{"rank", 3}, {"diamonds", "20"}, {"prizeType", 3}}) {
        Json broken = answer;
        broken["prizes"][1][member] = value;
        EXPECT_NE(Refusal([&] { PublicPrizeDraft::FromPrizes(broken, 10); }), "") << member;
    }
    answer.erase("awardMode");
    EXPECT_NE(Refusal([&] { PublicPrizeDraft::FromPrizes(answer, 10); }), "");
}

TEST(PublicPrizeDraft, ReadsAmountsInAnyDigits) {
    for (const char* typed : {"1500", " ۱۵۰۰ ", "١٥٠٠", "۱5٠۰"})
        EXPECT_EQ(PublicPrizeDraft::Number(typed), 1500) << typed;
    EXPECT_EQ(PublicPrizeDraft::Number("2147483647"), 2147483647);
    for (const char* typed : {"", "1,500", "+1500", "-1", "15 00", "1.5", "2147483648", "99999999999999999999999"})
        EXPECT_EQ(Refusal([&] { PublicPrizeDraft::Number(typed); }), "InvalidAmount") << typed;
}

TEST(PublicPrizeDraft, ACancelledRequestIsPending) {
    EXPECT_EQ(PublicPrizeDraft::CodeOf(OperationCancelled()), "Pending");
    EXPECT_EQ(PublicPrizeDraft::Error("Pending"), PublicPrizeDraft::Error("Timeout"));
    EXPECT_EQ(PublicPrizeDraft::Error("pending"), PublicPrizeDraft::Error(""));
}

} // namespace
} // namespace Dravelin::Competitions
