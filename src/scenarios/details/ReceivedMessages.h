#pragma once

#include "scenarios/details/DetailValue.h"

namespace Dravelin::NewScenariosClient {

class ScenarioCatalogState;

/// The name of a side in a scenario, or null.
QString SideName(const QString& side, int scenarioId);

/// What the server has told this player alone, as a sentence. Null when there is none for it.
QString ResultSentence(int scenarioId, DetailValue result, const ScenarioCatalogState& catalog);
/// What the server has announced to everybody, as a sentence. Null when there is none for it.
QString FactSentence(int scenarioId, DetailValue fact);

} // namespace Dravelin::NewScenariosClient
