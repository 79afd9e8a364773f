#pragma once

#include "core/Record.h"

namespace Dravelin::Competitions {

enum class PrizeType { Card, Diamonds, CardAndDiamonds };
/// Whose scores are awarded.
enum class AwardMode { AllPlayers, Winners };
enum class TieBreakMode { Lot, Judging };

/// What one rank of a public competition wins.
struct PublicPrize {
    /// The server's id, once the prize stands in a room.
    std::optional<QUuid> ItemId;
    PrizeType Type = PrizeType::Diamonds;
    std::optional<int> CardId;
    std::optional<int> ImageCode;
    QString CardName;
    /// The player's own title for the card.
    QString Title;
    qint64 Diamonds = 1;

    bool HasCard() const { return Type != PrizeType::Diamonds; }
    bool HasDiamonds() const { return Type != PrizeType::Card; }

    bool operator==(const PublicPrize&) const = default;
};

/// The prizes of a public competition while its payer sets them up. What fails here throws a std::runtime_error whose
/// text is a code for `Error`, as everything does that has to do with making and paying competitions.
struct PublicPrizeDraft {
    /// The fewest gems of a prize without a card.
    static constexpr qint64 MinimumDiamondOnlyPrize = 1500;

    /// In the order of the ranks.
    QList<PublicPrize> Prizes;
    int Players = 10;
    Competitions::AwardMode AwardMode = AwardMode::AllPlayers;
    Competitions::TieBreakMode TieBreakMode = TieBreakMode::Lot;

    bool operator==(const PublicPrizeDraft&) const = default;

    void Validate(bool enforceMinimumDiamondPrize = true) const;
    /// The list as the lobby server takes it, for a new room or for the edit of one that stands.
    Json Body(bool edit) const;
    /// Reads the answer to "prizes". A room may have smaller prizes than a new one.
    static PublicPrizeDraft FromPrizes(const Json& value, int players);

    /// Reads an amount that a player has typed.
    static qint64 Number(const QString& value);
    /// Says a code of the lobby server, or of this client, to the player.
    static QString Error(const QString& code);
    /// The code of a failure. That of a cancelled request is "Pending", as its outcome is open.
    static QString CodeOf(const std::exception& failure);
};

} // namespace Dravelin::Competitions
