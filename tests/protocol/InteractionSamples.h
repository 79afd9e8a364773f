/*
 * Builds small, valid protocol records for tests to encode, alter and decode. An offer is made for
 * a given mode, and a full game state gathers three such offers, so a test begins with something
 * the codec accepts and changes one thing. The tests address members by position, so the order in
 * which lists are filled here matters.
 */
#pragma once

#include "protocol/interaction/InteractionCodec.h"

namespace Dravelin::NewScenariosClient {

// Written as text this is 00000001-0002-0003-0405-060708090a0b, which lets a test compare whole
// JSON strings.
inline constexpr QUuid SampleGame(1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11);

inline InteractionOffer SampleOffer(const QString& id, OfferMode mode) {
    InteractionOffer offer{.Id = id,
                           .Revision = 1,
                           .WindowId = 7,
                           .AbilityId = "heal",
                           .Header = "نجات پزشک",
                           .Text = "چه کسی را نجات می‌دهید؟",
                           .Mode = mode,
                           .MinimumSelections = 1,
                           .MaximumSelections = 1,
                           .RemainingUses = 1,
                           .SelectionRemainingMs = 20'000};
    // Only these two modes need a list to pick from; the others leave both lists empty.
    if (mode == OfferMode::Player)
        offer.AllowedTargets = {2, 5};
    if (mode == OfferMode::Choice)
        offer.Options = {{.Id = "yes", .Text = "بله"}, {.Id = "no", .Text = "خیر"}};
    return offer;
}

/// Sixteen at the table by day, one of whom sees it this way.
inline InteractionProjection SampleState(int scenarioId = 8, qint64 sequence = 1) {
    // Sequence and Revision share one value, so a higher sequence raises both.
    InteractionProjection state{.GameInstanceId = SampleGame,
                                .Sequence = sequence,
                                .Revision = sequence,
                                .Scenario = {.Id = scenarioId, .Key = "sample", .DisplayName = "نمونه"},
                                .PublicState = {.Day = 1, .Phase = "Day", .RemainingMs = 30'000, .Cycle = 1},
                                .Private = InteractionRecipientState()};
    // Seats are added in order, so list position equals seat number.
    for (int seat = 0; seat < Seats::PlayerCount; ++seat)
        state.PublicState.Players += InteractionPublicPlayer{.Seat = seat};
    state.Private->Domain.KnownRoles = {{3, 4}};
    // The action offer is at position 0, where a test renames it to clash with the next one.
    state.Private->Domain.Offers = {SampleOffer("action", OfferMode::Action), SampleOffer("player", OfferMode::Player),
                                    SampleOffer("choice", OfferMode::Choice)};
    return state;
}

inline QString Encoded(const InteractionProjection& state) {
    return InteractionCodec::Encode(state, InteractionCodec::MaximumProjectionBytes);
}

} // namespace Dravelin::NewScenariosClient
