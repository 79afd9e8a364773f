#include "competitions/prizes/PublicPrizeRow.h"

#include "media/achievements/PublicCardImageMap.h"

namespace Dravelin::Competitions {

PublicPrizeRow PublicPrizeRow::Of(const PublicPrize& prize, int rank, int count) {
    return {.rank = rank,
            .count = count,
            .typeName = TypeName(prize.Type),
            .cardName = prize.CardName.isEmpty() ? "انتخاب کارت" : prize.CardName,
            .diamonds = prize.Diamonds,
            .title = prize.Title,
            .hasCard = prize.HasCard(),
            .hasDiamonds = prize.HasDiamonds(),
            .artwork = prize.HasCard() ? PublicCardImageMap::Own().Find(prize.ImageCode.value_or(-1)) : QString()};
}

QString PublicPrizeRow::TypeName(PrizeType type) {
    switch (type) {
    case PrizeType::Card: return "کارت دستاورد";
    case PrizeType::Diamonds: return "الماس";
    default: return "کارت و الماس";
    }
}

PublicCardRow PublicCardRow::Of(const PublicCard& card) {
    return {card.cardId, card.name, card.priceDiamonds, PublicCardImageMap::Own().Find(card.imageCode)};
}

} // namespace Dravelin::Competitions
