#pragma once

#include "protocol/interaction/InteractionOffer.h"

#include <QVariantMap>

namespace Dravelin::NewScenariosClient {

// What the panels' buttons are made from: each has a `value`, a `text` and an `imageId`.

QVariantMap SeatOption(int seat, const QString& text);
QVariantMap ChoiceOption(const InteractionOption& option);

/// Rounded up.
int SecondsIn(int milliseconds);
QString SecondsText(int seconds);

} // namespace Dravelin::NewScenariosClient
