#pragma once

#include "protocol/interaction/InteractionProjection.h"

namespace Dravelin::NewScenariosClient {

class ScenarioCatalogState;

struct InteractionDetailRow {
    QString Label;
    QString Text;
    /// Pictures that lie on top of each other.
    QList<int> ImageLayers;

    bool operator==(const InteractionDetailRow&) const = default;
};

/// What a player can look up about the running game.
struct InteractionDetailsDocument {
    /// What every seat has been told.
    QList<InteractionDetailRow> Public;
    /// What only this player has been told.
    QList<InteractionDetailRow> Private;
    /// Records for which no text is known.
    int OmittedUnknownRecords = 0;
};

namespace InteractionDetailsFormatter {
/// Each scenario sends its details in a shape of its own. What is not as expected gives no row.
InteractionDetailsDocument Format(const InteractionProjection& projection, const ScenarioCatalogState& catalog);
} // namespace InteractionDetailsFormatter

} // namespace Dravelin::NewScenariosClient
