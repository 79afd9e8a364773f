/*
 * Checks and prices a competition's list of prizes, finds the ties that matter to it and writes
 * single awards for clients. The checks stop at the first obstacle and return its code, or an
 * empty one when the list passes. A prize costs its gems and the price that PrizeCards has for its
 * card.
 */
#include "localserver/competitions/Preparation.h"

#include "localserver/competitions/PrizeCards.h"

namespace Dravelin::Local {

namespace {

constexpr int SmallestGemPrize = 1500;
constexpr int LongestTitle = 40;

QString ObstacleTo(const Prize& prize) {
    const bool hasCard = prize.prizeType != Prize::Gems;
    if (prize.prizeType == Prize::Gems && prize.diamonds < SmallestGemPrize)
        return "DiamondPrizeBelowMinimum";
    // A card must exist exactly when the type calls for one, and the gems must be 0 exactly for a
    // card alone. A card with gems needs only some gems; the minimum of 1500 holds for gems alone.
    if (hasCard != bool(PrizeCards::Find(prize.cardId)) || (prize.diamonds == 0) != (prize.prizeType == Prize::Card))
        return "InvalidPrize";
    return prize.title.value_or(QString()).toUcs4().size() > LongestTitle ? "InvalidTitle" : "";
}

} // namespace

qint64 Prize::Price() const {
    const PrizeCards::Card* card = PrizeCards::Find(cardId);
    return diamonds + (card ? card->priceDiamonds : 0);
}

QString Obstacle(const QList<Prize>& prizes, int playerCount) {
    if (prizes.isEmpty() || prizes.size() > playerCount)
        return "InvalidPrizeCount";
    for (int rank = 1; const Prize& prize : prizes) {
        if (prize.rank != rank++)
            return "InvalidPrize";
        if (const QString obstacle = ObstacleTo(prize); !obstacle.isEmpty())
            return obstacle;
    }
    // The sum is made in 64 bits, so a total beyond int is noticed here and not wrapped.
    return std::in_range<int>(PriceOf(prizes)) ? "" : "InvalidAmount";
}

qint64 PriceOf(const QList<Prize>& prizes) {
    return std::accumulate(prizes.begin(), prizes.end(), qint64(),
                           [](qint64 sum, const Prize& prize) { return sum + prize.Price(); });
}

// Needs the ranking sorted by score, since only neighbours are compared. With scores 9, 7, 7, 5
// and two prizes, the group 7, 7 is found whole though its second member lies beyond the prizes.
QList<QList<Contest::Contestant>> Contest::Ties(qsizetype prizeCount) const {
    QList<QList<Contestant>> ties;
    for (qsizetype first = 0; first < std::min(ranking.size(), prizeCount);) {
        const auto end = std::find_if(ranking.begin() + first, ranking.end(),
                                      [&](const Contestant& other) { return other.score != ranking[first].score; });
        const qsizetype count = end - ranking.begin() - first;
        if (count > 1)
            ties.append(ranking.mid(first, count));
        first += count;
    }
    return ties;
}

Json Preparation::AwardAt(qsizetype place) const {
    const Prize& prize = prizes[place];
    const bool isGranted = contest->stage == Contest::Stage::Settled;
    const PrizeCards::Card* card = PrizeCards::Find(prize.cardId);
    Json award{{"rank", prize.rank},
               {"recipientUserId", contest->ranking[place].userId},
               {"imageCode", card ? Json(card->imageCode) : Json()},
               {"diamonds", prize.diamonds},
               {"title", ToJson(prize.title)},
               {"grantState", isGranted ? "Granted" : "Pending"}};
    // firstAward is set only on settling. If it is 40, place 2 has award 42.
    if (isGranted)
        award["awardId"] = contest->firstAward + place;
    return award;
}

} // namespace Dravelin::Local
