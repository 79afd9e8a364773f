#pragma once

#include "protocol/interaction/InteractionOffer.h"

#include <QVariantMap>

namespace Dravelin::NewScenariosClient {

// What the panels' buttons are made from: each has a `value`, a `text` and an `imageId`.

QVariantMap SeatOption(int seat, const QString& text);
QVariantMap ChoiceOption(const InteractionOption& option);

/// As players count the seats.
QString PlayerText(int seat);
/// Rounded up.
int SecondsIn(int milliseconds);
QString SecondsText(int seconds);

} // namespace Dravelin::NewScenariosClient
