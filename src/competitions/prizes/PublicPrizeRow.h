#pragma once

#include "competitions/prizes/PublicPrizeDraft.h"

namespace Dravelin::Competitions {

/// A prize as the window shows it.
struct PublicPrizeRow {
    /// 1 for the first.
    int rank = 0;
    int count = 0;
    QString typeName;
    QString cardName;
    qint64 diamonds = 0;
    QString title;
    bool hasCard = false;
    bool hasDiamonds = false;
    /// The key of the card's picture; empty without one.
    QString artwork;
    RECORD(rank, count, typeName, cardName, diamonds, title, hasCard, hasDiamonds, artwork)

    static PublicPrizeRow Of(const PublicPrize& prize, int rank, int count);
    static QString TypeName(PrizeType type);
};

/// A card that can be won, as the server offers it.
struct PublicCard {
    int cardId = 0;
    int imageCode = 0;
    QString name;
    qint64 priceDiamonds = 0;
    RECORD(cardId | AtLeast(1), imageCode, name, priceDiamonds | AtLeast(0))
};

struct PublicCardRow {
    int id = 0;
    QString name;
    qint64 price = 0;
    QString artwork;
    RECORD(id, name, price, artwork)

    static PublicCardRow Of(const PublicCard& card);
};

} // namespace Dravelin::Competitions
