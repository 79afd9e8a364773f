#pragma once

#include "core/Record.h"

/// The achievement cards that may be given as prizes.
namespace Dravelin::Local::PrizeCards {

struct Card {
    int cardId = 0;
    int imageCode = 0;
    QString name;
    int priceDiamonds = 0;

    RECORD(cardId, imageCode, name, priceDiamonds)
};

/// More than one page of them.
const QList<Card>& All();
/// Null when there is none.
const Card* Find(std::optional<int> cardId);

} // namespace Dravelin::Local::PrizeCards
